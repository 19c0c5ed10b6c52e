#include "shop/popups/shop_bill.h"

#include <fmt/format.h>

#include "net/item_manager.h"
#include "shop/screen/shop_panel.h"
#include "shop/shop_view.h"
#include "ui/change_text.h"

REGISTER(ShopBill, Component, OnClickGoToShop)

using ShopView::Change;

using ShopView::ShowCount;

void ShopBill::Show(const ShopData& product, int buyNum, bool highlights, Callback<void()> buy) {
  const std::int64_t cost = std::int64_t(product.ItemCostNum) * buyNum;
  const bool costsKiseki = product.ItemCost == PurchaseType::KISEKI;
  const bool costsDiamonds =
      product.ItemCost == PurchaseType::DIAMOND || product.ItemCost == PurchaseType::COMPENSATION_DIAMOND;
  priceNumText->text = std::to_string(cost);
  consumeDiaIcon->SetActive(costsDiamonds);
  consumeDiaIcon->Get<Image>()->picture =
      Picture::Find(product.ItemCost == PurchaseType::COMPENSATION_DIAMOND ? "icons/gem_paid" : "icons/gem");
  consumeKisekiIcon->SetActive(costsKiseki);
  freeDiamondHoldNumText->Child("..")->SetActive(costsDiamonds);
  paidDiamondHoldNumText->Child("..")->SetActive(costsDiamonds);
  kisekiHoldNumText->Child("..")->SetActive(costsKiseki);
  if (product.ItemCost == PurchaseType::DIAMOND) ShowFreeFirst(cost, highlights);
  if (product.ItemCost == PurchaseType::COMPENSATION_DIAMOND) ShowPaidOnly(cost);
  if (costsKiseki) ShowKiseki(cost);

  const BuyShopItemResult result = product.CanStillBuy(buyNum);
  const bool lacksDiamonds = costsDiamonds && result == BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR;
  warningText->text = ShopView::Obstacle(product, result);
  shopButton->SetActive(lacksDiamonds);
  buyButton->SetActive(!lacksDiamonds);
  ShopView::SetButton(buyButton, result == BuyShopItemResult::SUCCESSFUL && (costsDiamonds || costsKiseki), buy);
}

void ShopBill::ShowFreeFirst(std::int64_t cost, bool highlights) {
  const auto [free, paid] = Utility::ItemManager::GetDaiamondNums();
  if (std::int64_t(free) + paid < cost) {
    ShowCount(freeDiamondHoldNumText, std::to_string(free), true);
    ShowCount(paidDiamondHoldNumText, std::to_string(paid), true);
    return;
  }
  const auto change = highlights ? ChangeText : Change;
  const std::int64_t fromFree = std::min<std::int64_t>(free, cost);
  const std::int64_t fromPaid = cost - fromFree;
  ShowCount(freeDiamondHoldNumText, highlights && free == 0 ? "0" : change(free, free - fromFree));
  ShowCount(paidDiamondHoldNumText, fromPaid == 0 ? std::to_string(paid) : change(paid, paid - fromPaid));
}

void ShopBill::ShowPaidOnly(std::int64_t cost) {
  const auto [free, paid] = Utility::ItemManager::GetDaiamondNums();
  ShowCount(freeDiamondHoldNumText, std::to_string(free));
  ShowCount(paidDiamondHoldNumText, paid < cost ? std::to_string(paid) : Change(paid, paid - cost), paid < cost);
}

void ShopBill::ShowKiseki(std::int64_t cost) {
  const int held = BalanceOf(PurchaseType::KISEKI);
  if (held < cost) return ShowCount(kisekiHoldNumText, std::to_string(held), true);
  ShowCount(kisekiHoldNumText, fmt::format("<color=#000000>{} →</color> <color=#00a0e9>{}</color>", held, held - cost));
}

void ShopBill::OnClickGoToShop() {
  PopUpManager::CloseAllPopUp();
  if (const Ref<ShopPanel> shop = Find<ShopPanel>()) shop->onSideMenuBtnClicked(ShopType::DIAMOND_SHOP);
}
