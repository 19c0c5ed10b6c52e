#pragma once
#include "shop/shop_data.h"

// The parts that the cell of every product has, bound once in "Prefabs/Shop/Cell", and how they show a value.
// Which of them show is the business of the cell's own class beside it.
class ShopCellParts : public Component {
 public:
  FIELDS(backBase, WarningGo, RemainingGo, alreadyObject, dailyServiceLimitObject, TimeLimitGo, AccessoriesIconGo,
         frameSet, SaleIconGo, SoldOutGo, InfoBtnGo, ItemName10Text, ItemName20Text, CardNameText, CardNickNameText,
         amountText, diaText, priceNumText, PriceTradeIconImage, PriceKisekiIconImage, PriceDiamondIconImage,
         PriceCompenstionDiamondIconImage, PriceBlueWingIconImage, PriceWhiteWingIconImage, PriceYenTextGo)

  // Up to ten characters on one line, more on two.
  void ShowName(const std::string& name);

  // The hero over the card's own name.
  void ShowCardName(std::int64_t card);

  void HideNames();

  // None hides it.
  void ShowEnd(DateTime);

  void ShowRemaining(int purchases);
  void ShowCurrency(PurchaseType);
  void ShowPrice(std::uint32_t price, bool isReduced);

  // At most one badge shows.
  void HideBadges();
  void ShowSale();
  void ShowPickup();
  void SetProductTypeAccessoriesText(const std::string& words);

  Ref<Object> backBase;   // covers a product that the park's rank does not allow yet
  Ref<Object> WarningGo;  // the player cannot hold more of it
  Ref<Object> RemainingGo, alreadyObject;
  Ref<Object> dailyServiceLimitObject;  // the end of a running service
  Ref<Object> TimeLimitGo;
  Ref<Object> AccessoriesIconGo;  // holds "BadgeBalloon" and "Cmn_PickupIcon01"
  Ref<Object> frameSet, SaleIconGo, SoldOutGo, InfoBtnGo;
  Ref<Text> ItemName10Text, ItemName20Text, CardNameText, CardNickNameText;
  Ref<Text> amountText, diaText, priceNumText;
  Ref<Object> PriceTradeIconImage, PriceKisekiIconImage, PriceDiamondIconImage, PriceCompenstionDiamondIconImage;
  Ref<Object> PriceBlueWingIconImage, PriceWhiteWingIconImage, PriceYenTextGo;
};
