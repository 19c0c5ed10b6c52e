#pragma once
#include "battle/sim/flow/battle_fsm.h"
#include "battle/sim/units/battle_unit.h"

// The whole team strikes together.
class BattleSpecialAttackState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  void OnCutInTextureLoadedFin(const BattleUnitData&, Shared<Picture>);

  // Of the present hit.
  int GetDamageValue(Ref<BattleUnit> target) const;
};
