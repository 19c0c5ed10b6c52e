#pragma once
#include "app/singleton.h"
#include "park/room/my_room_fsm.h"
class EditPanel;
class MyRoomScene;
class RoomPanel;

// Switches the room between being lived in and being edited.
class MyRoomMapController : public SingletonMonoBehavior<MyRoomMapController> {
 public:
  MEMBER_ENUM(MyRoomOperation, EDITING_DECORATION, FINISH_EDIT_DECORATION)
  FIELDS(GridGo, WallGridGo, AreaScene, AreaPanel, EditPanel)
  using Listener = Callback<void(MyRoomOperation)>;

  Ref<Object> GridGo, WallGridGo;  // the map's own grids, not the stage's; may be absent
  Ref<::MyRoomFSM> MyRoomFSM;
  Ref<::MyRoomEditFSM> MyRoomEditFSM;

  // The first time ever it also opens the editor's help.
  void ChangeToEditMode();

  void ChangeToAreaMode();
  void RegisterMyRoomCallback(Listener);
  void UnRegisterMyRoomCallback(Listener);
  void SendMyRoomCallback(MyRoomOperation);

  // The footprints of the pieces that the map has stored.
  void ShowHideAllDeocrationGoFloor(bool shown);

  void HideGrids();

 protected:
  void Init() override;
  void OnDestroy() override;

 private:
  Task DelayChangeToAreaMode();

  Ref<MyRoomScene> AreaScene;
  Ref<RoomPanel> AreaPanel;
  Ref<::EditPanel> EditPanel;
  Ref<Object> MyRoomFSMGo, MyRoomEditFSMGo;  // carry the states
  Event<void(MyRoomOperation)> myRoomCallback;
};
