#include "battle/sim/battle_save_data.h"

#include <fmt/format.h>

#include "net/records/player.h"

REGISTER(BattleUnitData::ItemInfo, void)
REGISTER(BattleUnitData, void)
REGISTER(BattleUnitBuffData, void)
REGISTER(BattleUnitSaveData, void)
REGISTER(ChallengeSaveData, void)
REGISTER(DropItemSaveData, void)
REGISTER(BattleSaveData, void)
REGISTER(BattleSettingSaveData, void)

std::string BattleSaveData::Standing(const DB::UserBattle& battle) {
  return fmt::format("{} {}", battle.suspend_wave, battle.suspend_at.ticks);
}
