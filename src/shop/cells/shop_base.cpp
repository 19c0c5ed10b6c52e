#include "shop/cells/shop_base.h"

#include <fmt/format.h>

#include "cards/details/pop_up_scout_card_details.h"
#include "net/client_api.h"
#include "shop/cells/shop_cell_parts.h"
#include "shop/popups/detail_popups.h"
#include "shop/shop_view.h"

REGISTER(ShopBase, Component)

void ShopBase::Initialize(const ShopData& data, StartPurchase, const Product*) {
  shopData = data;
  parts = Get<ShopCellParts>();
  for (auto& mark : {parts->WarningGo, parts->RemainingGo, parts->alreadyObject, parts->dailyServiceLimitObject})
    mark->SetActive(false);
  parts->HideBadges();
  parts->HideNames();
  parts->ShowEnd(shopData.EndTime);
  parts->ShowCurrency(shopData.ItemCost);
  parts->InfoBtnGo->SetActive(true);
  parts->InfoBtnGo->Get<Button>()->clicked.Set({this, &ShopBase::OnClickInfoButton});
  SetFrameFlag();
  SetSalePriceNumColor();
  SetDiatext();
}

bool ShopBase::IsSoldOutCheck() const {
  ShopData now = shopData;
  now.CountLimit();
  return now.IsSoldOut();
}

void ShopBase::SetFrameFlag() {
  constexpr int kSpecialFrame = 2;
  parts->frameSet->SetActive(shopData.FremSetFlag == kSpecialFrame);
}

void ShopBase::SetSalePriceNumColor() {
  parts->ShowPrice(shopData.ItemCostNum, shopData.DealType == BestDealType::SALE);
}

void ShopBase::SetDiatext() {
  parts->diaText->text = "有償";
  ShopView::Show(parts->diaText, shopData.ItemCost == PurchaseType::COMPENSATION_DIAMOND);
}

void ShopBase::ShowAmount() { parts->amountText->text = ShopView::Amount(shopData); }

void ShopBase::GoodDealIconSetting() {
  constexpr int kMessage = 1, kSale = 2, kPickup = 3;
  switch (shopData.Priority) {
    case kMessage:
      return shopData.Messge.empty() ? parts->HideBadges() : parts->SetProductTypeAccessoriesText(shopData.Messge);
    case kSale: return parts->ShowSale();
    case kPickup: return parts->ShowPickup();
    default: Log::Error(" --- それ以外のタイプ --- ");
  }
}

void ShopBase::SetBuyPossibleIcon(int remaining) {
  const bool isFull = shopData.CanBuy(1) == BuyShopItemResult::OVER_MAX_CAPACITY_ERROR;
  parts->WarningGo->SetActive(isFull);
  parts->RemainingGo->SetActive(false);
  if (!isFull && !IsNoneMasterButLimit()) parts->ShowRemaining(remaining);
}

void ShopBase::ShowSoldOut(bool isSoldOut) {
  parts->SoldOutGo->SetActive(isSoldOut);
  if (!isSoldOut) return GoodDealIconSetting();
  parts->HideBadges();
  parts->RemainingGo->SetActive(false);  // the stamp says it
}

void ShopBase::RankLimit() {
  isLimitParkRank = shopData.ParkRank > 0 && Utility::ClientAPI::GetParkRank() < shopData.ParkRank;
  SetBlackImageEnable(isLimitParkRank);
  if (!isLimitParkRank) return;
  parts->HideBadges();
  parts->backBase->GetBelow<Text>(WithHidden)->text =
      fmt::format("＜購入条件＞\n遊園地RANK [{}] 以上", ShopData::GetRnkText(shopData.ParkRank));
}

void ShopBase::SetBlackImageEnable(bool on) { parts->backBase->SetActive(on); }

void ShopBase::ShowButton(Ref<Object> button, bool on, bool isBought, Callback<void()> tapped) {
  ShopView::SetButton(button, on && !isLimitParkRank, tapped);
  button->Child("Off/Text")->SetActive(!isBought);
  button->Child("Off/Purchased")->SetActive(isBought);
}

void ShopBase::OnClickInfoButton() {
  using Type = PopUpManager::PopUpType;
  const PopUpResult shape = shopData.GetProductTypeSetItem();
  Log::Debug(fmt::format("--- セットタイプ --- = {}", ToText(shape)));
  switch (shopData.First().Type) {
    case ObjectType::DIAMOND:
    case ObjectType::COMPENSATION_DIAMOND:
      if (shape == PopUpResult::DAILY_SERVICE)
        return PopUpManager::OpenPopUp<PopUpShopDetailsDailyService>(Type::ShopDetailsDailyService)
            ->Initialize(shopData);
      return PopUpManager::OpenPopUp<PopUpShopDetailItemSet>(Type::ShopDetailItemSet)->Initialize(shopData);
    case ObjectType::ITEM:
      if (shape == PopUpResult::ONE)
        return PopUpManager::OpenPopUp<PopUpShopDetailItem>(Type::ShopDetailItem)->Initialize(shopData);
      return PopUpManager::OpenPopUp<PopUpShopDetailItemSet>(Type::ShopDetailItemSet)->InitializeItem(shopData);
    case ObjectType::DECORATION:
      return PopUpManager::OpenPopUp<PopUpShopDetailsDecoration>(Type::ShopDetailDecoration)->Initialize(shopData);
    case ObjectType::HERO_CARD:
      return PopUpManager::OpenPopUp<PopUpScoutCardDetails>(Type::ScoutCardDetails)
          ->Initialize(shopData.First().ObjectID);
    default: return;
  }
}
