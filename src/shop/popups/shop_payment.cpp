#include "shop/popups/shop_payment.h"

#include <fmt/format.h>

#include "net/item_manager.h"
#include "shop/shop_data_manager.h"
#include "shop/shop_view.h"

REGISTER(ShopPayment, Component)

namespace {
int AmountOf(const ShopData& product, ProductType kind) {
  int amount = 0;
  for (const auto& thing : product.TargetObject.ObjectDataList)
    if (thing.Product_Type == kind) amount += thing.Num;
  return amount;
}
}  // namespace

void ShopPayment::Offer(const ShopData& product, Callback<bool()> action, BalanceText balanceText) {
  shopData = product;
  buyAction = action;
  isPurchase = false;
  buyButton->interactable = true;
  buyButton->clicked.Set({this, &ShopPayment::OnConfirm});

  const auto held = Utility::ItemManager::GetDaiamondNums();
  CompensationNumText->text = balanceText(held.paid, AmountOf(product, ProductType::COMPENSATION_DIAMOND));
  NoCompensationNumText->text = balanceText(held.free, AmountOf(product, ProductType::DIAMOND));

  const std::string question = fmt::format("以下の商品を￥{}で購入しますか？", product.ItemCostNum);
  ShopView::Show(DetailText01, !product.EndTime);
  DetailText02->SetActive(bool(product.EndTime));
  DetailText01->text = question;
  DetailText02->Get<Text>("Text")->text = question;
  if (product.EndTime) DetailText02->Get<Text>("LimitedPeriodText")->text = ShopView::DeadlineText(product);
}

void ShopPayment::OnConfirm() {
  if (isPurchase) return;
  PopUpManager::RemoveOutSideButton();
  Log::Debug(" --- 購入 --- ");
  ShopDataManager::instance().OnBuyShopDiamond(shopData.ShopDataID, 1);
  isPurchase = buyAction && buyAction();
  buyButton->interactable = !isPurchase;
}
