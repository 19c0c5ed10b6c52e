#pragma once
#include "app/panel_base.h"
class DecorationPanel;
class EditPanel;
class MyRoomUIOutAnimationController;

// The buttons over the player's own room, on "UsuallyCanvas". It also leads into the editor and back out of it.
class RoomPanel : public AppFw::PanelBase {
 public:
  FIELDS(PresentBadge, editPanel, decorationPanel, _myRoomUIOutAnimationController)
  static inline Ref<RoomPanel> instanse;

  Task DoAwake() override;
  Task OnBusiness() override;

  // The badge of presents anew.
  void InitializeUI();

  void MissionButton();
  void OnFriendBtnClicked();
  void OnLikeBtnClicked();
  void OnPresentBtnClicked();
  void OnItemBtnClicked();
  void OnNoticeBtnClicked();

  // Opens the editor.
  void OnEditModeChengeBtn();

  // The editor is on its way in or out.
  bool IsSwitching() const;

  // Only the switch of the room's mode, without the editor's screens.
  void OnEditModeBtnClicked();

  // The editor's back button and the back key: one step back, and from its top out of it.
  void OnEditBackBtn();

  // Undoes what has been done to the chosen piece.
  static void CancelEditDecoMode();

 protected:
  void OnCreate() override;

 private:
  void EnterEditor();
  void LeaveEditor();

  Ref<Object> PresentBadge;
  Ref<EditPanel> editPanel;  // on "EditCanvas"
  Ref<DecorationPanel> decorationPanel;
  Ref<MyRoomUIOutAnimationController> _myRoomUIOutAnimationController;
  bool isSwitchPending = false;  // one canvas is on its way out
};
