#include "battle/sim/flow/battle_fsm.h"

#include "battle/sim/flow/battle_skill_state.h"
#include "battle/sim/flow/battle_states.h"
#include "battle/sim/special/battle_special_attack_state.h"

template <class T>
void BattleFSM::AddState(BattleState stateEnum) {
  stateDict[int(stateEnum)] = Machine::AddState<T>();
}

void BattleFSM::Initialize() {
  Machine::Initialize(Object::Create("BattleFSM"));
  AddState<BattleStartState>(BattleState::START);
  AddState<BattleIdleState>(BattleState::IDLE);
  AddState<BattleMoveState>(BattleState::MOVE);
  AddState<BattleDialogueState>(BattleState::DIALOGUE);
  AddState<BattleSkillState>(BattleState::SKILL);
  AddState<::BattleState>(BattleState::BATTLE);
  AddState<BattleSpecialAttackState>(BattleState::SPECIAL_ATTACK);
  AddState<BattleFinishState>(BattleState::FINISH);
  AddState<BattleResultState>(BattleState::RESULT);
  SwitchState(BattleState::IDLE);
}

void BattleFSM::SwitchState(BattleState stateEnum) {
  PreviousStateEnum = CurrentStateEnum;
  CurrentStateEnum = stateEnum;
  Machine::SwitchState(GetState(stateEnum));
}

void BattleFSM::RemoveData() {
  // Their object lasts until the frame ends; they must not act in it any more.
  if (const auto state = CurrentState()) state->GetObject().SetActive(false);
  Machine::RemoveData();
  stateDict = {};
}
