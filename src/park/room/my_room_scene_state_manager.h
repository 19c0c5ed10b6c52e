#pragma once
#include "app/scene_state_manager.h"

// How far the player is into editing the room. Setting a flag ends the usual mode and a drag, and keeps the others.
class MyRoomSceneStateManager : public SceneStateManager {
 public:
  enum STATE {
    EDIT_DECO_TOP = 2,  // the editor is open
    EDIT_DECO = 4,      // a piece is chosen
    MOVE_DECO = 8,      // it is being placed
    MOVING_DECO = 16,   // it is under the finger
  };

  static void SetEditDecoTopFlag() { Raise(EDIT_DECO_TOP); }

  static void SetEditDecoFlag() { Raise(EDIT_DECO); }

  static void SetMoveDecoFlag() { Raise(MOVE_DECO); }

  static void SetMovingDecoFlag() { Raise(MOVING_DECO); }

  static void UnsetAllFlagWithoutEditDeco() { SetStateFlag(State() & (EDIT_DECO_TOP | EDIT_DECO | MOVE_DECO)); }

  static void UnsetEditDecoFlag() { PutDownStateFlag(EDIT_DECO); }

  static void UnsetMoveDecoFlag() { PutDownStateFlag(MOVE_DECO); }

  static void UnsetMovingDecoFlag() { PutDownStateFlag(MOVING_DECO); }

  static bool InEditDecoTopMode() { return CheckFlag(EDIT_DECO_TOP); }

  static bool InEditDecoMode() { return CheckFlag(EDIT_DECO); }

  static bool InMoveDecoMode() { return CheckFlag(MOVE_DECO); }

  static bool InMovingDecoMode() { return CheckFlag(MOVING_DECO); }

 private:
  static void Raise(STATE flag) {
    UnsetAllFlagWithoutEditDeco();
    PutUpStateFlag(flag);
  }
};
