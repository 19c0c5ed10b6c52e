#include "net/item_manager.h"
#include "app/time_info.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/table_manager.h"

namespace Utility {
using Const::ItemType;

TimeSpan BaseItemData::GetRemainingTime() const {
  if (LimitAt) return LimitAt - TimeInfo::NowData();
  // Only items expire; one whose row names no day has no time to tell.
  return {Type == ItemType::ITEM ? INT64_MIN : INT64_MAX};
}

namespace ItemManager {
namespace {
std::vector<DB::UserItem*> Items(std::int64_t id) {
  return OwnRows<DB::UserItem>([id](auto& row) { return row.item_id == id; });
}

std::vector<DB::UserDecoration*> Decorations(std::int64_t id) {
  return OwnRows<DB::UserDecoration>([id](auto& row) { return row.decoration_id == id; });
}

// Nothing is shown of a thing that the master tables do not know, but the list it stands in goes on.
template <class Row>
const Row& Master(std::int64_t id) {
  static const Row unknown;
  if (auto* row = TableManager<Row>::Get(id)) return *row;
  Log::Error("no " + TypeOf<Row>().name + " " + std::to_string(id));
  return unknown;
}
}  // namespace

int LimitBreakChangeRate(Const::Rarity rarity) {
  switch (rarity) {
    case Const::Rarity::R: return 1;
    case Const::Rarity::SR: return 10;
    case Const::Rarity::SSR: return 50;
    default: return 0;
  }
}

std::int64_t VelkwinBlueID() {
  constexpr int Coloured = 7;
  for (auto& item : TableManager<DB::Item>::GetData())
    if (item.type == Coloured && (!item.expire_day || item.expire_day >= TimeInfo::NowData())) return item.id;
  return 0;
}

DiamondNums GetDaiamondNums() {
  return {DB::Model::UserDiamond::GetFreeBalance(), DB::Model::UserDiamond::GetPaidBalance()};
}

int GetNum(ItemType type, std::int64_t id) {
  switch (type) {
    case ItemType::DIA: return DB::Model::UserDiamond::GetTotalBalance();
    case ItemType::PAID_DIA: return DB::Model::UserDiamond::GetPaidBalance();
    case ItemType::KISEKI: {
      auto* user = OwnUser();
      return user ? user->kiseki : 0;
    }
    case ItemType::ITEM: {
      auto rows = Items(id);
      if (id != VelkwinWhiteID) return rows.empty() ? 0 : rows.front()->amount;
      int sum = 0;  // this one comes in several rows
      for (auto* row : rows) sum += row->amount;
      return sum;
    }
    case ItemType::DECO: return int(Decorations(id).size());  // one row for each piece
    case ItemType::CARD: return TableManager<DB::UserCard>::Get(id) ? 1 : 0;
    default: return 0;
  }
}

std::optional<BaseItemData> GetItem(ItemType type, std::int64_t id, std::optional<int> num) {
  BaseItemData thing;
  thing.PK = std::int32_t(id);
  thing.Type = type;
  auto count = [&](int held) { thing.Num = num.value_or(held); };
  auto currency = [&](const char* name, const char* picture, int held) {
    thing.Name = thing.Detail = name;
    thing.BundleID = picture;
    thing.PK = 0;
    count(held);
  };
  switch (type) {
    case ItemType::DIA:
    case ItemType::PAID_DIA: currency("ダイヤ", "00001", GetNum(type)); break;
    case ItemType::KISEKI: currency("キセキ", "00002", GetNum(type)); break;
    case ItemType::DIRECT_BP_RECOVERY: currency("BP回復", "99998", 0); break;
    case ItemType::ITEM: {
      auto& item = Master<DB::Item>(id);
      auto rows = Items(id);
      thing.Name = item.name;
      thing.Detail = item.detail;
      thing.Rarity = item.rarity;
      thing.BundleID = item.image_id;
      thing.LimitAt = item.expire_day;
      if (!rows.empty()) thing.UpdateAt = rows.front()->updated_at;
      count(GetNum(type, id));
      break;
    }
    case ItemType::DECO: {
      auto rows = Decorations(id);
      thing.Name = thing.Detail = Master<DB::Decoration>(id).name;
      thing.BundleID = std::to_string(id);
      if (!rows.empty()) thing.UpdateAt = rows.back()->updated_at;
      count(int(rows.size()));
      break;
    }
    case ItemType::CARD: {
      auto& card = Master<DB::Card>(id);
      auto rows = OwnRows<DB::UserCard>([id](auto& row) { return row.card_id == id; });
      thing.Name = card.name;
      thing.Detail = card.detail;
      thing.Rarity = card.rarity;
      thing.BundleID = card.asset_id;
      thing.UpdateAt = rows.empty() ? TimeInfo::NowData() : rows.front()->updated_at;
      count(rows.empty() ? 0 : 1);
      break;
    }
    case ItemType::DRESS:
    case ItemType::COSTUME: {  // COSTUME: one that is being given
      auto& dress = Master<DB::Dress>(id);
      thing.Name = dress.name;
      thing.Detail = dress.detail;
      thing.BundleID = dress.image_id;
      const bool owned = OwnRow<DB::UserDress>([id](auto& row) { return row.dress_id == id; });
      count(type == ItemType::COSTUME || owned ? 1 : 0);
      break;
    }
    case ItemType::STORY:
      thing.Name = thing.Detail = Master<DB::StoryEvent>(id).title;
      thing.BundleID = "99999";
      count(1);
      break;
    case ItemType::DAILY_SERVICE:
    case ItemType::SET: Log::Error(std::string("Not compatible type ") + ToText(type)); return {};
    default: return {};
  }
  return thing;
}

int GetLimitNum(ItemType type, std::int64_t id) {
  switch (type) {
    case ItemType::DIA: return FREE_DIA_LIMIT;
    case ItemType::PAID_DIA: return PAID_DIA_LIMIT;
    case ItemType::KISEKI: return KISEKI_LIMIT;
    case ItemType::ITEM: return Master<DB::Item>(id).amount_limit;
    case ItemType::DECO: return Master<DB::Decoration>(id).amount_limit;
    case ItemType::DIRECT_BP_RECOVERY: return DB::Model::User::BP_LIMIT;
    default: return 1;
  }
}

void SetUserUpdateAt(ItemType type, std::int64_t id) {
  if (type != ItemType::DECO) return;
  if (auto rows = Decorations(id); !rows.empty()) rows.back()->updated_at = TimeInfo::NowData();
}
}  // namespace ItemManager
}  // namespace Utility
