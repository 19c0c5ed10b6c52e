#include "shop/popup_panel/shop_popup_panel.h"

#include "shop/popup_panel/panel_popups.h"

REGISTER(ShopPopupPanel, PopupUIBase)

void ShopPopupPanel::openShopPopupUIBase(Ref<ShopPopupUIBase> popup, const ShopData& product) {
  Show();
  for (auto& other : GetObject().AllBelow<ShopPopupUIBase>(WithHidden)) other->GetObject().SetActive(other == popup);
  popup->Initialize(product);
}

void ShopPopupPanel::OpenWith(Ref<ShopCountPopupUI> popup, const ShopData& product, int number) {
  openShopPopupUIBase(popup, product);
  popup->Initialize(product, number);
}
