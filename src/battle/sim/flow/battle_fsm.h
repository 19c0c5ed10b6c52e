#pragma once
#include <array>
#include "app/machine.h"

// Where the battle is. Any state may follow any other: the caller decides.
class BattleFSM : public utility::Machine<BattleFSM> {
 public:
  MEMBER_ENUM(BattleState, START, IDLE, MOVE, DIALOGUE, BATTLE, SKILL, SPECIAL_ATTACK, FINISH, RESULT)

  // Both change before the old state's Exit runs.
  BattleState CurrentStateEnum = BattleState::IDLE, PreviousStateEnum = BattleState::IDLE;

  // Makes its states and enters IDLE.
  void Initialize();

  void SwitchState(BattleState stateEnum);

  // To hand a state what it needs: GetState<BattleSkillState>(BattleState::SKILL).
  template <class T = utility::StateBase>
  Ref<T> GetState(BattleState stateEnum) const {
    return Ref<T>(dynamic_cast<T*>(stateDict[int(stateEnum)].Get()));
  }

  // During a switch it is the old state until that has left.
  Ref<utility::StateBase> CurrentState() const { return GetCurrentState(); }

  void RemoveData();

 private:
  template <class T>
  void AddState(BattleState stateEnum);

  std::array<Ref<utility::StateBase>, 9> stateDict;
};
