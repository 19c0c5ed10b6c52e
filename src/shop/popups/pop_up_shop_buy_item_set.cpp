#include "shop/popups/pop_up_shop_buy_item_set.h"

#include <algorithm>

#include "park/room/deco_decoration_manager.h"
#include "shop/popups/shop_bill.h"
#include "shop/popups/shop_payment.h"
#include "shop/shop_view.h"
#include "ui/change_text.h"

REGISTER(PopUpShopBuyItemSet, ShopOrderPopup)

void PopUpShopBuyItemSet::Initialize(const ShopData& product, Callback<bool()> action) {
  Begin(product, {});
  Describe();
  ShopView::ListContents(scrollRoot, shopData, scrollParts);
  Get<ShopPayment>()->Offer(product, action, [](int balance, int added) {
    return added == 0 ? ShopView::Change(balance, balance) : ChangeText(balance, balance + added);
  });
}

void PopUpShopBuyItemSet::InitializeSetItemUI(const ShopData& product) {
  Begin(product, {});
  Describe();
  deadlineText->text = product.EndTime ? ShopView::DeadlineText(product) : "";
  UpdatePurchaseNum();
  ShopView::Clear(scrollRoot);
  StopTasks();
  StartTask(ListWhenOpened());
}

void PopUpShopBuyItemSet::Describe() {
  ItemNameText->text = shopData.ItemName;
  descriptionText->text = shopData.ItemInfo;
  ShopView::LoadSetPicture(shopData, rawTexTure);
}

bool PopUpShopBuyItemSet::IsEnd(Ref<Animator> animator, std::string_view state, float endRatio) {
  return !animator || animator->State().name != state || animator->State().time >= std::clamp(endRatio, 0.f, 1.f);
}

Task PopUpShopBuyItemSet::ListWhenOpened() {
  co_await Until([this] { return IsEnd(GetObject().GetAbove<Animator>(), "In", 1); });
  ShopView::ListContents(scrollRoot, shopData, scrollParts);
}

void PopUpShopBuyItemSet::ShowCost() {
  Get<ShopBill>()->Show(shopData, 1, false, {this, &PopUpShopBuyItemSet::OnckickBuyButton});
}

void PopUpShopBuyItemSet::onBuySuccessful(int count, std::int64_t added) {
  ShopOrderPopup::onBuySuccessful(count, added);
  if (shopData.Type == ShopType::DECORATION_SHOP) Deco::DecorationManager::UpdateDecoList();
}

void PopUpShopBuyItemSet::onBuyFailure() {
  Log::Debug(" ---  購入失敗 --- ");
  ShopOrderPopup::onBuyFailure();
}
