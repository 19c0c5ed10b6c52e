#pragma once
#include <map>

#include "app/machine.h"

namespace utility {
// A state machine whose states are known by the members of an enumeration.
template <class Self, class Key>
class KeyedMachine : public Machine<Self> {
 public:
  Key CurrentStateEnum{};

  template <class T>
  void AddState(Key key) {
    stateDict[key] = Base::template AddState<T>();
  }

  // Leaves and enters also the state that is current.
  void SwitchState(Key key) {
    CurrentStateEnum = key;
    Base::SwitchState(GetState(key));
  }

  // None for a key without a state of that class.
  template <class T = StateBase>
  Ref<T> GetState(Key key) const {
    const auto found = stateDict.find(key);
    return Ref<T>(found == stateDict.end() ? nullptr : dynamic_cast<T*>(found->second.Get()));
  }

  Ref<StateBase> CurrentState() const { return Base::GetCurrentState(); }

  // Destroys the object that carries the states.
  void RemvoeData() {
    Base::RemoveData();
    stateDict.clear();
  }

 private:
  using Base = Machine<Self>;
  std::map<Key, Ref<StateBase>> stateDict;
};
}  // namespace utility
