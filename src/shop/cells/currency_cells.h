#pragma once
// The cells of products that are paid for within the game.
#include "shop/cells/shop_base.h"

// An item, kiseki or a set: the item tab and the daily offers.
class ShopItemItemList : public ShopBase {
 public:
  FIELDS(buyButton, itemImage)
  void Initialize(const ShopData&, StartPurchase, const Product*) override;

 private:
  void OnBuy();

  Ref<Object> buyButton;
  Ref<Image> itemImage;
};

// A piece for the room. Only pieces with a total limit can be bought.
class ShopDecorationItem : public ShopBase {
 public:
  FIELDS(BuyBtnGo, decoIamage)
  void Initialize(const ShopData&, StartPurchase, const Product*) override;

 private:
  // What changes with a purchase.
  void ShowStock();

  void OnBuy();

  Ref<Object> BuyBtnGo;
  Ref<Image> decoIamage;
};

// A card or an item for wings.
class ShopTradeItem : public ShopBase {
 public:
  FIELDS(tradeButtonObject, tradeItemImage, cardItemImage)
  static constexpr int NICKNAME_NUM = 13;  // a longer name of a card begins further left
  static constexpr float CENTER_NICKNAME_POS_X = -77;

  void Initialize(const ShopData&, StartPurchase, const Product*) override;

 private:
  void ShowCard(std::int64_t card);
  void OnTrade();

  Ref<Object> tradeButtonObject;
  Ref<Image> tradeItemImage;
  Ref<Object> cardItemImage;  // takes the card
};
