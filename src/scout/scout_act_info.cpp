#include "scout/scout_act_info.h"

#include <fmt/format.h>

#include <algorithm>

#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"

REGISTER(ScoutActInfo, ResettableScriptableObject)

using Utility::Const::ItemType;

void ScoutActInfo::Init() {
  ScoutData = {};
  GachaInfo = {};
  Result.clear();
}

namespace Scout {
DB::Card* CardOf(const Prize& prize) {
  const DB::GachaTable* row = TableManager<DB::GachaTable>::Get(prize.gacha_table_id);
  return row && ItemType(row->prize_type) == ItemType::CARD ? TableManager<DB::Card>::Get(row->prize_id) : nullptr;
}

int GetRare(const Prize& prize) {
  if (const DB::Card* card = CardOf(prize)) return std::clamp(card->rarity, 1, SSR);
  const DB::GachaTable* row = TableManager<DB::GachaTable>::Get(prize.gacha_table_id);
  return row && ItemType(row->prize_type) == ItemType::DIA ? SSR : 1;
}

ScoutResultInfo::ScoutResultInfo(const ScoutActInfo& draw)
    : ScoutData(draw.ScoutData), GachaInfo(draw.GachaInfo), Result(draw.Result) {
  for (const Prize& prize : Result) {
    std::optional<Utility::BaseItemData> thing;
    if (const DB::GachaTable* row = TableManager<DB::GachaTable>::Get(prize.gacha_table_id))
      thing = Utility::ItemManager::GetItem(ItemType(row->prize_type), row->prize_id, row->prize_amount);
    else
      Log::Error(fmt::format("a draw has brought the unknown gacha_table {}", prize.gacha_table_id));
    ResultItem.push_back(thing.value_or(Utility::BaseItemData{}));
  }
}

int ScoutResultInfo::IsConversion() const {
  int feathers = 0;
  for (const Prize& prize : Result) feathers += prize.velkwin_count;
  return feathers;
}

bool ScoutResultInfo::IsLimitBreak() const { return std::ranges::any_of(Result, BrokeLimit); }

int ScoutResultInfo::GetVelkwinNum() {
  return Utility::ItemManager::GetNum(ItemType::ITEM, Utility::ItemManager::VelkwinWhiteID);
}
}  // namespace Scout
