// Stand-ins for the bonuses at the start of a battle and for its resume file, until the decks' link bonuses are
// written.
#include "battle/sim/battle_manager.h"

void BattleManager::InitializeLinkBonusEffect(bool) {}

void BattleManager::InitializeDistressTrap() {}

void BattleManager::saveLinkBonusData() { linkBonus->clear(); }

void BattleManager::SaveBattleData() {}

void BattleManager::Initialize(const BattleSaveData&) { Log::Error("A saved battle cannot be resumed yet"); }
