#include "shop/popups/shop_bill.h"

#include <fmt/format.h>
#include <algorithm>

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
  if (costsDiamonds) ShowDiamonds(product.ItemCost, cost, freeDiamondHoldNumText, paidDiamondHoldNumText, highlights);
  if (costsKiseki) ShowKiseki(cost);

  const BuyShopItemResult result = product.CanStillBuy(buyNum);
  const bool lacksDiamonds = costsDiamonds && result == BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR;
  warningText->text = ShopView::Obstacle(product, result);
  shopButton->SetActive(lacksDiamonds);
  buyButton->SetActive(!lacksDiamonds);
  ShopView::SetButton(buyButton, result == BuyShopItemResult::SUCCESSFUL && (costsDiamonds || costsKiseki), buy);
}

void ShopBill::ShowDiamonds(PurchaseType currency, std::int64_t cost, Ref<Text> freeText, Ref<Text> paidText,
                            bool highlights) {
  const auto [free, paid] = Utility::ItemManager::GetDaiamondNums();
  const bool paidOnly = currency == PurchaseType::COMPENSATION_DIAMOND;
  const std::int64_t fromFree = paidOnly ? 0 : std::min<std::int64_t>(free, cost);
  const std::int64_t fromPaid = cost - fromFree;
  if (paid < fromPaid) {
    ShowCount(freeText, std::to_string(free), !paidOnly);
    ShowCount(paidText, std::to_string(paid), true);
    return;
  }
  const auto change = highlights && !paidOnly ? ChangeText : Change;
  const bool staysFree = paidOnly || (highlights && free == 0);
  ShowCount(freeText, staysFree ? std::to_string(free) : change(free, free - fromFree));
  ShowCount(paidText, fromPaid == 0 ? std::to_string(paid) : change(paid, paid - fromPaid));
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
