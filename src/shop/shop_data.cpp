#include "shop/shop_data.h"

#include <algorithm>

#include "app/time_info.h"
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

bool IsOverLimit(const ShopData& product, int buyNum) {
  switch (product.LimitType) {
    case ItemLimitType::ONE_DAY: return buyNum > product.PurchaseLimitDay;
    case ItemLimitType::ONE_WEEK: return buyNum > product.PurchaseLimitWeek;
    case ItemLimitType::ONE_MONTH: return buyNum > product.PurchaseLimitMonth;
    case ItemLimitType::Number: return buyNum > product.LimitValue;
    default: return false;
  }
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
  return OwnRow<DB::UserCard>([this](auto& card) { return card.card_id == std::int64_t(ObjectID); }) ? 1 : 0;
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

BuyShopItemResult ShopData::CanBuy(int buyNum) const {
  if (ItemCost != PurchaseType::REAL_MONEY && BalanceOf(ItemCost) < std::int64_t(ItemCostNum) * buyNum)
    return BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR;
  if (IsOverLimit(*this, buyNum)) return BuyShopItemResult::LIMIT_ERROR;
  if (isOverMaxCapacity(buyNum)) return BuyShopItemResult::OVER_MAX_CAPACITY_ERROR;
  if (GetProductTypeSetItem() == PopUpResult::DAILY_SERVICE && HasLongRunningService())
    return BuyShopItemResult::EXIST_ENABLE_DAILY_SERVICE_ERROR;
  return BuyShopItemResult::SUCCESSFUL;
}

BuyShopItemResult ShopData::CanStillBuy(int buyNum) const {
  const BuyShopItemResult result = CanBuy(buyNum);
  if (result == BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR) return result;
  return LimitType != ItemLimitType::NONE && buyNum > LimitValue ? BuyShopItemResult::LIMIT_ERROR : result;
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
