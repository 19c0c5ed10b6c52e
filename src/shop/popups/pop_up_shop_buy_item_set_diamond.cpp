#include "shop/popups/pop_up_shop_buy_item_set_diamond.h"

#include <algorithm>

#include "park/room/deco_decoration_manager.h"
#include "shop/popups/shop_bill.h"
#include "shop/shop_view.h"

REGISTER(PopUpShopBuyItemSetDiamond, ShopOrderPopup)

void PopUpShopBuyItemSetDiamond::InitializeSetItemUI(const ShopData& product) {
  Begin(product, {});
  ItemNameText->text = product.ItemName;
  descriptionText->text = product.ItemInfo;
  ShopView::LoadSetPicture(product, rawTexTure);
  deadlineText->text = product.EndTime ? ShopView::DeadlineText(product) : "";
  UpdatePurchaseNum();
  ShopView::Clear(scrollRoot);
  StopTasks();
  StartTask(ListWhenOpened());
}

bool PopUpShopBuyItemSetDiamond::IsEnd(Ref<Animator> animator, std::string_view state, float endRatio) {
  return !animator || animator->State().name != state || animator->State().time >= std::clamp(endRatio, 0.f, 1.f);
}

Task PopUpShopBuyItemSetDiamond::ListWhenOpened() {
  co_await Until([this] { return IsEnd(GetObject().GetAbove<Animator>(), "In", 1); });
  ShopView::ListContents(scrollRoot, shopData, {});
}

void PopUpShopBuyItemSetDiamond::ShowCost() {
  Get<ShopBill>()->Show(shopData, 1, false, {this, &PopUpShopBuyItemSetDiamond::OnckickBuyButton});
}

void PopUpShopBuyItemSetDiamond::onBuySuccessful(int count, std::int64_t added) {
  ShopOrderPopup::onBuySuccessful(count, added);
  if (shopData.Type == ShopType::DECORATION_SHOP) Deco::DecorationManager::UpdateDecoList();
}

void PopUpShopBuyItemSetDiamond::onBuyFailure() {
  Log::Debug(" ---  購入失敗 --- ");
  ShopOrderPopup::onBuyFailure();
}
