#include "park/room/my_room_fsm.h"

#include "park/room/map/my_room_edit_move_state.h"
#include "park/room/my_room_map_controller.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/stage/spine_manager.h"
#include "ui/touch_effect.h"

// The room as it is lived in.
class MyRoomState : public utility::State<MyRoomFSM> {
 public:
  FIELDS()

  void Enter() override { MyRoomMapController::instance()->HideGrids(); }
};

// The room while it is edited: nobody is in the way, and taps make no sparks.
class MyRoomEditState : public utility::State<MyRoomFSM> {
 public:
  FIELDS()

  void Enter() override {
    MyRoomSceneStateManager::SetEditDecoTopFlag();
    Ref<MyRoomMapController> map = MyRoomMapController::instance();
    map->MyRoomEditFSM->SwitchState(MyRoomEditStateEnum::IDLE);
    map->ShowHideAllDeocrationGoFloor(true);
    TouchEffect::SetSwitchActivation(false);
    Common::SpineManager::instance()->HideSpineUnitList();
  }

  void Exit() override {
    Ref<MyRoomMapController> map = MyRoomMapController::instance();
    map->HideGrids();
    map->ShowHideAllDeocrationGoFloor(false);
    TouchEffect::SetSwitchActivation(true);
    Common::SpineManager::instance()->ShowSpineUnitList();
    SceneStateManager::Reset();
  }
};

// No piece is being moved.
class MyRoomEditIdleState : public utility::State<MyRoomEditFSM> {
 public:
  FIELDS()

  void Enter() override {
    MyRoomMapController::instance()->SendMyRoomCallback(MyRoomMapController::MyRoomOperation::FINISH_EDIT_DECORATION);
  }
};

REGISTER(MyRoomState, utility::StateBase)
REGISTER(MyRoomEditState, utility::StateBase)
REGISTER(MyRoomEditIdleState, utility::StateBase)

void MyRoomFSM::Initialize(Ref<Object> host) {
  Machine::Initialize(host);
  AddState<MyRoomState>(MyRoomStateEnum::AREA);
  AddState<MyRoomEditState>(MyRoomStateEnum::EDIT);
  SwitchState(MyRoomStateEnum::AREA);
}

void MyRoomEditFSM::Initialize(Ref<Object> host) {
  Machine::Initialize(host);
  AddState<MyRoomEditIdleState>(MyRoomEditStateEnum::IDLE);
  AddState<MyRoomEditMoveState>(MyRoomEditStateEnum::MOVE);
  SwitchState(MyRoomEditStateEnum::IDLE);
}
