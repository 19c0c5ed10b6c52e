#include "battle/sim/start/battle_area_bonus.h"
#include "net/client_api.h"
#include "net/detail_base.h"
#include "net/records/cards.h"
#include "net/records/park.h"
#include "net/table_manager.h"

BattleAreaBonus::BattleAreaBonus() {
  for (auto& team : TableManager<DB::Team>::GetData()) teamBuffDic[int(team.id)] = {};
}

void BattleAreaBonus::Init() {
  for (const auto& [area, level] : Utility::ClientAPI::GetAreaLevelDic()) InitAreaBonus(area, level);
}

void BattleAreaBonus::InitAreaBonus(std::int64_t areaId, int areaLv) {
  for (auto& row : TableManager<DB::AreaLevelTable>::GetData())
    if (row.area_id == areaId && row.area_lv <= areaLv) SetTeamByAreaBonusBuff(row.value);
}

void BattleAreaBonus::SetTeamByAreaBonusBuff(const std::string& value) {
  if (value.empty()) return;
  const auto bonus = Json::Read<DetailBase::PurseData>(value);
  if (!bonus || !teamBuffDic.contains(bonus->id)) return;
  TeamBuff& team = teamBuffDic[bonus->id];
  switch (AreaBonusBuffType(bonus->type)) {
    case AreaBonusBuffType::HP: team.hp = float(bonus->buff); break;
    case AreaBonusBuffType::ATK: team.atk = float(bonus->buff); break;
    case AreaBonusBuffType::DEF: team.def = float(bonus->buff); break;
  }
}

BattleAreaBonus::TeamBuff BattleAreaBonus::GetTeamBuff(int teamId) const {
  const auto found = teamBuffDic.find(teamId);
  return found == teamBuffDic.end() ? TeamBuff{} : found->second;
}
