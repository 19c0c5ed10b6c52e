#include "park/room/room_panel.h"

#include "app/scenes.h"
#include "app/unity_android.h"
#include "home/friends/like_pop_up.h"
#include "home/shell/header_controller.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/editor/decoration_panel.h"
#include "park/room/editor/edit_panel.h"
#include "park/room/editor/stock_room.h"
#include "park/room/my_room_map_controller.h"
#include "park/room/my_room_scene.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/room/my_room_ui_manager.h"
#include "park/room/notice_popup.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"
#include "rewards/presents/present_box.h"

REGISTER(RoomPanel, AppFw::PanelBase, MissionButton, OnFriendBtnClicked, OnLikeBtnClicked, OnPresentBtnClicked,
         OnItemBtnClicked, OnNoticeBtnClicked, OnEditModeChengeBtn, OnEditModeBtnClicked, OnEditBackBtn)

using Common::SpineManager;
using EditFlags = MyRoomSceneStateManager;

static constexpr int kNotReceived = 1;  // the status of a present

void RoomPanel::OnCreate() {
  PanelBase::OnCreate();
  instanse = this;
}

Task RoomPanel::DoAwake() { co_await NextFrame(); }

Task RoomPanel::OnBusiness() {
  InitializeUI();
  co_await NextFrame();
}

void RoomPanel::InitializeUI() {
  const auto waiting = OwnRows<DB::UserPresentBox>([](const auto& present) { return present.status == kNotReceived; });
  MyRoomScene::ShowCount(PresentBadge, int(waiting.size()));
}

// ---- the ways to other screens --------------------------------------------------------------------------------------
void RoomPanel::MissionButton() { ChangeScene<MissionScene>(); }

void RoomPanel::OnFriendBtnClicked() { ChangeScene<FriendScene>(); }

void RoomPanel::OnLikeBtnClicked() { Find<LikePopUp>(WithHidden)->OpenLike(); }

void RoomPanel::OnPresentBtnClicked() { PresentBox::Open(); }

void RoomPanel::OnItemBtnClicked() { ChangeScene<ItemListScene>(); }

void RoomPanel::OnNoticeBtnClicked() { Find<NoticePopup>(WithHidden)->Open(); }

// ---- the editor -----------------------------------------------------------------------------------------------------
// The panel that comes hides the other one only some frames after it has been switched on.
bool RoomPanel::IsSwitching() const {
  return isSwitchPending || (GetObject().Active() && editPanel->GetObject().Active());
}

void RoomPanel::OnEditModeChengeBtn() {
  if (IsSwitching()) return;
  isSwitchPending = true;
  SpineManager::instance()->quad->SetActive(false);
  SpineManager::instance()->balloon->SetActive(false);
  MyRoomUtility::HideGrids();
  _myRoomUIOutAnimationController->StartUsuallyCanvasOutAnimation({this, &RoomPanel::EnterEditor});
}

void RoomPanel::EnterEditor() {
  isSwitchPending = false;
  UnityAndroid::StackEscapeCallback({this, &RoomPanel::OnEditBackBtn});
  Deco::DecorationManager::EditTop();
  MyRoomMapController::instance()->ChangeToEditMode();
  Deco::DecorationManager::StartSequencer();
}

void RoomPanel::OnEditModeBtnClicked() { MyRoomMapController::instance()->ChangeToEditMode(); }

void RoomPanel::OnEditBackBtn() {
  if (IsSwitching()) return;
  if (EditFlags::InEditDecoMode() || EditFlags::InMoveDecoMode()) {
    CancelEditDecoMode();
    return;
  }
  Deco::DecorationManager::UpdateData();
  if (!EditFlags::InEditDecoTopMode()) return editPanel->ShowStep();
  isSwitchPending = true;
  MyRoomUtility::HideGrids();
  _myRoomUIOutAnimationController->StartEditCanvasOutAnimation({this, &RoomPanel::LeaveEditor});
}

void RoomPanel::LeaveEditor() {
  isSwitchPending = false;
  SpineManager::StartSequencer();
  Deco::DecorationManager::StopSequencer();
  MyRoomMapController::instance()->ChangeToAreaMode();
  HeaderController::ShowHeader();
  HeaderController::ShowFooter();
  UnityAndroid::ReleaseEscapeCallback({this, &RoomPanel::OnEditBackBtn});
}

void RoomPanel::CancelEditDecoMode() {
  Ref<Deco::Decoration> piece = Deco::DecorationManager::instance()->selectedDecoration;
  if (!piece) {  // the map has one
    MyRoomMapController::instance()->MyRoomEditFSM->SwitchState(MyRoomEditStateEnum::IDLE);
    return;
  }
  const bool fromStock = !piece->decorationData->isPutInRoom();
  if (!fromStock && EditFlags::InMoveDecoMode()) {
    EditFlags::UnsetMoveDecoFlag();
    Deco::DecorationManager::DecoSelect();
    piece->Cancel();
    piece->SelectedDecoration();
  } else {
    piece->Cancel();
    Deco::DecorationManager::EditTop();
    if (fromStock) instanse->decorationPanel->OnClickStockRoomBtn(int(StockRoom::Type::STOCK));
  }
  MyRoomUIManager::SetInteractablePutButtun(true);
}
