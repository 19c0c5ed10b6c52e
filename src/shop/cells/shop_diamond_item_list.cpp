#include "shop/cells/shop_diamond_item_list.h"

#include <algorithm>

#include "app/task_manager.h"
#include "app/time_info.h"
#include "home/account/name_error.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/replies.h"
#include "shop/age/birth_date.h"
#include "shop/age/pop_up_shop_age_verification.h"
#include "shop/cells/shop_cell_parts.h"
#include "shop/popups/real_money_popups.h"
#include "shop/shop_order.h"
#include "shop/shop_view.h"

REGISTER(ShopDiamondItemList, ShopBase)

namespace {
using Type = PopUpManager::PopUpType;

bool HoldsOnlyDiamonds(const ShopData& set) {
  return std::ranges::all_of(set.TargetObject.ObjectDataList, [](auto& thing) {
    return thing.Product_Type == ProductType::DIAMOND || thing.Product_Type == ProductType::COMPENSATION_DIAMOND;
  });
}
}  // namespace

void ShopDiamondItemList::Initialize(const ShopData& data, StartPurchase start, const Product* product) {
  ShopBase::Initialize(data);
  purchaseCallback = start;
  productID = product ? product->id : "";
  ShopView::LoadSetPicture(shopData, diamondImage);
  ShopView::ShowText(parts->ItemName20Text, shopData.ItemName);
  parts->InfoBtnGo->SetActive(shopData.IsSet());
  ShowPeriod();
  SetBuyPossibleIcon(shopData.LimitValue);
  if (shopData.GetProductTypeSetItem() == PopUpResult::DAILY_SERVICE) ShowRunningService();
  ShowSoldOut(IsSoldOut());
  RankLimit();
  const BuyShopItemResult result = shopData.CanStillBuy(1);
  ShowButton(BuyBtnGo, result == BuyShopItemResult::SUCCESSFUL, result == BuyShopItemResult::LIMIT_ERROR,
             {this, &ShopDiamondItemList::OnBuy});
}

// An offer for beginners ends with the account's first period.
void ShopDiamondItemList::ShowPeriod() {
  const auto* player = OwnUser();
  if (!shopData.EndTime && shopData.expireTime >= 1 && player)
    parts->ShowEnd(player->created_at + TimeSpan::OfSeconds(shopData.expireTime));
}

void ShopDiamondItemList::ShowRunningService() {
  DateTime end;
  for (const auto* service : OwnRows<DB::UserDailyService>()) end = std::max(end, service->expire_date);
  if (end <= TimeInfo::NowData()) return;
  parts->dailyServiceLimitObject->SetActive(true);
  parts->dailyServiceLimitObject->GetBelow<Text>(WithHidden)->text = end.Format("MM/dd HH:mm") + "まで有効";
}

int ShopDiamondItemList::GetPurchaseLimit(const std::string& dateBirth) {
  const auto born = BirthDate::Parse(dateBirth);
  return born ? born->MonthlyCap() : 0;
}

void ShopDiamondItemList::OnBuy() {
  if (check.Running()) return;
  const auto born = BirthDate::Stored();
  if (!born) return PopUpManager::OpenPopUp<PopUpShopAgeVerification>(Type::ShopAgeVerification)->Initialize();
  if (!born->Allows(shopData)) return PopUpManager::OpenPopUp<NameError>(Type::NameError)->PurchaseLimitError();
  const auto answered = [this](std::optional<API::ShopCheckResult> reply) { OnChecked(reply && reply->enabled == 1); };
  check = TaskManager::StartCoroutine(APIManager::Get<API::ShopCheckResult>(
      "shop/check", {this, answered}, {}, {{"shop_id", shopData.ShopDataID}, {"num", 1}}));
}

void ShopDiamondItemList::OnChecked(bool isEnabled) {
  if (isEnabled) return OpenConfirmation();
  TaskManager::StartCoroutine(ShopOrder::ExplainRefusal(shopData.ShopDataID));
}

void ShopDiamondItemList::OpenConfirmation() {
  // The list may be built anew behind the popup: the action must not hang on this cell.
  const auto buy = [this](const char* logLine) {
    return Callback<bool()>{anyone, [logLine, start = purchaseCallback, id = productID] {
      Log::Debug(logLine);
      return start && !id.empty() && start(id);
    }};
  };
  const PopUpResult shape = shopData.GetProductTypeSetItem();
  if (shape == PopUpResult::DAILY_SERVICE)
    PopUpManager::OpenPopUp<PopUpShopBuyDailyService>(Type::ShopBuyDailyService)
        ->Initialize(shopData, buy(" --- デイリーサービス --- "));
  else if (shape == PopUpResult::SET && !HoldsOnlyDiamonds(shopData))
    PopUpManager::OpenPopUp<PopUpShopBuyItemSet>(Type::ShopBuyItemSet)
        ->Initialize(shopData, buy(" --- セット購入 --- "));
  else
    PopUpManager::OpenPopUp<PopUpShopBuyDiamond>(Type::ShopBuyDiamond)->Initialize(shopData, buy(" --- 通常購入 --- "));
}
