#include "battle/sim/units/battle_unit_fsm.h"

#include "battle/sim/units/battle_unit_states.h"

template <class T>
void BattleUnitFSM::AddState(UnitState stateEnum) {
  const Ref<T> state = Machine::AddState<T>();
  state->Initialize(this);
  stateDict[int(stateEnum)] = state;
}

void BattleUnitFSM::Initialize(Ref<::BattleUnit> battleUnit, Ref<Object> machineObject) {
  BattleUnit = battleUnit;
  Machine::Initialize(machineObject);
  AddState<BattleUnitIdleState>(UnitState::IDLE);
  AddState<BattleUnitMoveState>(UnitState::MOVE);
  AddState<BattleUnitAttackState>(UnitState::ATTACK);
  AddState<BattleUnitSkillState>(UnitState::SKILL);
  AddState<BattleUnitBeAttackedState>(UnitState::BE_ATTACKED);
  AddState<BattleUnitStandState>(UnitState::STAND);
  AddState<BattleUnitDeadState>(UnitState::DEAD);
  AddState<BattleUnitWinState>(UnitState::WIN);
  SwitchState(UnitState::IDLE);
}

void BattleUnitFSM::SwitchState(UnitState stateEnum) {
  CurrentStateEnum = stateEnum;
  Machine::SwitchState(GetState(stateEnum));
}

void BattleUnitFSM::RemvoeData() {
  // Their object lasts until the frame ends; they must not act in it any more.
  if (const auto state = CurrentState()) state->GetObject().SetActive(false);
  RemoveData();
  stateDict = {};
}
