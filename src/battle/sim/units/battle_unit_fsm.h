#pragma once
#include <array>
#include "app/machine.h"
class BattleUnit;

ENUM(UnitState, IDLE, MOVE, ATTACK, SKILL, BE_ATTACKED, STAND, DEAD, WIN)

// What one fighter is doing.
class BattleUnitFSM : public utility::Machine<BattleUnitFSM> {
 public:
  Ref<::BattleUnit> BattleUnit;
  UnitState CurrentStateEnum = UnitState::IDLE;  // changes before the old state's Exit runs

  // Puts its states on that object and enters IDLE.
  void Initialize(Ref<::BattleUnit> battleUnit, Ref<Object> machineObject);

  void SwitchState(UnitState stateEnum);

  template <class T = utility::StateBase>
  Ref<T> GetState(UnitState stateEnum) const {
    return Ref<T>(dynamic_cast<T*>(stateDict[int(stateEnum)].Get()));
  }

  Ref<utility::StateBase> CurrentState() const { return GetCurrentState(); }

  void RemvoeData();

 private:
  template <class T>
  void AddState(UnitState stateEnum);

  std::array<Ref<utility::StateBase>, 8> stateDict;
};
