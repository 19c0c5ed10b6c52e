#include "park/area/area_info.h"

#include <fmt/format.h>

#include "net/client_api.h"
#include "net/detail_base.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "net/records/player.h"

using Levels = TableManager<DB::AreaLevelTable>;

AreaInfo::AreaInfo(TeamType teamType, int areaPk) { UpdateInfo(teamType, areaPk); }

void AreaInfo::UpdateInfo(TeamType teamType, int areaPk) {
  AreaPk = areaPk;
  Index = TeamInfo::GetTeamId(teamType) - TeamInfo::GetTeamId(TeamType::PELMORA);
  userAreaPK = fmt::format("{}_{}", APIManager::userId(), areaPk);
  AreaLvPkLst.clear();
  for (const auto& row : Levels::GetData())
    if (row.area_id == areaPk) AreaLvPkLst.push_back(int(row.id));
  if (preLevel == -1) preLevel = GetAreaLevel();
}

const DB::AreaLevelTable* AreaInfo::CurrentRow() const {
  const int exp = GetAreaExp();
  for (const auto& row : Levels::GetData())
    if (row.area_id == AreaPk && row.need_area_exp > exp) return &row;
  return nullptr;
}

const DB::AreaLevelTable* AreaInfo::NextRow() const {
  const int level = GetAreaLevel();
  return level < GetAreaMaxLv() ? Levels::Get(AreaLvPkLst[std::size_t(level)]) : nullptr;
}

int AreaInfo::GetAreaLevel() const {
  const DB::AreaLevelTable* row = CurrentRow();
  if (!row && !AreaLvPkLst.empty()) row = Levels::Get(AreaLvPkLst.back());
  return row ? row->area_lv : 1;
}

bool AreaInfo::IsNextLevelOpen() const {
  const DB::AreaLevelTable* next = NextRow();
  return next && next->park_rank_limit <= Utility::ClientAPI::GetParkRank();
}

bool AreaInfo::IsLevelUp() {
  const int level = GetAreaLevel();
  return std::exchange(preLevel, level) != level;
}

int AreaInfo::GetAreaExp() const {
  const auto* own = TableManager<DB::UserArea>::Get(userAreaPK);
  return own ? own->exp : 0;
}

int AreaInfo::GetNextAreaExp() const {
  const auto* row = CurrentRow();
  return row ? row->need_area_exp - GetAreaExp() : kBeyondTop;
}

bool AreaInfo::IsHeldByRank() const { return !IsTopLevel() && GetNextAreaExp() <= 1 && !IsNextLevelOpen(); }

std::string AreaInfo::NextLevelText() const {
  if (IsTopLevel()) return "MAX";
  if (!IsHeldByRank()) return std::to_string(GetNextAreaExp());
  const auto* rank = TableManager<DB::ParkRankTable>::Get(NextRow()->park_rank_limit);
  return rank ? "RANK " + rank->park_rank : "";
}

int AreaInfo::GetNextAreaMaxExp() const {
  const auto* row = CurrentRow();
  return row ? row->need_area_exp : kBeyondTop;
}

int AreaInfo::PreMaxAreaExp() const {
  const auto* current = CurrentRow();
  if (!current) return kBeyondTop;
  for (const auto& row : Levels::GetData())
    if (row.area_id == AreaPk && row.area_lv == current->area_lv - 1) return row.need_area_exp;
  return 0;
}

float AreaInfo::GetNextLvUpExpRate() const {
  const int lower = PreMaxAreaExp();
  const int span = GetNextAreaMaxExp() - lower;
  return span > 0 ? float(GetAreaExp() - lower) / float(span) : 1;
}

void AreaInfo::SavePreData() {
  preExp = GetAreaExp();
  preMaxExp = GetNextAreaMaxExp();
  prePreMaxExp = PreMaxAreaExp();
  preKiseki = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI, Utility::ItemManager::KisekiID);
}

std::string AreaInfo::GetBounsDescription(int lv) const {
  const auto* row = lv >= 0 && lv < GetAreaMaxLv() ? Levels::Get(AreaLvPkLst[std::size_t(lv)]) : nullptr;
  return row ? Utility::ValuePurse::DetailData(row->detail, row->value, row->cls_name)->GetDetail() : "";
}

std::string AreaInfo::GeAreaDetail() const {
  const auto* area = TableManager<DB::Area>::Get(AreaPk);
  return area ? area->detail : "";
}

std::string AreaInfo::GetKeyWorkDetail() const {
  for (const auto* own : OwnRows<DB::UserWork>()) {
    const auto* work = TableManager<DB::Work>::Get(own->work_id);
    if (!work || work->area_id != AreaPk || work->kind != kImportantWork) continue;
    const auto goal = Utility::ValuePurse::DetailData(work->name, work->value, work->cls_name);
    return fmt::format("大切なおねがい「{}」をクリアする", goal->GetDetail());
  }
  return "";
}

bool AreaInfo::IsUpToMaxLv() const { return GetAreaLevel() >= std::ssize(AreaData.AreaLvUpBonusList); }

AreaInfo* AreaInfoManager::GetAreaInfo(TeamType teamType) {
  const auto found = AreaInfoDict.find(teamType);
  return found == AreaInfoDict.end() ? nullptr : &found->second;
}
