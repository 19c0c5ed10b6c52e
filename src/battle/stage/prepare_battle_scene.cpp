#include "battle/stage/prepare_battle_scene.h"
#include <algorithm>
#include "app/app_scene_manager.h"
#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "assets/my_room_audio.h"
#include "battle/sim/battle_resources.h"
#include "battle/stage/battle_top_panel.h"
#include "battle/stage/list/stage_select_panel.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "battle/stage/stage_type.h"
#include "cards/card_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "decks/deck_select_panel.h"
#include "events/battle/event_battle_top_panel.h"
#include "events/battle/event_battle_ui_panel.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "scenario/adv_info.h"
#include "story/story_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(PrepareBattleScene, AppFw::SceneBase)

namespace {
constexpr const char* OpeningSeenKey = "EventBattleInitialTransition";  // the last event whose opening was started
constexpr const char* EventHelpSeenKey = "MiniTutorialBattleEventScene";
constexpr int OpeningEpisode = 2;  // DB::StoryEvent::episode_type

constexpr const char* BattleTitle = "バトル";
constexpr const char* EventTitle = "バトルイベント";
constexpr const char* ChooseBattle = "挑戦するバトルを選んでください";
constexpr const char* ChooseStage = "挑戦するステージを選んでください";
constexpr const char* EventHint = "ボスに勝利してイベントptを集めましょう！";
constexpr const char* EventLayout = "EventBattleScene";

struct ListHeader {
  StageType type;
  const char *title, *hint, *layout;
};

constexpr ListHeader ListHeaders[] = {
    {StageType::HERO_SHOW, "ヒーローショー", ChooseStage, "PrepareBattleScene"},
    {StageType::SORTIE, "出撃", ChooseStage, "SortieScene"},
    {StageType::EVENT_SHOW, EventTitle, ChooseStage, EventLayout},
    {StageType::EVENT_BOSS, EventTitle, ChooseBattle, EventLayout},
};

bool IsListed(std::int64_t event) {
  return std::ranges::count(StageDataManager::instance().GetEventList(), event, &DB::Event::id) > 0;
}

const DB::StoryEvent* OpeningStory(std::int64_t event) {
  const std::int64_t origin = StageLook::OriginOf(event);
  return FindRow<DB::StoryEvent>(
      [&](auto& story) { return story.event_id == origin && story.episode_type == OpeningEpisode; });
}

void UpdateDecks() { DeckEditManager::instance().UpdateDeckData(); }
}  // namespace

bool FeatureHooks::IsBattleEventChosen() { return *PrepareBattleScene::ToEventID != 0; }

void PrepareBattleScene::OnEnable() {
  if (HeaderController::instance()) TakeBackButton();
}

Task PrepareBattleScene::DoAwake() {
  AssetBundleManager::SetEnebaleObjectCash();
  const Finally cacheOff([] { AssetBundleManager::SetDisableObjectCash(); });
  TableManager<DB::UserRaid>::Clear();  // "battle/get" brings those that are still there
  HeaderController::SetMainTiele(*ToEventID ? EventTitle : BattleTitle);
  HeaderController::SetSubTiele(*ToEventID ? EventHint : ChooseBattle);

  if (TableManager<DB::UserDeck>::GetData().empty() || TableManager<DB::UserDeckDetail>::GetData().empty())
    co_await APIManager::Get("deck/get", [] { UpdateDecks(); });
  else
    UpdateDecks();
  co_await APIManager::Get("battle/get");
  co_await CardDataManager::GetUserCardData();
  co_await Until([] { return BattleUtility::IsInit(); });
  HeaderController::SetUserInfoUI(HeaderController::UserStatusType::BP);
  DeckSelectPanel->InitializeCardQueue();
  co_await NextFrame();
}

void PrepareBattleScene::DoStart() {
  MyRoomAudio::PlayMyRoomBgm();
  TakeBackButton();
  Route();
}

void PrepareBattleScene::TakeBackButton() {
  HeaderController::instance()->AddButtonEvent({this, &PrepareBattleScene::OnReturnBtnClicked});
}

void PrepareBattleScene::SetHeader(const char* title, const char* hint, const char* layout) {
  HeaderController::SetMainTiele(title);
  HeaderController::SetSubTiele(hint);
  StartTask(HeaderController::instance()->SetTitleUI(layout));
}

void PrepareBattleScene::Route() {
  const std::int64_t event = *ToEventID;
  if (*ToStageType == StageType::SORTIE && !StageDataManager::instance().ContainSortieData(StageType::SORTIE)) {
    OnToBattleTop();
  } else if (*ToStageType != StageType::NONE) {
    RouteToStageList();
  } else if (event != 0 && IsListed(event)) {
    if (OnToBattleEventBtnClicked(event)) return;
  } else {
    *ToEventID = 0;  // the header would take the colours of an event that is over
    OnToBattleTop();
  }
  *ToStageType = StageType::NONE;
  *ToQuestID = 0;
  *ToEventID = 0;
}

void PrepareBattleScene::RouteToStageList() {
  const StageType type = *ToStageType;
  std::int64_t quest = IsShow(type) ? *ToQuestID : 0;
  if (type == StageType::HERO_SHOW && quest == 0)
    if (const auto* first = StageDataManager::instance().GetHeroShowDefaultQuestList()) quest = first->id;
  if (IsOfEvent(type)) EventBattleUIPanel->Initialize(*ToEventID);
  OnToStageBtnClicked(type, *ToEventID, quest, true);
}

void PrepareBattleScene::OnToBattleTop() {
  if (status == Status::EVENT_TOP) {
    AudioManager::Play("BGM_Park", "CMN_BGM_002", "ParkBGM_Change", 0);
    AudioManager::PlayCoroutine(.1f, "SE_Common", "BGM_Room");
  }
  status = Status::BATTLE_TOP;
  SetHeader(BattleTitle, ChooseBattle, "PrepareBattleScene");
  BattleTopPanel->Show();
  StageSelectPanel->Hide();
}

void PrepareBattleScene::OnToStageBtnClicked(StageType type, std::int64_t event, std::int64_t defaultQuest,
                                             bool sceneChanged) {
  BattleTopPanel->Hide();
  DeckSelectPanel->Hide();
  StageSelectPanel->ObjDestroy();
  StageSelectPanel->Initialize(type, event, defaultQuest);
  StageSelectPanel->Show();

  const auto* header = std::ranges::find(ListHeaders, type, &ListHeader::type);
  if (header != std::end(ListHeaders)) SetHeader(header->title, header->hint, header->layout);
  const DB::Event* row = TableManager<DB::Event>::Get(event);
  if (IsOfEvent(type) && sceneChanged && row) AudioManager::Play(row->bgm_sheet_id, row->bgm_id, true);
  status = Status::STAGE_SELECT;
  stageType = type;
  eventID = event;
}

void PrepareBattleScene::OnToSelectDeckBtnClicked(std::int64_t quest, std::int64_t event) {
  StartTask(RestBackButton());
  questID = quest;
  eventID = event;
  DeckSelectPanel->Show();
  DeckSelectPanel->Initialize(quest, event);
  status = Status::DECK_SELECT;
}

Task PrepareBattleScene::RestBackButton() {
  const auto rest = HeaderController::HoldBackButton();
  co_await Seconds(1);
}

bool PrepareBattleScene::OnToBattleEventBtnClicked(std::int64_t event) {
  const bool firstEntry = Prefs().Integer(OpeningSeenKey, -1) != int(event);
  if (firstEntry) {
    Prefs().Set(OpeningSeenKey, int(event));
    Prefs().Save();
  }
  const DB::StoryEvent* opening = firstEntry ? OpeningStory(event) : nullptr;
  if (!opening) {
    ShowEventTop(event);
    return false;
  }

  *ToEventID = event;
  auto& story = SceneInfoManager::GetSceneInfo<AdvInfo>();
  story.VoiceFlg = true;
  story.Type = AdvInfo::ScenarioType::Event;
  story.ScenariFileName = opening->scenario;
  story.StoryID = opening->id;
  story.BackScene = Scenes::Active();
  AppSceneManager::ChangeScene<AdvScene>();
  return true;
}

void PrepareBattleScene::ShowEventTop(std::int64_t event) {
  const DB::Event* row = TableManager<DB::Event>::Get(event);
  if (status == Status::BATTLE_TOP && row) {
    AudioManager::Play(row->bgm_sheet_id, row->bgm_id);
    AudioManager::SetCueSheetsList(row->bgm_sheet_id);
  }
  EventBattleUIPanel->Initialize(event);
  EventBattleUIPanel->Show();
  Log::Debug(std::to_string(event));
  SetHeader(EventTitle, EventHint, EventLayout);
  status = Status::EVENT_TOP;

  const bool helpWasSeen = Prefs().Integer(EventHelpSeenKey, -1) == 1;
  StartTask(StageDataManager::instance().GetEventUser(
      event, {this, [this, helpWasSeen] { OnEventUserReceived(helpWasSeen); }}));
}

// At the first visit the help pages come first; their end asks for the story's reward.
void PrepareBattleScene::OnEventUserReceived(bool helpWasSeen) {
  if (status != Status::EVENT_TOP) return;
  EventBattleUIPanel->ShowEventBattleTop();
  if (helpWasSeen) TaskManager::StartCoroutine(GetReadReword());
}

void PrepareBattleScene::onToBattleEventBtnClicked() {
  EventBattleUIPanel->Show();
  EventBattleUIPanel->ShowEventBattleTop();
  SetHeader(EventTitle, EventHint, EventLayout);
  status = Status::EVENT_TOP;
}

void PrepareBattleScene::OnToShowEventListPage(std::int64_t event, EventBattleFlow flow, int page) {
  EventBattleUIPanel->Initialize(event);
  EventBattleUIPanel->Show();
  EventBattleUIPanel->ShowEventListPageUI(flow, EventListPageUI::EventPage(page));
  SetHeader(EventTitle, "イベントptを集めると報酬をゲットできます", EventLayout);
  status = Status::EVENT_LIST_PAGE;
}

Task PrepareBattleScene::GetReadReword() {
  auto& story = SceneInfoManager::GetSceneInfo<AdvInfo>();
  if (story.Type == AdvInfo::ScenarioType::None || story.StoryID == 0) co_return;
  Answer<std::optional<API::ReadStory>> answer;
  co_await APIManager::Get<API::ReadStory>("story/read_story", answer, {},
                                           {{"type", story.Type}, {"story_id", std::int32_t(story.StoryID)}});
  if (!answer.Given()) co_return;
  const std::optional<API::ReadStory> reply = co_await answer;
  if (const auto top = Find<EventBattleTopPanel>()) top->initializeStoryEventUI();  // there is one less to read
  if (reply && reply->reward_state) StoryReceivePresent::Open(*reply);
  story.Init();
}

void PrepareBattleScene::OnReturnBtnClicked() {
  switch (status) {
    case Status::BATTLE_TOP: AppSceneManager::ChangeScene<MyRoomScene>(); break;
    case Status::STAGE_SELECT:
      if (IsOfEvent(stageType))
        OnToBattleEventBtnClicked(eventID);
      else
        OnToBattleTop();
      break;
    case Status::DECK_SELECT:
      if (const auto* quest = StageDataManager::instance().GetQuest(questID))
        OnToStageBtnClicked(StageType(quest->type), eventID, questID);
      else
        OnToBattleTop();
      break;
    case Status::EVENT_TOP: OnToBattleTop(); break;
    case Status::EVENT_LIST_PAGE: onToBattleEventBtnClicked(); break;
  }
  TakeBackButton();
}
