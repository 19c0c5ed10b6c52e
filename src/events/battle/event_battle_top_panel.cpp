#include "events/battle/event_battle_top_panel.h"
#include <fmt/format.h>
#include "app/scenes.h"
#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "events/battle/event_battle_scenery.h"
#include "events/battle/event_info.h"
#include "events/battle/event_reward_lists.h"
#include "events/event_utility.h"
#include "net/find_rows.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "rewards/missions/mission_panel.h"
#include "rewards/reward_view.h"
#include "scenario/adv_info.h"
#include "scenario/mini_tutorial.h"
#include "story/popups/condition_popup_ui.h"
#include "ui/pop_up_manager.h"
#include "ui/set_gray_out_materials.h"
#include "ui/ui_common_utility.h"

REGISTER(EventBattleTopPanel, AppFw::PanelBase, OnStoryBtnClicked, OnMissionBtnClicked, OnBonusListBtnClicked,
         OnRankingBtnClicked, OnEventBattleShowBtnClicked, OnEventBattleSortieBtnClicked, OnHowToPlayBtnClicked)

using Utility::Const::ItemType;

namespace {
constexpr const char* EpilogueSeenKey = "EventBattleEpisodeTransition";  // the last event whose epilogue was started
constexpr const char* Pictures = "Assets/AssetBundle/Images/Event/Battle/";
constexpr int EpilogueEpisode = 3;      // DB::StoryEvent::episode_type
constexpr int UnannouncedReward = 100;  // DB::EventBattlePointReward::reward_type
constexpr int MostOnBadge = 99;
constexpr Vec3 NextCardScale{.41f, .41f, 1};

StageDataManager& Stages() { return StageDataManager::instance(); }

// Names the first run of the event, which owns its stories and its ticket.
const DB::StoryEventTop* StoryTopOf(std::int64_t event) {
  return FindRow<DB::StoryEventTop>([&](auto& top) { return top.event_id == event; });
}

const DB::Item* TicketOf(std::int64_t event) {
  const DB::StoryEventTop* top = StoryTopOf(event);
  if (!top) return nullptr;
  const auto items = EventUtility::GetEventItems(top->origin_id);
  return items.empty() ? nullptr : items.front();
}

// Null while the player has not earned it.
const DB::StoryEvent* OpenEpilogueOf(std::int64_t event) {
  const DB::StoryEventTop* top = StoryTopOf(event);
  if (!top) return nullptr;
  const DB::StoryEvent* epilogue = nullptr;
  for (auto& story : TableManager<DB::StoryEvent>::GetData())
    if (story.event_id == top->origin_id && story.episode_type == EpilogueEpisode) epilogue = &story;
  if (!epilogue) return nullptr;
  auto opensIt = [epilogue](auto& own) {
    return own.event_id == epilogue->event_id && own.story_event_id == epilogue->id;
  };
  return OwnRow<DB::UserStoryEvent>(opensIt) ? epilogue : nullptr;
}

void ShowBadge(Ref<Object> badge, int count) {
  badge->SetActive(count > 0);
  badge->Child("ThreeDigitsText")->SetActive(count > MostOnBadge);
  badge->Child("TwoDigitsText")->SetActive(count <= MostOnBadge);
  if (count <= MostOnBadge) badge->Get<Text>("TwoDigitsText")->text = std::to_string(count);
}
}  // namespace

void EventBattleTopPanel::Initialize(std::int64_t event) {
  eventID = event;
  initializeCommonUI();
}

Task EventBattleTopPanel::DoAwake() { co_await NextFrame(); }

Task EventBattleTopPanel::OnBusiness() {
  isBtnClick = true;  // the page is not seen yet, but would take touches
  co_await TaskManager::StartCoroutine(Stages().GetEventBattleData(eventID));
  initializeMissionUI();
  initializeStoryEventUI();
  initializePhaseUI();  // here, so that its first frame shows the right phase
}

void EventBattleTopPanel::DoStart() {
  if (!GetObject().ActiveInTree()) return;  // the player has left while it was loading
  isBtnClick = flow != EventBattleFlow::OPENING && PlayEpilogue();
}

bool EventBattleTopPanel::PlayEpilogue() {
  if (Prefs().Integer(EpilogueSeenKey, -1) == int(eventID)) return false;
  const DB::StoryEvent* epilogue = OpenEpilogueOf(eventID);
  if (!epilogue) return false;

  Prefs().Set(EpilogueSeenKey, int(eventID));
  Prefs().Save();
  *PrepareBattleScene::ToEventID = eventID;
  auto& story = SceneInfoManager::GetSceneInfo<AdvInfo>();
  story.VoiceFlg = true;
  story.Type = AdvInfo::ScenarioType::Event;
  story.ScenariFileName = epilogue->scenario;
  story.StoryID = epilogue->id;
  story.BackScene = Scenes::Active();
  ChangeScene<AdvScene>();
  return true;
}

// ---- what it shows --------------------------------------------------------------------------------------------------
void EventBattleTopPanel::initializePhaseUI() {
  flow = Stages().GetEventBattleFlow();
  initializeCommonUI();
  switch (flow) {
    case EventBattleFlow::OPENING: return initializeOpeningUI();
    case EventBattleFlow::SUMMARY: return initializeSummaryUI();
    case EventBattleFlow::RESULT_DECLARE: return initializeResultDeclareUI();
    default: return initializeNotOpenUI();
  }
}

void EventBattleTopPanel::initializeCommonUI() {
  if (const DB::Event* event = TableManager<DB::Event>::Get(eventID)) {
    AssetBundleManager::GetTexture(fmt::format("{}EventBattleBg{}.png", Pictures, eventID), eventBattleBgImage);
    eventPeriodDayText->text = EventInfo::PeriodText(*event);
    scenery->Show(*event);
  }
  eventPointNumText->text = std::to_string(Stages().GetEventPoint(eventID));

  const DB::Item* ticket = TicketOf(eventID);
  eventTicketImage->GetObject().SetActive(ticket != nullptr);
  if (ticket)
    AssetBundleManager::GetTexture(fmt::format("{}EventTicketIcon{}.png", Pictures, ticket->image_id),
                                   eventTicketImage);
  eventTicketNumText->text = std::to_string(Stages().GetEventTicketNum(eventID));
}

void EventBattleTopPanel::initializeOpeningUI() {
  initializeRanking(true);
  eventBattleShowGo->SetActive(true);
  eventBattleSortieGo->SetActive(true);
  eventEndGo->SetActive(false);
  eventPointCompleteGo->SetActive(Stages().IsEventComplete(eventID, Stages().GetEventPoint(eventID)));
  initializeNextReward();

  const float bonus = Stages().GetEventSpecialEffect(eventID);
  bonusPointNumText->Child("../..")->SetActive(bonus > 0);
  bonusPointNumText->text = std::to_string(int(bonus));
}

void EventBattleTopPanel::initializeNotOpenUI() {
  initializeRanking(false);
  eventBattleShowGo->SetActive(false);
  eventBattleSortieGo->SetActive(false);
  eventEndGo->SetActive(true);
  eventPointCompleteGo->SetActive(Stages().IsEventComplete(eventID, Stages().GetEventPoint(eventID)));
  nextBonusNumText->Child("..")->SetActive(false);
  bonusPointNumText->Child("../..")->SetActive(false);
}

void EventBattleTopPanel::initializeSummaryUI() { initializeNotOpenUI(); }

void EventBattleTopPanel::initializeResultDeclareUI() {
  initializeNotOpenUI();
  initializeRanking(true);
}

void EventBattleTopPanel::initializeRanking(bool showHide) {
  UICommonUtility::ShowHideButton(rankingBtnGo, showHide);
  rankingNumText->GetObject().SetActive(showHide);
  rankingNumText->text = EventListPageUI::RankText(eventID);
  rankingUnitGo->SetActive(showHide);
  aggregatingTextGo->SetActive(!showHide);
}

void EventBattleTopPanel::initializeNextReward() {
  const int points = Stages().GetEventPoint(eventID);
  const DB::EventBattlePointReward* next = Stages().GetNextEventPointReward(eventID, points);
  const bool announced = next && next->reward_type != UnannouncedReward;
  nextBonusNumText->Child("..")->SetActive(announced);
  if (!announced) return;

  const auto reward = EventReward::Of(next->reward_type, next->reward_id, next->reward_amount);
  nextBonusNumText->text = std::to_string(next->total_point - points);
  nextBonusItemNameText->text = reward.Type == ItemType::STORY ? reward.Name : RewardView::NameAndNum(reward);
  EventReward::ShowIn(nextBonusPrizeImageList, reward);
  if (reward.Type != ItemType::CARD) return;
  for (Ref<Object> slot : nextBonusPrizeImageList)
    if (slot->Active()) slot->SetLocalScale(NextCardScale);
}

void EventBattleTopPanel::initializeMissionUI() {
  ShowBadge(MissionBadgeGo, CheckBeginnerMission() ? 0 : EventUtility::GetEventMissionCount(eventID));
}

bool EventBattleTopPanel::CheckBeginnerMission() {
  isBeginner = EventUtility::IsEndBeginnerMission();  // true while they are NOT finished
  const Ref<SetGrayOutMaterials> button = MissionBadgeGo->GetAbove<SetGrayOutMaterials>();
  if (isBeginner)
    button->SetGrayOut();
  else
    button->SetGrayIn();
  return isBeginner;
}

void EventBattleTopPanel::initializeStoryEventUI() {
  ShowBadge(StoryBadgeGo, EventUtility::GetUnReadEventStoryCount(eventID));
}

// ---- its buttons ----------------------------------------------------------------------------------------------------
bool EventBattleTopPanel::TakePress() { return !std::exchange(isBtnClick, true); }

void EventBattleTopPanel::AllowPress() { isBtnClick = false; }

void EventBattleTopPanel::OnStoryBtnClicked() {
  if (TakePress()) EventUtility::ChangeEventStoryScene(eventID);
}

void EventBattleTopPanel::OnMissionBtnClicked() {
  if (!TakePress()) return;
  if (isBeginner) {
    const Callback<void()> closed{this, &EventBattleTopPanel::AllowPress};
    PopUpManager::OpenPopUp<ConditionPopupUI>(PopUpManager::PopUpType::StoryConditions, closed)->MissionShow();
    return;
  }
  *MissionScene::ToEventID = eventID;
  *PrepareBattleScene::ToStageType = StageType::NONE;
  ChangeScene<MissionScene>();
}

void EventBattleTopPanel::OnBonusListBtnClicked() { OpenListPage(EventListPageUI::EventPage::EVENT_POINT_REWARD); }

void EventBattleTopPanel::OnRankingBtnClicked() {
  if (UICommonUtility::IsButtonOn(rankingBtnGo)) OpenListPage(EventListPageUI::EventPage::RANKING);
}

void EventBattleTopPanel::OnEventBattleShowBtnClicked() { OpenStages(StageType::EVENT_SHOW); }

void EventBattleTopPanel::OnEventBattleSortieBtnClicked() { OpenStages(StageType::EVENT_BOSS); }

void EventBattleTopPanel::OnHowToPlayBtnClicked() {
  if (!TakePress()) return;
  PopUpManager::OpenPopUp<MiniTutorial>(PopUpManager::PopUpType::MiniTutorial)
      ->Initialize(MiniTutorial::MiniTutorialType::BattleEvent, {this, &EventBattleTopPanel::AllowPress});
}

void EventBattleTopPanel::OpenListPage(EventListPageUI::EventPage page) {
  if (TakePress()) GetObject().GetAbove<PrepareBattleScene>()->OnToShowEventListPage(eventID, flow, int(page));
}

void EventBattleTopPanel::OpenStages(StageType type) {
  if (flow == EventBattleFlow::OPENING && TakePress())
    GetObject().GetAbove<PrepareBattleScene>()->OnToStageBtnClicked(type, eventID);
}
