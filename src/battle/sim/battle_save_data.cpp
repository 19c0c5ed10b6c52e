#include "battle/sim/battle_save_data.h"

REGISTER(BattleUnitData::ItemInfo, void)
REGISTER(BattleUnitData, void)
REGISTER(BattleUnitBuffData, void)
REGISTER(BattleUnitSaveData, void)
REGISTER(ChallengeSaveData, void)
REGISTER(DropItemSaveData, void)
REGISTER(BattleSaveData, void)
REGISTER(BattleSettingSaveData, void)
