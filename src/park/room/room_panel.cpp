#include "park/room/room_panel.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/battle_save_data.h"
#include "battle/sim/quest/quest_data_manager.h"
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
#include "rewards/login_bonus_manager.h"
#include "rewards/presents/present_box.h"

REGISTER(RoomPanel, AppFw::PanelBase, MissionButton, OnFriendBtnClicked, OnLikeBtnClicked, OnPresentBtnClicked,
         OnItemBtnClicked, OnNoticeBtnClicked, OnEditModeChengeBtn, OnEditModeBtnClicked, OnEditBackBtn)

using Common::SpineManager;
using EditFlags = MyRoomSceneStateManager;

namespace {
constexpr int kNotReceived = 1;  // the status of a present

Ref<Deco::Decoration> SelectedPiece() { return Deco::DecorationManager::instance()->selectedDecoration; }

// The heroes of a saved battle whose motions must still be fetched, each once.
std::vector<std::int64_t> MissingMotions(const BattleSaveData& save) {
  std::vector<BattleUnitData> heroes;
  for (const auto& hero : save.HeroUnitSaveDataList) heroes.push_back(hero.UnitData);
  std::vector<std::int64_t> distinct;
  for (std::int64_t id : BattleUtility::GetNeedDownloadBattleUnitAnimDataID(heroes, BattleUnitPathType::HERO))
    if (!std::ranges::count(distinct, id)) distinct.push_back(id);
  return distinct;
}
}  // namespace

void RoomPanel::OnCreate() {
  PanelBase::OnCreate();
  instanse = this;
}

Task RoomPanel::DoAwake() { co_await NextFrame(); }

Task RoomPanel::OnBusiness() {
  InitializeUI();
  co_await NextFrame();
}

void RoomPanel::DoStart() {
  const bool backFromEditor = canStart;
  if (!backFromEditor) TaskManager::StartCoroutine(CheckSavedBattle());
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

// ---- a battle that was broken off -----------------------------------------------------------------------------------
Task RoomPanel::CheckSavedBattle() {
  const auto save = CommonUtility::LoadData<BattleSaveData>("BattleSave");
  if (!save) co_return;
  co_await BattleUtility::ExeConstructor({});

  Answer<> loaded;
  co_await APIManager::Get("battle/load_unit_data", loaded, {}, {{"unit_id_list", MissingMotions(*save)}});
  if (!loaded.Given()) co_return;
  const std::int64_t quest = save->QuestID;
  QuestDataManager::instance().CurrentStageInst = quest;
  const auto* battle = OwnRow<DB::UserBattle>([quest](const auto& row) { return row.quest_id == quest; });
  if (battle && battle->suspend_wave > 0 && save->IsPaid(*battle)) co_await waitforLoginBonus();
}

Task RoomPanel::waitforLoginBonus() {
  co_await Until([this] { return loginBonusManager->GetObject().ChildCount() == 0; });
  co_await APIManager::Get("deck/get");
  decorationPanel->ShowResumeBattleUI();
}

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
  MyRoomMapController::instance()->ChangeToEditMode();
  Deco::DecorationManager::EditTop();
  Deco::DecorationManager::StartSequencer();
}

void RoomPanel::OnEditModeBtnClicked() { MyRoomMapController::instance()->ChangeToEditMode(); }

void RoomPanel::OnEditBackBtn() {
  if (IsSwitching()) return;
  if (EditFlags::InEditDecoMode() || EditFlags::InMoveDecoMode()) {
    CancelEditDecoMode();
    return;
  }
  if (auto piece = SelectedPiece()) piece->Cancel();
  Deco::DecorationManager::UpdateData();
  if (!EditFlags::InEditDecoTopMode()) {
    editPanel->SetMode(EditPanel::EditMode::TOP);
    return;
  }
  isSwitchPending = true;
  MyRoomUtility::HideGrids();
  _myRoomUIOutAnimationController->StartEditCanvasOutAnimation({this, &RoomPanel::LeaveEditor});
}

void RoomPanel::LeaveEditor() {
  isSwitchPending = false;
  SpineManager::StartSequencer();
  Deco::DecorationManager::StopSequencer();
  MyRoomMapController::instance()->ChangeToAreaMode();
  if (!SceneStateManager::InDefaultMode()) SceneStateManager::Reset();
  HeaderController::ShowHeader();
  HeaderController::ShowFooter();
  UnityAndroid::ReleaseEscapeCallback({this, &RoomPanel::OnEditBackBtn});
}

void RoomPanel::CancelEditDecoMode() {
  Ref<Deco::Decoration> piece = SelectedPiece();
  if (!piece) return;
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
