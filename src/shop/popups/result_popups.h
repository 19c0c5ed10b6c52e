#pragma once
// What a purchase or a trade has brought. The data store already holds it.
#include "shop/shop_data.h"
class CommonCardS;

// Popups ShopBuyResult and ShopTradeResult: one thing, and how many of it the player had before and has now.
class PopUpShopBuyResult : public Component {
 public:
  // A trade in an event.
  struct Trade {
    std::int64_t id = 0;
    int type = 0;  // Utility::Const::ItemType
    std::string itemName;
    int tradeOnceNum = 0;
    int beginHoldAmount = 0, holdAmount = 0;            // before and after
    int tradeNum = 0;                                   // received
    int cardLimitBreakCount = 0, beforeVelkwinNum = 0;  // of a card and of white wings, both before
  };

  FIELDS(detailDiaText, detailItemText, holdNumText, cardTradeRoot, holdNumRoot, wingIconObject, itemHoldText, picture,
         card)

  void Initialize(const ShopData&, int buyNum);
  void TradeInitialize(const ShopData&, int buyNum);
  void TradeInitialize(const Trade&);

  // The window as a notice of a cancelled purchase.
  void OpenErrorWindowInitialize();

 private:
  // Hides what only some trades show.
  void ResetTrade();

  void ShowTradedThing(const std::string& name, int count, int before, int after);
  void ShowTradedCard(std::int64_t id, int limitBreaksBefore, int wingsBefore);

  Ref<Text> detailDiaText, detailItemText, holdNumText;
  Ref<Object> cardTradeRoot;  // holds "CardDetailText", "ConversionDetailText" and "ItemDetailText"
  Ref<Object> holdNumRoot, wingIconObject, itemHoldText;
  Ref<Image> picture;
  Ref<CommonCardS> card;
};

// Popup ShopBuySetItemResult: the list of what a set held.
class PopUpShopBuySetItemResult : public Component {
 public:
  FIELDS(scrollRoot, listItemObj, picture)
  void Initialize(const ShopData&, int buyNum);

 private:
  Ref<ScrollView> scrollRoot;
  Ref<Object> listItemObj;
  Ref<Image> picture;
};
