#pragma once
#include <map>

#include "app/machine.h"

// A state machine whose states are known by the members of an enumeration.
template <class Self, class Key>
class KeyedMachine : public utility::Machine<Self> {
 public:
  Key CurrentStateEnum{};

  template <class T>
  void AddState(Key key) {
    stateDict[key] = Base::template AddState<T>();
  }

  void SwitchState(Key key) {
    CurrentStateEnum = key;
    Base::SwitchState(GetState(key));
  }

  // None for a key without a state.
  Ref<utility::StateBase> GetState(Key key) const {
    const auto found = stateDict.find(key);
    return found != stateDict.end() ? found->second : Ref<utility::StateBase>();
  }

  Ref<utility::StateBase> CurrentState() const { return Base::GetCurrentState(); }

  // Destroys the object that carries the states.
  void RemvoeData() {
    Base::RemoveData();
    stateDict.clear();
  }

 private:
  using Base = utility::Machine<Self>;
  std::map<Key, Ref<utility::StateBase>> stateDict;
};

ENUM(MyRoomStateEnum, AREA, EDIT)

// What happens when the room begins to be edited, and when it is lived in again. How far an edit has gone, its states
// tell MyRoomSceneStateManager, whom all others ask.
class MyRoomFSM : public KeyedMachine<MyRoomFSM, MyRoomStateEnum> {
 public:
  // Puts both states on the object and begins in AREA.
  void Initialize(Ref<Object> host);
};

ENUM(MyRoomEditStateEnum, IDLE, MOVE)

// The same for a piece that is moved over the map.
class MyRoomEditFSM : public KeyedMachine<MyRoomEditFSM, MyRoomEditStateEnum> {
 public:
  // Puts its states on the object and begins in IDLE.
  void Initialize(Ref<Object> host);
};
