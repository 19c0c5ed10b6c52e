#pragma once
#include "shop/shop_data.h"
class ShopCellParts;
class ShopPanel;

// The cell of a product of any tab, whose buttons open the popups of the shop's ShopPopupPanel.
class ShopDataItemUI : public Component {
 public:
  FIELDS(ItemImage, CardImage, BuyBtnGo, TradeBtnGo)

  void Initialize(Ref<ShopPanel>, const ShopData&);

  bool isSoldOut() const { return shopData.IsSoldOut(); }

  void OnBuyBtnClicked();
  void OnTradeBtnClicked();
  void OnItemSetInfoBtnClicked();

 private:
  void ShowPictureAndName();
  void ShowAvailability();
  void ShowBadge();

  bool CanBuyOne() const { return shopData.CanBuy(1) == BuyShopItemResult::SUCCESSFUL; }

  Ref<Image> ItemImage;
  Ref<Object> CardImage, BuyBtnGo, TradeBtnGo;
  Ref<ShopCellParts> parts;
  Ref<ShopPanel> shopPanel;
  ShopData shopData;
};
