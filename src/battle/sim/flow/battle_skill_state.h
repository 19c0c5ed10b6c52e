#pragma once
#include "battle/sim/flow/battle_fsm.h"
#include "battle/sim/units/battle_unit.h"

// One fighter's skill takes the stage.
class BattleSkillState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  Ref<BattleUnit> UseSkillBattleUnit;  // set before the switch
};
