// Stand-in for what the row of buff icons asks, until fights are written.
#include "battle/sim/battle_manager.h"
#include "battle/sim/units/battle_unit.h"

bool BattleUnit::ContainBuff(BuffType, bool) const { return false; }

bool BattleUnit::IsAlive() const { return true; }

void BattleManager::SendBattleCallback(BattleOperation, Ref<BattleUnit>, const BattlePayload&) {}
