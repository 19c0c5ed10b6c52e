#pragma once
// Confirmations of purchases with real money; a ShopPayment stands beside each. Sets have PopUpShopBuyItemSet.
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

// Popup ShopBuyDailyService: a set with a daily gift.
class PopUpShopBuyDailyService : public PopUpShopDetailsDailyService {
 public:
  FIELDS()
  void Initialize(const ShopData&, Callback<bool()> action);
};
