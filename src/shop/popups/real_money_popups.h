#pragma once
// Confirmations of purchases with real money. A ShopPayment stands beside each.
#include "shop/popups/detail_popups.h"

// Popup ShopBuyDiamond: a pack of diamonds.
class PopUpShopBuyDiamond : public Component {
 public:
  FIELDS(ItemNameText, descriptionText, rawTexTure)

  // action: starts the purchase in the store; false when that is refused.
  void Initialize(const ShopData&, Callback<bool()> action);

 private:
  Ref<Text> ItemNameText, descriptionText;
  Ref<Image> rawTexTure;
};

// Popup ShopBuyItemSet: a set, with the list of what it holds.
class PopUpShopBuyItemSet : public Component {
 public:
  FIELDS(ItemNameText, descriptionText, rawTexTure, scrollRoot, scrollParts)
  void Initialize(const ShopData&, Callback<bool()> action);

 private:
  Ref<Text> ItemNameText, descriptionText;
  Ref<Image> rawTexTure;
  Ref<ScrollView> scrollRoot;
  std::vector<Ref<Object>> scrollParts;  // copied to the top of the list
};

// Popup ShopBuyDailyService: a set with a daily gift.
class PopUpShopBuyDailyService : public PopUpShopDetailsDailyService {
 public:
  FIELDS()
  void Initialize(const ShopData&, Callback<bool()> action);
};
