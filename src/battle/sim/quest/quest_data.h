#pragma once
#include "battle/sim/units/battle_unit_data.h"

// Its enemies; TrapID 0 for none.
struct WaveData {
  std::int32_t BgID = 0;
  std::int64_t TrapID = 0;
  std::vector<::BattleUnitData> BattleUnitDataList;
};

struct QuestInfo {
  std::vector<WaveData> WaveList;
};

struct QuestData {
  std::int64_t QuestID = 0;
  ::QuestInfo QuestInfo;

  // Enemies of all waves.
  int GetBattleUnitNum() const;

  // Takes the drops off all enemies.
  void ClearData();
};
