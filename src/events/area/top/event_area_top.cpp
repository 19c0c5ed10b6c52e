#include "events/area/top/event_area_top.h"

#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "events/area/event_area_rules.h"
#include "events/area/event_bonus_chara_controller.h"
#include "events/area/top/event_area_top_views.h"
#include "home/shell/header_controller.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "net/records/replies.h"
#include "scenario/adv_info.h"
#include "scenario/mini_tutorial.h"
#include "story/story_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(EventAreaTopScene, AppFw::SceneBase)
REGISTER(EventArea::EventAreaTop, Component)

// ---- the scene ------------------------------------------------------------------------------------------------------
Task EventAreaTopScene::DoAwake() {
  eventId = EventUtility::GetEventId();
  eventOpenState = EventUtility::GetEventOpenState(eventId, EventKind::Area);
  if (eventOpenState == EventOpenState::Close) EventArea::LeaveClosedEvent();
  co_await APIManager::Get("event_attraction/get", {}, {}, {{"user_id", APIManager::userId()}, {"event_id", eventId}});
  HeaderController::SetUserInfoUI(HeaderController::UserStatusType::BP);
  HeaderController::SetMainTiele("遊園地 -イベントエリア-");
  HeaderController::SetSubTiele("イベントアトラクションをチャージしてイベントアイテムを集めましょう！");
  // Before the page, whose help must lie above this on the stack of the back key.
  HeaderController::instance()->AddButtonEvent({this, [] { AppSceneManager::ChangeScene<AreaMapScene>(); }}, true);
  co_await eventAreaTop->LoadScenery(eventId);
  eventAreaTop->Initialize(eventId, eventOpenState);
  EventUtility::PlayEventBgm(eventId);
}

namespace EventArea {
namespace {
// A story that plays by itself.
struct Occasion {
  int episodeType;     // of DB::StoryEvent
  const char* played;  // the preference that holds the last event for which it has
};

constexpr Occasion kPrologue{2, "EventAreaInitialTransition"};
constexpr Occasion kEpilogue{3, "EventAreaEpisodeTransition"};
constexpr int kUnread = 1;  // DB::UserStoryEvent::status

// An event that comes again shows the stories of its first time.
const DB::StoryEvent* StoryOf(std::int64_t event, Occasion occasion) {
  for (const auto& top : TableManager<DB::StoryEventTop>::GetData()) {
    if (top.event_id != event) continue;
    for (const auto& story : TableManager<DB::StoryEvent>::GetData())
      if (story.event_id == top.origin_id && story.episode_type == occasion.episodeType) return &story;
  }
  return nullptr;
}

bool IsUnread(const DB::StoryEvent& story) {
  return OwnRow<DB::UserStoryEvent>([&story](auto& own) {
    return own.event_id == story.event_id && own.story_event_id == story.id && own.status == kUnread;
  });
}

bool PlayIfDue(std::int64_t event, Occasion occasion) {
  if (Prefs().Integer(occasion.played, -1) == event) return false;
  const DB::StoryEvent* story = StoryOf(event, occasion);
  if (!story || !IsUnread(*story)) return false;

  Prefs().Set(occasion.played, int(event));
  Prefs().Save();
  auto& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.VoiceFlg = true;
  info.Type = AdvInfo::ScenarioType::Event;
  info.ScenariFileName = story->scenario;
  info.StoryID = story->id;
  info.BackScene = "EventAreaTopScene";
  AppSceneManager::ChangeScene<AdvScene>();
  return true;
}

bool ComesFromEventStory() {
  const auto& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  return info.Type == AdvInfo::ScenarioType::Event && info.StoryID != 0;
}
}  // namespace

// ---- the page -------------------------------------------------------------------------------------------------------
Task EventAreaTop::LoadScenery(std::int64_t eventId) {
  Answer<Shared<Picture>> scenery;
  const Callback<void(Shared<Picture>)> arrived = scenery;
  AssetBundleManager::GetEventAreaTopBg(eventId, arrived, {anyone, [arrived] { arrived({}); }});
  _bgImage->picture = co_await scenery;
}

void EventAreaTop::Initialize(std::int64_t eventId, EventOpenState eventOpenState) {
  // The story that was just read is reported first: another one would take its place in the record.
  const bool mayPlay = eventOpenState != EventOpenState::Close && !ComesFromEventStory();
  if (mayPlay && (CheckPrologueStory(eventId) || CheckEpilogueStory(eventId))) return;
  GetObject().SetActive(true);
  Greet(eventId);
  _poster->Initialize(eventId);
  _periodView->Initialize(eventOpenState, EventUtility::GetEndDateString(eventId, EventKind::Area));
  _eventAreaTopItemController->Initialize(eventId, eventOpenState);
  _buttonController->Initialize(eventId);
  StartClocks(eventId);
}

bool EventAreaTop::CheckPrologueStory(std::int64_t eventId) { return PlayIfDue(eventId, kPrologue); }

bool EventAreaTop::CheckEpilogueStory(std::int64_t eventId) {
  if (!PlayIfDue(eventId, kEpilogue)) return false;
  *PrepareBattleScene::ToEventID = eventId;
  return true;
}

void EventAreaTop::Greet(std::int64_t eventId) {
  auto helpClosed = [this] {
    _isHelpOpen = false;
    ShowReadReward();
  };
  auto reported = [this, eventId] {
    _buttonController->SetStoryIcon(eventId);
    ShowReadReward();
  };
  _isHelpOpen = MiniTutorial::OpenOnce("AreaEventScene", MiniTutorial::MiniTutorialType::ParkEvent, {this, helpClosed});
  GetReadReword({this, reported});
}

void EventAreaTop::GetReadReword(Callback<void()> action) {
  if (ComesFromEventStory())
    StartTask(ReportStory(action));
  else
    action();
}

Task EventAreaTop::ReportStory(Callback<void()> action) {
  auto& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  Answer<std::optional<API::ReadStory>> answer;
  co_await APIManager::Get<API::ReadStory>("story/read_story", answer, {},
                                           {{"type", info.Type}, {"story_id", info.StoryID}});
  if (!answer.Given()) co_return;
  const API::ReadStory reply = (co_await answer).value_or(API::ReadStory());
  if (reply.reward_state) _popAct = {this, [reply] { StoryReceivePresent::Open(reply); }};
  info.Init();
  action();
}

void EventAreaTop::ShowReadReward() {
  if (!_isHelpOpen) std::exchange(_popAct, {})();
}

void EventAreaTop::StartClocks(std::int64_t eventId) {
  Destroy(_eventBonusCharaController);
  _eventBonusCharaController =
      new EventBonusCharaController({this, &EventAreaTop::BonusUpdate}, {this, &EventAreaTop::SetBonusTimeObject});
  _eventBonusCharaController->Initialize();
  _eventBonusCharaController->UpdateBonusTime();  // the sign has its time from the first frame on

  if (!_feverTimeText) return;
  FeverEndTime = {};
  for (int index = 0; index < kAttractionCount; ++index)
    if (const auto* own = TableManager<DB::UserEventAttraction>::Get(AttractionId(eventId, index)))
      FeverEndTime = std::max(FeverEndTime, own->fever_end_time);
  FeverUpDate(FeverEndTime);
}

void EventAreaTop::FeverUpDate(DateTime endTime) {
  _feverTimeText->text = FeverTimeLeft(endTime);
  _feverTimeText->GetObject().Parent()->SetActive(endTime >= TimeInfo::NowData());
}

void EventAreaTop::BonusUpdate(DateTime endTime, DateTime nowTime) {
  _bonusSignTimeText->text = "あと" + TimeInfo::GetDiffTimeString(nowTime, endTime, false);
}

void EventAreaTop::SetBonusTimeObject(bool isActive) { _bonusSignObject->SetActive(isActive); }

void EventAreaTop::OnUpdate() {
  if (_eventBonusCharaController) _eventBonusCharaController->Update();
  if (_feverTimeText && _feverTimeText->GetObject().ActiveInTree()) FeverUpDate(FeverEndTime);
}

void EventAreaTop::OnDestroy() { Destroy(_eventBonusCharaController); }
}  // namespace EventArea
