// Stand-ins for the resume file, until it is written.
#include "battle/sim/battle_manager.h"

void BattleManager::SaveBattleData() {}

void BattleManager::Initialize(const BattleSaveData&) { Log::Error("A saved battle cannot be resumed yet"); }
