#include "shop/popups/pop_up_shop_buy_item.h"

#include "net/error_manager.h"
#include "shop/popups/shop_bill.h"
#include "shop/shop_view.h"

REGISTER(PopUpShopBuyItem, ShopOrderPopup)

void PopUpShopBuyItem::Initialize(const ShopData& product, Callback<void()> action) {
  Begin(product, action);
  itemText->text = product.Type == ShopType::DECORATION_SHOP ? ShopView::OneLine(product.ItemName) : product.ItemName;
  if (product.Type == ShopType::SPECIAL_SHOP) itemText->text += product.Messge;
  holdNumText->text = ShopView::OwnedText(product);
  amountText->text = ShopView::Amount(product);
  ShopView::LoadThingPicture(product, itemImage);
  UpdatePurchaseNum();
}

void PopUpShopBuyItem::ShowCost() {
  Get<ShopBill>()->Show(shopData, quantity.Count(), true, {this, &PopUpShopBuyItem::OnckickBuyButton});
}

void PopUpShopBuyItem::onBuyFailure() {
  Logic::Network::NetowrkErrorOccurred(0);
  ShopOrderPopup::onBuyFailure();
}
