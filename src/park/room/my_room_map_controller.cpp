#include "park/room/my_room_map_controller.h"

#include "park/room/deco_decoration.h"
#include "park/room/edit_panel.h"
#include "park/room/my_room_scene.h"
#include "park/room/room_panel.h"
#include "scenario/mini_tutorial.h"
#include "ui/touch_effect.h"

REGISTER(MyRoomMapController, Component)

void MyRoomMapController::Init() {
  MyRoomFSMGo = Object::Create("MyRoomGo");
  MyRoomFSM = new ::MyRoomFSM;
  MyRoomFSM->Initialize(MyRoomFSMGo);
  MyRoomEditFSMGo = Object::Create("MyRoomEditFSM");
  MyRoomEditFSM = new ::MyRoomEditFSM;
  MyRoomEditFSM->Initialize(MyRoomEditFSMGo);
  StartTask(DelayChangeToAreaMode());
}

void MyRoomMapController::OnDestroy() {
  TouchEffect::SetSwitchActivation(true);
  Destroy(MyRoomFSM);
  Destroy(MyRoomEditFSM);
}

Task MyRoomMapController::DelayChangeToAreaMode() {
  co_await Seconds(1);
  // A quick player is in the editor already.
  if (MyRoomFSM->CurrentStateEnum != MyRoomStateEnum::EDIT) ChangeToAreaMode();
}

void MyRoomMapController::ChangeToEditMode() {
  MyRoomEditFSMGo->SetActive(true);
  AreaScene->ShowPanel(EditPanel);
  MyRoomFSM->SwitchState(MyRoomStateEnum::EDIT);
  Deco::DecorationManager::UpdateDecoList();
  MiniTutorial::OpenOnce("MyRoomEdit", MiniTutorial::MiniTutorialType::MyRoomEdit);
}

void MyRoomMapController::ChangeToAreaMode() {
  MyRoomEditFSMGo->SetActive(false);
  if (AreaScene) AreaScene->ShowPanel(AreaPanel);
  MyRoomFSM->SwitchState(MyRoomStateEnum::AREA);
}

void MyRoomMapController::RegisterMyRoomCallback(Listener listener) { myRoomCallback.Add(listener); }

void MyRoomMapController::UnRegisterMyRoomCallback(Listener listener) { myRoomCallback.Remove(listener); }

void MyRoomMapController::SendMyRoomCallback(MyRoomOperation operation) { myRoomCallback(operation); }

void MyRoomMapController::HideGrids() {
  for (auto& grid : {GridGo, WallGridGo})
    if (grid) grid->SetActive(false);
}
