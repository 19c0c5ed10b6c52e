#include "net/client_api.h"
#include <fmt/format.h>
#include <cmath>
#include "app/team_info.h"
#include "app/time_info.h"
#include "net/api_manager.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/table_manager.h"

namespace Utility::ClientAPI {
namespace {
constexpr int Areas[] = {201, 301, 401, 501, 601, 701};  // PELMORA, ZOR, VIZADOZU, QUENVAR, DOLVINE, MARROWIN

int AreaLevel(int area) {
  auto* mine = TableManager<DB::UserArea>::Get(APIManager::userId() + "_" + std::to_string(area));
  if (!mine) return 1;
  int highest = 1;
  for (auto& level : TableManager<DB::AreaLevelTable>::GetData()) {
    if (level.area_id != area) continue;
    if (level.need_area_exp > mine->exp) return level.area_lv;
    highest = level.area_lv;
  }
  return highest;
}

// Those that hold at this moment: one that has ended must not halve a cost any more.
std::vector<DB::Boost*> OpenBoosts(BoostParentObject place) {
  std::vector<DB::Boost*> open;
  DateTime now = TimeInfo::NowData();
  for (auto& boost : TableManager<DB::Boost>::GetData())
    if (boost.scene_id == int(place) && boost.open_at < now && now < boost.close_at) open.push_back(&boost);
  return open;
}
}  // namespace

// ---- ranks ----------------------------------------------------------------------------------------------------------
std::map<int, int> GetAreaLevelDic() {
  std::map<int, int> levels;
  for (int area : Areas) levels[area] = AreaLevel(area);
  return levels;
}

DB::ParkRankTable* GetParkRankTable() {
  std::int64_t points = 0;
  for (auto [area, level] : GetAreaLevelDic())
    if (auto* row = TableManager<DB::AreaLevelTable>::Get(fmt::format("{}{:03}", area, level))) points += row->park_exp;
  DB::ParkRankTable *rank = nullptr, *highest = nullptr;
  for (auto& row : TableManager<DB::ParkRankTable>::GetData()) {
    if (row.need_park_rank_point > points && (!rank || row.rank < rank->rank)) rank = &row;
    if (!highest || row.rank > highest->rank) highest = &row;
  }
  return rank ? rank : highest;
}

int GetParkRank() {
  auto* rank = GetParkRankTable();
  return rank ? rank->rank : 0;
}

bool GetIsRankUp() {
  int before = Prefs().Integer("CurrentRank", -1), now = GetParkRank();
  Prefs().Set("CurrentRank", now);
  return before != -1 && before != now;
}

int GetRank() { return GetRank(APIManager::UserId()); }

int GetRank(std::int64_t userId) {
  auto* user = TableManager<DB::Model::User>::Get(userId);
  return user ? user->GetRank() : 0;
}

bool IsTopRank(int rank) { return rank >= TableManager<DB::RankUserTable>::GetData().size(); }

float GetRankGuage() {
  auto* player = OwnUser();
  return player && !IsTopRank(player->GetRank()) ? 1 - player->GetNeedNextRankPontRate() : 1;
}

int GetNextRankExp() {
  auto* player = OwnUser();
  return player ? player->GetNeedNextRankPont() : 0;
}

// ---- time of day ----------------------------------------------------------------------------------------------------
TimeSpan GetTimeStatusRemainingTime() {
  auto* player = OwnUser();
  return player ? player->item_time_expire_date - TimeInfo::NowData() : TimeSpan{INT64_MIN};
}

Const::TimeStatus GetTimeStatus() {
  return GetTimeStatusRemainingTime() >= TimeSpan{} ? Const::TimeStatus(OwnUser()->item_time_status)
                                                    : TimeInfo::GetTimeStatus();
}

// ---- ferris wheel ---------------------------------------------------------------------------------------------------
// Opening once, at the first visit after the park has reached the rank.
FerrisWheelStatus GetFerrisWheelStatus() {
  auto status = FerrisWheelStatus(Prefs().Integer("FerrisWheelStatus"));
  int before = Prefs().Integer("PreParkRank", -1), now = GetParkRank();
  Prefs().Set("PreParkRank", now);
  bool open = now >= Const::FERRIS_WHEEL_OPEN_LEVEL;
  if (before == -1 && open)
    status = FerrisWheelStatus::Opened;  // a new device: it was open long ago
  else if (status != FerrisWheelStatus::Close || !open)
    return status;
  else
    status = FerrisWheelStatus::Opening;
  Prefs().Set("FerrisWheelStatus", int(FerrisWheelStatus::Opened));
  return status;
}

int GeTGondoraKisekiPoint(std::int64_t hero) {
  for (auto& gondola : TableManager<DB::UserGondola>::GetData())
    if (gondola.unit_id == hero) return gondola.exp;
  return 0;
}

int GeTGondoraMaxLevel() {
  auto levels = TableManager<DB::GondolaLevel>::GetData();
  return levels.empty() ? 0 : levels[levels.size() - 1].level;
}

int GeTGondoraLV(std::int64_t hero) {
  int points = GeTGondoraKisekiPoint(hero);
  for (auto& level : TableManager<DB::GondolaLevel>::GetData())
    if (level.exp > points) return level.level;
  return GeTGondoraMaxLevel();
}

int GetGondoraNeedPointForLvUp(int level) {
  const auto pointsOf = [](int wanted) {
    const auto* row = FindRow<DB::GondolaLevel>([wanted](const DB::GondolaLevel& row) { return row.level == wanted; });
    return row ? row->exp : 0;
  };
  constexpr int kMoreThanAnybodyHas = 9999999;
  if (level > GeTGondoraMaxLevel()) return pointsOf(level - 1) + kMoreThanAnybodyHas;
  return pointsOf(level);
}

float GetGondoraEffect(int level) {
  float effect = 0;
  for (auto& row : TableManager<DB::GondolaHeroEffective>::GetData())
    if (row.level == level) effect = float(row.effect_value);
  return effect;
}

// ---- boosts and events ----------------------------------------------------------------------------------------------
BoostType BoostFlag(BoostParentObject place) {
  constexpr int kLowersCost = 1;  // then its rate is what is left of the cost, in per cent
  for (auto* boost : OpenBoosts(place)) {
    if (boost->effect_type != kLowersCost) return BoostType::Bonus;
    if (boost->rate == 25) return BoostType::BPCostFourth;
    if (boost->rate == 50) return BoostType::BPCostHalf;
  }
  return BoostType::Invalide;
}

int BoostRateResult(BoostParentObject place, int amount) {
  auto boosts = OpenBoosts(place);
  return boosts.empty() ? amount : int(std::floor(float(boosts.front()->rate) / 100.f * float(amount)));
}

std::vector<std::int64_t> GetEventList() {
  struct Kind {
    int kind, hoursAfter;
  };

  std::vector<std::int64_t> events;
  DateTime now = TimeInfo::NowData();
  for (auto [kind, hours] : {Kind{9, 0}, Kind{1, BATTLE_EVENT_EXTENDED_TIME}, Kind{2, PARK_EVENT_EXTENDED_TIME}})
    for (auto& event : TableManager<DB::Event>::GetData())
      if (event.kind == kind && event.open_start_date <= now &&
          now < event.open_end_date + TimeSpan::OfSeconds(hours * 3600))
        events.push_back(event.id);
  return events;
}

// ---- heroes ---------------------------------------------------------------------------------------------------------
std::vector<DB::UserUnit*> GetMyHero(std::int64_t userId) {
  constexpr int kLivesInRoom = 2;
  return FindRows<DB::UserUnit>(
      [&](auto& unit) { return unit.user_id == userId && unit.my_hero_setting == kLivesInRoom; });
}

// A friend whom the player has visited may have the same hero.
DB::UserUnit* GetUserUnit(const DB::Unit& hero) {
  return OwnRow<DB::UserUnit>([&](auto& unit) { return unit.unit_id == hero.id; });
}

std::string GetUnitNameFrome(std::int64_t hero) { return TeamInfo::GetHeroName(hero); }

int GetTeamIDFromUnitID(std::int64_t hero) {
  auto* unit = TableManager<DB::Unit>::Get(hero);
  return unit ? unit->team_id : 0;
}
}  // namespace Utility::ClientAPI
