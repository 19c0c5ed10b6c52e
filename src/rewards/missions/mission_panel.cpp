#include "rewards/missions/mission_panel.h"

#include <fmt/format.h>

#include "app/device.h"
#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "assets/my_room_audio.h"
#include "battle/stage/prepare_battle_scene.h"
#include "home/shell/header_controller.h"
#include "net/client_api.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "rewards/mission_notice.h"
#include "rewards/missions/mission_widgets.h"
#include "rewards/receive_prize_util.h"
#include "rewards/reward_view.h"
#include "scenario/mini_tutorial.h"
#include "ui/infinite_scroll.h"
#include "ui/ui_common_utility.h"

REGISTER(MissionScene, AppFw::SceneBase)
REGISTER(MissionPanel, AppFw::PanelBase, OnClickButton, OnClickBannerButton, SetBannerList, OnClickEventButton,
         OnClickAllRecirveButton)

using Tab = MissionInfo::Tab;

namespace {
void ShowSubTitle(Tab tab) {
  static constexpr const char* kSubTitles[] = {
      "デイリーミッションをクリアすると報酬をゲットできます",
      "ノーマルミッションをクリアすると報酬をゲットできます",
      "イベントミッションをクリアすると報酬をゲットできます",
      "ウィークリーミッションをクリアすると報酬をゲットできます",
  };
  HeaderController::SetSubTiele(kSubTitles[int(tab) - 1]);
}

bool CameFromEvent() {
  const std::string before = AppSceneManager::PrevSceneName();
  return before == "PrepareBattleScene" || before == "EventAreaTopScene" || before == "EventAreaScene";
}

bool HasBeginnerMissions() {
  return OwnRow<DB::UserMission>([](auto& own) {
    const auto* mission = TableManager<DB::Mission>::Get(own.mission_id);
    return mission && MissionInfo::Type(mission->mission_type) == MissionInfo::Type::BEGINNER &&
           MissionInfo::Status(own.status) != MissionInfo::Status::RECEIVED;
  });
}
}  // namespace

void FeatureHooks::OpenMissionsAt(int tab) {
  if (auto panel = Find<MissionPanel>()) panel->ChangeInitializeTabId(Tab(tab));
}

Task MissionScene::DoAwake() { co_await NextFrame(); }

void MissionScene::DoStart() { MyRoomAudio::PlayMyRoomBgm(); }

Task MissionPanel::DoAwake() {
  Ref<HeaderController> header = HeaderController::instance();
  StartTask(header->SetTitleUI("MissionScene"));
  HeaderController::SetMainTiele("ミッション");
  ShowSubTitle(Tab::DAILY);
  eventID = std::exchange(*MissionScene::ToEventID, EVENT_MISSION_ID_NONE);
  header->AddButtonEvent({this, &MissionPanel::OnBack});
  infoBtn->clicked.Set({header, [header] { header->OnInfoBtn(int(MiniTutorial::MiniTutorialType::Mission)); }});
  co_await NextFrame();
  // Only now: the help must lie above the page on the stack of the back key.
  MiniTutorial::OpenOnce("Mission", MiniTutorial::MiniTutorialType::Mission);
}

Task MissionPanel::OnBusiness() {
  const auto quiet = MissionNotice::Ignore();
  if (OwnRows<DB::UserMission>().empty()) co_await APIManager::Get("mission/get");
  Initialize();
}

void MissionPanel::ChangeInitializeTabId(Tab tab) {
  if (tab >= Tab::DAILY && tab <= Tab::WEEKLY) initializeTabId = tab;
}

MissionInfo& MissionPanel::GetMissionInfo(Tab tab, int index) {
  return tab == Tab::EVENT ? eventMissionInfo.at(index) : missionInfo.at(tab);
}

void MissionPanel::Initialize() {
  CheckEvent();
  missionInfo = {{Tab::DAILY, MissionInfo(MissionInfo::Type::DAILY)},
                 {Tab::NORMAL, MissionInfo(MissionInfo::Type::NORMAL)},
                 {Tab::WEEKLY, MissionInfo(MissionInfo::Type::WEEKLY)}};
  sideAnimation->Play("In", 0, 0);
  if (!CameFromEvent()) return SetList(initializeTabId);
  for (int i = 0; i < int(eventIDList.size()); ++i)
    if (eventIDList[i] == eventID) subIndex = i;
  SetList(Tab::EVENT);
}

void MissionPanel::CheckEvent() {
  const bool beginner = HasBeginnerMissions();
  eventIDList = beginner ? std::vector{EVENT_MISSION_ID_NONE} : Utility::ClientAPI::GetEventList();
  disableEventButton->SetActive(eventIDList.empty());
  eventMissionInfo.clear();
  for (std::int64_t id : eventIDList)
    eventMissionInfo.emplace_back(beginner ? MissionInfo::Type::BEGINNER : MissionInfo::Type::EVENT, id);
}

Task MissionPanel::OnClickButton(Tab tab) {
  if (isOutAnimationPlaying) co_return;
  isOutAnimationPlaying = true;
  missionListAnimation->Play("Out", 0, 0);
  co_await Until([this] { return missionListAnimation->Finished(); });
  isOutAnimationPlaying = false;
  SetList(tab);
}

void MissionPanel::OnClickBannerButton(Tab tab) { SetBannerList(tab); }

void MissionPanel::SetBannerList(Tab tab) { DataUpdate(tab); }

void MissionPanel::OnClickEventButton(int index) {
  subIndex = index;
  DataUpdate(Tab::EVENT);
}

void MissionPanel::SetList(Tab tab) {
  missionListAnimation->Play("In", 0, 0);
  DataUpdate(tab);
}

void MissionPanel::SetTabButton(Tab chosen) {
  for (int i = 0; i < int(offButtonList.size()); ++i) {
    const Tab tab = Tab(i + 1);
    UICommonUtility::ShowHideButton(offButtonList[i], tab == chosen);
    offButtonList[i]->Get<Button>()->SetEnabled(tab != chosen && (tab != Tab::EVENT || !eventIDList.empty()));
  }
}

void MissionPanel::DataUpdate(Tab tab) {
  // The last of the beginner's rewards may just have been taken.
  if (tab == Tab::EVENT && !eventIDList.empty() && eventMissionInfo[0].TypeID == MissionInfo::Type::BEGINNER)
    CheckEvent();
  tabID = tab == Tab::EVENT && eventIDList.empty() ? Tab::DAILY : tab;
  const bool isEvent = tabID == Tab::EVENT;
  SetTabButton(tabID);
  scrollParent->SetActive(!isEvent);
  eventScrollParent->SetActive(isEvent);

  MissionInfo& shown = Shown();
  shown.UpdateList();
  RewardView::FillList(isEvent ? eventScrollController : scrollController, int(shown.MissionList.size()));
  if (isEvent) missionEventBanner->Show(shown.TypeID, eventIDList, subIndex);
  noMission->SetActive(shown.MissionList.empty());
  onAllRecirveButton->SetActive(shown.EnableRecirve());
  offAllRecirveButton->SetActive(!shown.EnableRecirve());
  ShowLabels();
  UpdateBadge();
}

void MissionPanel::ShowLabels() {
  ShowSubTitle(tabID);
  listNum->text = std::to_string(Shown().GetClearNum());
  if (tabID != Tab::NORMAL) listNum->text += fmt::format("/{}", Shown().MissionList.size());
  dailyWarningText->GetObject().SetActive(tabID == Tab::DAILY || tabID == Tab::WEEKLY);
  dailyWarningText->text = tabID == Tab::WEEKLY ? "※毎週月曜日の3:00に更新されます" : "※毎日3:00に更新されます";
}

void MissionPanel::UpdateBadge() {
  for (auto& [tab, list] : missionInfo) badgeList[int(tab) - 1]->Set(list.GetCompletedNum());
  int ofEvents = 0;
  for (auto& list : eventMissionInfo) ofEvents += list.GetCompletedNum();
  badgeList[int(Tab::EVENT) - 1]->Set(ofEvents);
}

void MissionPanel::Recirve(int index) {
  StartTask(Receive(std::to_string(Shown().MissionList.at(index).UserMissionID)));
}

void MissionPanel::OnClickAllRecirveButton() {
  if (Shown().EnableRecirve()) StartTask(Receive(Shown().GetAllReceiveCSV()));
}

Task MissionPanel::Receive(std::string userMissionIds) {
  if (isRequestingReceiveApi) co_return;
  isRequestingReceiveApi = true;
  const bool received = co_await ReceivePrizeUtil::Request(ReceivesResultSinglePopup::Type::MISSION, "mission/receive",
                                                           {{"user_mission_id_csv", userMissionIds}});
  if (received) DataUpdate(tabID);
  isRequestingReceiveApi = false;
}

void MissionPanel::Transition(int index) { Utility::Transition::TransitionScene(Shown().MissionList.at(index).Link); }

void MissionPanel::OnBack() {
  if (!CameFromEvent()) return ChangeScene<MyRoomScene>();
  *PrepareBattleScene::ToEventID = eventID;
  AppSceneManager::ChangePrev();
}
