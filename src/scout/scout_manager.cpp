#include "scout/scout_manager.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/time_info.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/player.h"

using ConsumeType = ScoutData::ConsumeType;

namespace {
constexpr int kBeginnerDays = 7, kEndlessDays = 5;
constexpr std::uint32_t kPaidDiamonds = 1, kAnyDiamonds = 99;

std::vector<DB::GachaTop*> OpenSlots(DateTime endOfFirstWeek) {
  const DateTime now = TimeInfo::NowData();
  std::vector<DB::GachaTop*> slots;
  for (DB::GachaTop& slot : TableManager<DB::GachaTop>::GetData()) {
    if (now < slot.open_at || now >= slot.close_at) continue;
    if (slot.gacha_id == ScoutData::FirstWeekID && now >= endOfFirstWeek) continue;
    slots.push_back(&slot);
  }
  std::ranges::stable_sort(slots, {}, &DB::GachaTop::order_num);
  return slots;
}

// Who lacks the coins for a draw of many is offered as many single ones as the coins pay for, if these are two or more.
Shared<GachaInfo> OptionOf(const DB::GachaConsume& row) {
  if (ConsumeType(row.consume_type) != ConsumeType::COIN || row.get_num < 2)
    return ScoutManager::CreateScoutData(row, row.get_num);
  const int coins = Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, row.consume_id);
  if (coins >= row.consume_num) return ScoutManager::CreateScoutData(row, row.get_num);
  for (const DB::GachaConsume& single : TableManager<DB::GachaConsume>::GetData()) {
    if (single.gacha_id != row.gacha_id || single.get_num != 1) continue;
    if (single.consume_num <= 0 || coins / single.consume_num < 2) break;
    return ScoutManager::CreateScoutData(single, coins / single.consume_num);
  }
  return {};
}

Shared<ScoutData> ScoutOf(const DB::GachaTop& slot, const DB::Gacha& gacha, DateTime endOfFirstWeek) {
  Shared<ScoutData> scout = new ScoutData;
  scout->ScoutID = std::uint32_t(slot.gacha_id);
  scout->Name = gacha.name;
  scout->Type = ScoutData::ScoutType(gacha.type);
  scout->SpineID = gacha.spine_id;
  scout->BeginTime = slot.open_at;
  scout->EndTime = scout->Type == ScoutData::ScoutType::BEGINNER_SCOUT ? endOfFirstWeek : slot.close_at;
  if (scout->ScoutID == ScoutData::EndlessID) {
    scout->BeginTime = TimeInfo::NowData();
    scout->EndTime = scout->BeginTime.AddDays(kEndlessDays);
  }
  scout->HeroID = NumbersIn(gacha.card_detail_table_id_csv);
  for (const DB::GachaConsume& row : TableManager<DB::GachaConsume>::GetData()) {
    if (row.gacha_id != slot.gacha_id) continue;
    if (Shared<GachaInfo> option = OptionOf(row)) scout->CachaInfoList.push_back(option);
  }
  return scout;
}

void ReadLimit(GachaInfo& option, const DB::GachaConsume& record) {
  const DB::UserGacha* use = OwnRow<DB::UserGacha>([&](auto& row) { return row.gacha_consume_id == record.id; });
  option.LimitValue = 1;
  if (record.available_count_daily >= 1) {
    option.LimitType = ScoutData::UseLimitType::ONE_DAY;
    option.LimitValue = record.available_count_daily;
    option.UsedValue =
        use && use->updated_at && TimeInfo::GetGameDate(use->updated_at) == TimeInfo::GetGameDate(TimeInfo::NowData());
  } else if (record.available_count >= 1) {
    option.LimitType = ScoutData::UseLimitType::COUNTDOWN;
    option.LimitValue = record.available_count;
    option.UsedValue = use ? use->count : 0;
  }
}
}  // namespace

void ScoutManager::createScoutData(const DB::UserProfile* profile) {
  ScoutDataList.clear();
  const DateTime endOfFirstWeek = profile ? profile->game_start_day.AddDays(kBeginnerDays) : DateTime{};
  for (const DB::GachaTop* slot : OpenSlots(endOfFirstWeek)) {
    const DB::Gacha* gacha = TableManager<DB::Gacha>::Get(slot->gacha_id);
    if (!gacha) {
      Log::Error(fmt::format("gacha_top {} names the unknown gacha {}", slot->id, slot->gacha_id));
      continue;
    }
    if (!profile && ScoutData::ScoutType(gacha->type) == ScoutData::ScoutType::BEGINNER_SCOUT) continue;
    ScoutDataList.push_back(ScoutOf(*slot, *gacha, endOfFirstWeek));
  }
}

Shared<GachaInfo> ScoutManager::CreateScoutData(const DB::GachaConsume& record, int gachaNum) {
  Shared<GachaInfo> option = new GachaInfo;
  option->ConsumeType = ConsumeType(record.consume_type);
  option->ConsumeId = int(record.id);
  option->PromotionType = record.promotion_type;
  option->PromotionOpenAt = record.promotion_open_at;
  option->PromotionCloseAt = record.promotion_close_at;
  ReadLimit(*option, record);

  switch (option->ConsumeType) {
    case ConsumeType::DIAMOND: option->ItemID = {kPaidDiamonds}; break;
    case ConsumeType::DIAMOND_FREE: option->ItemID = {kAnyDiamonds}; break;
    case ConsumeType::COIN:
    case ConsumeType::TICKET: option->ItemID = {std::uint32_t(record.consume_id)}; break;
    default: break;
  }
  option->ItemNum = gachaNum == record.get_num ? record.consume_num : gachaNum * record.consume_num;
  option->CardNum = gachaNum;

  for (const DB::GachaOmake& bonus : TableManager<DB::GachaOmake>::GetData()) {
    if (bonus.gacha_consume_id != record.id) continue;
    option->BonusType = bonus.omake_type;
    option->BonusID = std::uint32_t(bonus.omake_id);
    option->BonusNum = bonus.omake_amount;
    break;
  }
  option->Rare = record.fixed_flg;
  option->RareNum = record.fixed_num;
  return option;
}

int ScoutManager::GetIndexByScoutData(const Shared<ScoutData>& scout) const {
  for (int i = 0; i < GetScoutNum(); ++i)
    if (ScoutDataList[i].Get() == scout.Get()) return i;
  return -1;
}

Shared<ScoutData> ScoutManager::GetSouctDataByIndex(int index) const {
  if (index < 0 || index >= GetScoutNum()) return {};
  return ScoutDataList[index];
}

Shared<ScoutData> ScoutManager::GetScoutDataByID(std::uint32_t id) const {
  for (const Shared<ScoutData>& scout : ScoutDataList)
    if (scout->ScoutID == id) return scout;
  return {};
}

void ScoutManager::RemoveScoutData(std::uint32_t id) {
  const int index = GetIndexByScoutData(GetScoutDataByID(id));
  if (index >= 0) ScoutDataList.erase(ScoutDataList.begin() + index);
}

std::vector<DB::GachaTable*> ScoutManager::GetTableList(const ScoutData& scout) {
  Log::Debug(fmt::format("SCOUT ID = {}", scout.ScoutID));
  std::vector<DB::GachaTable*> prizes;
  for (std::int64_t id : scout.HeroID)
    if (DB::GachaTable* prize = TableManager<DB::GachaTable>::Get(id)) prizes.push_back(prize);
  return prizes;
}

void ScoutManager::SendScoutCallback(ScoutOperation operation, Shared<GachaInfo> option, ScoutData::Choice choice) {
  scoutCallback(operation, option, choice);
}
