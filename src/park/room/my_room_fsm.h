#pragma once
#include "app/keyed_machine.h"

ENUM(MyRoomStateEnum, AREA, EDIT)

// What happens when the room begins to be edited, and when it is lived in again. How far an edit has gone, its states
// tell MyRoomSceneStateManager, whom all others ask.
class MyRoomFSM : public utility::KeyedMachine<MyRoomFSM, MyRoomStateEnum> {
 public:
  // Puts both states on the object and begins in AREA.
  void Initialize(Ref<Object> host);
};

ENUM(MyRoomEditStateEnum, IDLE, MOVE)

// The same for a piece that is moved over the map.
class MyRoomEditFSM : public utility::KeyedMachine<MyRoomEditFSM, MyRoomEditStateEnum> {
 public:
  // Puts its states on the object and begins in IDLE.
  void Initialize(Ref<Object> host);
};
