#include "park/area/map/area_map_panel.h"

#include <algorithm>

#include "app/scenes.h"
#include "events/area/event_area_map_button.h"
#include "events/event_utility.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/records/events.h"
#include "park/area/map/area_buttons.h"
#include "park/area/map/area_map_act_manager.h"
#include "park/area/map/conditions.h"
#include "rewards/items/item_list_popup.h"
#include "scenario/mini_tutorial.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "tools/debug_park_event_data.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(AreaMapPanel, AppFw::PanelBase, OnClickItem, OnClickEventArea)

namespace ClientAPI = Utility::ClientAPI;
using ClientAPI::FerrisWheelStatus;
using Utility::Const::TimeStatus;

namespace {
constexpr int kOrdinaryWork = 1;  // DB::Work::kind
constexpr float kTimeOfDayInterval = .2f;

// Seconds. The clock has no days, and a fresh ticket may last a moment longer than one by the time of this device.
constexpr double kLongestShown = 24 * 3600 - 1;

void TrackParkRank(int rank) {
  constexpr int kFirstTracked = 2;
  constexpr const char* kTokens[] = {"qk7vmp", "tj2hxd", "bn5cyf", "ru8lwe", "hd3qnk", "mv6tzj", "yc9pbs"};
  const int entry = rank - kFirstTracked;
  if (entry >= 0 && entry < std::ssize(kTokens)) Phone::Track(kTokens[entry]);
}
}  // namespace

Task AreaMapPanel::DoAwake() { co_await NextFrame(); }

Task AreaMapPanel::OnBusiness() { co_await Initialize(); }

void AreaMapPanel::DoUpdate() { CheckRemainingTime(); }

Task AreaMapPanel::Initialize() {
  co_await GetWork();
  ChangeParkRank();
  ChangeAreaLevel();
  CheckRemainingTime();
  StartTask(CheckTimeStasus());
  ShowEventButton();
  ShowRankAndWheel();
  Initialized();
  infoBtn->clicked.Set({this, &AreaMapPanel::OnClickInfo});
}

Task AreaMapPanel::GetWork() {
  co_await APIManager::Get("work/pickup", {this, &AreaMapPanel::SetNotification}, {}, {{"kind", kOrdinaryWork}});
}

void AreaMapPanel::SetNotification() { AreaButtons::MarkRequests(notificationList, AreaButtons::Requests::Running); }

void AreaMapPanel::ChangeAreaLevel() {
  AreaButtons::ShowLevels(areaLevelTextList);
  if (tutorialWave == TUTORIAL_WAVE_CHARACTER_SELECT) areaLevelTextList.front()->text = TUTORIAL_PELMORA_AREA;
}

void AreaMapPanel::ChangeParkRank() { rankImage->picture = AreaMapActManager::EmblemOfParkRank(rankTexture); }

bool AreaMapPanel::CheckRemainingTime() {
  const TimeSpan left = ClientAPI::GetTimeStatusRemainingTime();
  const bool runs = left.TotalSeconds() > 0;
  remainingTime->GetObject().Parent()->SetActive(runs);
  if (runs)
    remainingTime->text = UICommonUtility::GetRemainingTimeString(std::min(left, TimeSpan::OfSeconds(kLongestShown)));
  return runs;
}

Task AreaMapPanel::CheckTimeStasus() {
  for (;;) {
    const TimeStatus status = ClientAPI::GetTimeStatus();
    timeStatusObjList.at(0)->SetActive(status == TimeStatus::NOON || isTutorial);
    timeStatusObjList.at(1)->SetActive(status == TimeStatus::NIGHT && !isTutorial);
    remainingTimeObjList.at(0)->SetActive(status == TimeStatus::NOON);
    remainingTimeObjList.at(1)->SetActive(status == TimeStatus::NIGHT);
    co_await Seconds(kTimeOfDayInterval);
  }
}

void AreaMapPanel::ShowEventButton() {
  const std::vector<DB::Event*> held = EventUtility::GetHeldEventList(EventKind::Area);
  const bool forced = DebugParkEventData::IsOpenParkEvent();
  if (held.empty() && !forced) return eventAreaMapButton->Hide();
  eventId = forced ? DebugParkEventData::GetEventId() : held.front()->id;
  const bool isOpen = EventUtility::GetEventOpenState(eventId, EventKind::Area) == EventOpenState::Open;
  StartTask(eventAreaMapButton->SetTextureAndShow(eventId, isOpen));
}

void AreaMapPanel::ShowRankAndWheel() {
  const FerrisWheelStatus wheel = ClientAPI::GetFerrisWheelStatus();
  wheelHasJustOpened_ = wheel == FerrisWheelStatus::Opening;
  if (ClientAPI::GetIsRankUp()) {
    TrackParkRank(ClientAPI::GetParkRank());
    areaMapActManager->GetObject().SetActive(true);
    areaMapActManager->Show({this, &AreaMapPanel::OpenFerrisWheel});
  }
  // A park that has passed over the wheel's rank gets no opening, and must not be left with a lock on its wheel.
  const bool locked = wheel == FerrisWheelStatus::Close || (wheelHasJustOpened_ && areaMapActManager->isFerrisOpen);
  ferrisAnimator->Play(locked ? "Close" : "Open");
}

void AreaMapPanel::Initialized() {
  if (screenBg) Destroy(screenBg);
  for (const Ref<Button>& button : buttonList) {
    const std::string name = button->GetObject().name;
    if (AreaButtons::IsArea(name)) button->clicked.Set({this, [this, name] { OnClickArea(name); }});
    if (name == "FerrisWheel") button->clicked.Set({this, &AreaMapPanel::OnClickFerrisWheel});
  }
}

int AreaMapPanel::GetIndexForAreaID(std::int64_t areaID) { return AreaButtons::SlotOf(areaID); }

void AreaMapPanel::OpenFerrisWheel() {
  if (wheelHasJustOpened_)
    StartTask(PlayFerrisWheelOpening());
  else
    areaMapActManager->Unblock();
}

Task AreaMapPanel::PlayFerrisWheelOpening() {
  Ref<Button> button = ferrisAnimator->GetObject().GetAbove<Button>();
  button->interactable = false;
  button->clicked.Clear();
  if (Prefs().Integer(MiniTutorialFerrisWheel::KEY_NAME, -1) == -1)
    Prefs().Set(MiniTutorialFerrisWheel::KEY_NAME, MiniTutorialFerrisWheel::DUE);
  ferrisAnimator->Play("In", 0, 0);

  // The end of the clip calls the guide, who leads into the wheel.
  co_await Until([this] { return ferrisAnimator->State().name != "In"; });
  if (Find<TutorialAdv>()) co_return;
  button->clicked.Set({this, &AreaMapPanel::OnClickFerrisWheel});
  areaMapActManager->Unblock();
}

void AreaMapPanel::OnClickArea(const std::string& buttonName) {
  AreaButtons::Choose(buttonName);
  ChangeScene<CommonAreaScene>();
}

void AreaMapPanel::OnClickFerrisWheel() {
  if (ClientAPI::GetFerrisWheelStatus() != FerrisWheelStatus::Close) return ChangeScene<FerrisWheelScene>();
  PopUpManager::OpenPopUp<Conditions>(PopUpManager::PopUpType::Conditions)->Set(Conditions::ConditionType::FerrisWheel);
}

void AreaMapPanel::OnClickInfo() {
  HeaderController::instance()->OnInfoBtn(int(MiniTutorial::MiniTutorialType::ParkScene));
}

void AreaMapPanel::OnClickItem() {
  PopUpManager::OpenPopUp<ItemListPopUp>(PopUpManager::PopUpType::ItemList, {this, &AreaMapPanel::SetNotification})
      ->SetItemList(ItemListPopUp::ListType::Ticket);
}

void AreaMapPanel::OnClickEventArea() {
  EventUtility::EntryEventId(eventId);
  AppSceneManager::ChangeScene("EventAreaTopScene");
}
