#pragma once
#include "shop/popups/shop_order_popup.h"

// Popup ShopBuyItem: any number of an item or a decoration, for diamonds or kiseki. A ShopBill stands beside it.
class PopUpShopBuyItem : public ShopOrderPopup {
 public:
  FIELDS(itemText, holdNumText, amountText, itemImage)

  // action: after the purchase.
  void Initialize(const ShopData&, Callback<void()> action = {});

  void OnckickBuyButton() { Order(); }

 private:
  void ShowCost() override;
  void onBuyFailure() override;

  Ref<Text> itemText, holdNumText, amountText;
  Ref<Image> itemImage;
};
