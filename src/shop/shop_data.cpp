#include "shop/shop_data.h"

#include <algorithm>

#include "app/time_info.h"
#include "cards/card_data_manager.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"

using Utility::Const::ItemType;
namespace ItemManager = Utility::ItemManager;

namespace {
// The same kind, as the rest of the game counts kinds.
ItemType KindOf(ObjectType type) {
  switch (type) {
    case ObjectType::DIAMOND: return ItemType::DIA;
    case ObjectType::KISEKI: return ItemType::KISEKI;
    case ObjectType::ITEM: return ItemType::ITEM;
    case ObjectType::DECORATION: return ItemType::DECO;
    case ObjectType::HERO_CARD: return ItemType::CARD;
    case ObjectType::PERIOD_SERVICE: return ItemType::DAILY_SERVICE;
    case ObjectType::SET_ITEM: return ItemType::SET;
    case ObjectType::COMPENSATION_DIAMOND: return ItemType::PAID_DIA;
  }
  return ItemType::NONE;
}

// A service can be extended only in its last days.
bool HasLongRunningService() {
  const DateTime now = TimeInfo::NowData();
  return OwnRow<DB::UserDailyService>([now](auto& service) {
    return service.expire_date > now &&
           TimeInfo::CompDateTime(now, service.expire_date).Days() > ItemManager::DAILY_SERVICE_REPURCHASABLE;
  });
}
}  // namespace

int BalanceOf(PurchaseType currency) {
  switch (currency) {
    case PurchaseType::DIAMOND: return ItemManager::GetNum(ItemType::DIA);
    case PurchaseType::KISEKI: return ItemManager::GetNum(ItemType::KISEKI);
    case PurchaseType::VELKWIN_BLUE: return ItemManager::GetNum(ItemType::ITEM, ItemManager::VelkwinBlueID());
    case PurchaseType::VELKWIN_WHITE: return ItemManager::GetNum(ItemType::ITEM, ItemManager::VelkwinWhiteID);
    case PurchaseType::COMPENSATION_DIAMOND: return ItemManager::GetNum(ItemType::PAID_DIA);
    default: return 0;
  }
}

int ObjectInfo::ObjectData::GetOwnedNum() const {
  if (Type != ObjectType::HERO_CARD) return ItemManager::GetNum(KindOf(Type), ObjectID);
  return CardDataManager::instance().GetUserCardByCardID(ObjectID) ? 1 : 0;
}

int ObjectInfo::ObjectData::GetMaxCapacityNum() const {
  switch (Type) {
    case ObjectType::HERO_CARD:
    case ObjectType::PERIOD_SERVICE: return 1;
    case ObjectType::SET_ITEM: return 0;
    default: return ItemManager::GetLimitNum(KindOf(Type), ObjectID);
  }
}

std::string ObjectInfo::ObjectData::GetItemName() const {
  switch (Type) {
    case ObjectType::PERIOD_SERVICE: return "ダイヤパス";
    case ObjectType::SET_ITEM: return "";
    case ObjectType::COMPENSATION_DIAMOND: return "有償ダイヤ";
    default: return ItemManager::GetItem(KindOf(Type), ObjectID)->Name;
  }
}

void ShopData::CountLimit() {
  struct Limit {
    ItemLimitType type;
    int most, bought;
  };

  const auto* row = OwnRow<DB::UserShopHistory>([this](auto& history) { return history.shop_id == ShopDataID; });
  const DB::UserShopHistory history = row ? *row : DB::UserShopHistory();
  const Limit limits[] = {{ItemLimitType::Number, PrchaseLimit, history.count},
                          {ItemLimitType::ONE_DAY, PurchaseLimitDay, history.day_count},
                          {ItemLimitType::ONE_WEEK, PurchaseLimitWeek, history.week_count},
                          {ItemLimitType::ONE_MONTH, PurchaseLimitMonth, history.month_count}};
  LimitType = ItemLimitType::NONE;
  LimitValue = 0;
  for (const Limit& limit : limits) {
    if (limit.most < 1) continue;  // of several limits the first holds
    LimitType = limit.type;
    LimitValue = std::max(0, limit.most - limit.bought);
    return;
  }
}

int ShopData::Limit() const {
  switch (LimitType) {
    case ItemLimitType::ONE_DAY: return PurchaseLimitDay;
    case ItemLimitType::ONE_WEEK: return PurchaseLimitWeek;
    case ItemLimitType::ONE_MONTH: return PurchaseLimitMonth;
    case ItemLimitType::Number: return PrchaseLimit;
    default: return 0;
  }
}

std::optional<int> ShopData::Left() const {
  if (LimitType == ItemLimitType::NONE) return std::nullopt;
  return std::max(0, LimitValue);
}

BuyShopItemResult ShopData::CanBuy(int buyNum) const {
  const bool isPeriod = LimitType != ItemLimitType::NONE && LimitType != ItemLimitType::Number;
  return Check(buyNum, isPeriod ? Limit() : Left());
}

BuyShopItemResult ShopData::CanStillBuy(int buyNum) const { return Check(buyNum, Left()); }

// most: as many as the limit allows; none: any number.
BuyShopItemResult ShopData::Check(int buyNum, std::optional<int> most) const {
  if (ItemCost != PurchaseType::REAL_MONEY && BalanceOf(ItemCost) < std::int64_t(ItemCostNum) * buyNum)
    return BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR;
  if (most && buyNum > *most) return BuyShopItemResult::LIMIT_ERROR;
  if (isOverMaxCapacity(buyNum)) return BuyShopItemResult::OVER_MAX_CAPACITY_ERROR;
  if (GetProductTypeSetItem() == PopUpResult::DAILY_SERVICE && HasLongRunningService())
    return BuyShopItemResult::EXIST_ENABLE_DAILY_SERVICE_ERROR;
  return BuyShopItemResult::SUCCESSFUL;
}

bool ShopData::isOverMaxCapacity(int buyNum) const {
  return std::ranges::any_of(TargetObject.ObjectDataList, [buyNum](auto& object) {
    const int capacity = object.GetMaxCapacityNum();
    return capacity != -1 && capacity < object.GetOwnedNum() + std::int64_t(buyNum) * object.Num;
  });
}

PopUpResult ShopData::GetProductTypeSetItem() const {
  if (!IsSet()) return PopUpResult::ONE;
  for (auto& object : TargetObject.ObjectDataList)
    if (object.Product_Type == ProductType::PERIOD_SERVICE) return PopUpResult::DAILY_SERVICE;
  return PopUpResult::SET;
}

bool ShopData::IsSet() const { return TargetObject.ObjectDataList.size() > 1; }

ObjectInfo::ObjectData ShopData::First() const {
  return TargetObject.ObjectDataList.empty() ? ObjectInfo::ObjectData() : TargetObject.ObjectDataList.front();
}

std::string ShopData::GetRnkText(int rank) {
  constexpr std::string_view kLetters = "GFEDCBAS";
  return rank >= 1 && rank <= int(kLetters.size()) ? std::string(1, kLetters[rank - 1]) : "";
}
