#include "events/event_utility.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "assets/audio_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "events/area/event_bonus_chara_controller.h"
#include "net/error_pop_up_manager.h"
#include "net/find_rows.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "rewards/mission_info.h"
#include "scenario/adv_info.h"
#include "tools/debug_park_event_data.h"
#include "ui/until_text.h"

namespace EventUtility {
namespace {
constexpr std::int64_t kNoEvent = -1;
constexpr int kStoryUnread = 1;  // DB::UserStoryEvent::status

Lasting<std::int64_t, kNoEvent> current;

bool IsNowBetween(DateTime start, DateTime end) {
  const DateTime now = TimeInfo::NowData();
  return start < now && now < end;
}

// The master rows of the player's missions that are in that state.
std::vector<DB::Mission*> MissionsThatAre(MissionInfo::Status status) {
  std::vector<DB::Mission*> missions;
  for (auto* own : OwnRows<DB::UserMission>([status](auto& row) { return MissionInfo::Status(row.status) == status; }))
    if (auto* mission = TableManager<DB::Mission>::Get(own->mission_id)) missions.push_back(mission);
  return missions;
}
}  // namespace

void EntryEventId(std::int64_t event) { *current = event; }

std::int64_t GetEventId() {
  if (*current == kNoEvent && DebugParkEventData::IsOpenParkEvent()) *current = DebugParkEventData::GetEventId();
  return *current;
}

std::vector<DB::Event*> GetEventList(EventKind kind) {
  return FindRows<DB::Event>([&](auto& event) { return EventKind(event.kind) == kind; });
}

std::vector<DB::Event*> GetOpenEventList(EventKind kind) {
  auto events = GetEventList(kind);
  std::erase_if(events, [](auto* event) { return !IsNowBetween(event->open_start_date, event->open_end_date); });
  return events;
}

std::vector<DB::Event*> GetHeldEventList(EventKind kind) {
  auto events = GetEventList(kind);
  std::erase_if(events, [kind](auto* event) {
    return !IsNowBetween(event->open_start_date, GetEventRewardDate(event->open_end_date, kind));
  });
  return events;
}

DateTime GetEventRewardDate(DateTime endDate, EventKind kind) {
  return endDate.AddDays(kind == EventKind::Area ? 2 : 3);
}

bool IsOpenEvent(std::int64_t id) {
  const auto* event = TableManager<DB::Event>::Get(id);
  return event && IsNowBetween(event->open_start_date, event->open_end_date);
}

bool IsRewardEvent(std::int64_t id, EventKind kind) {
  const auto* event = TableManager<DB::Event>::Get(id);
  return event && IsNowBetween(event->open_end_date, GetEventRewardDate(event->open_end_date, kind));
}

bool IsCloseEvent(std::int64_t id, EventKind kind) {
  const auto* event = TableManager<DB::Event>::Get(id);
  return !event || GetEventRewardDate(event->open_end_date, kind) < TimeInfo::NowData();
}

EventOpenState GetEventOpenState(std::int64_t id, EventKind kind) {
  if (!TableManager<DB::Event>::Get(id)) return EventOpenState::None;
  if (IsOpenEvent(id)) return EventOpenState::Open;
  if (IsRewardEvent(id, kind)) return EventOpenState::Reward;
  return IsCloseEvent(id, kind) ? EventOpenState::Close : EventOpenState::None;
}

std::string GetEndDateString(std::int64_t id, EventKind kind) {
  const EventOpenState state = GetEventOpenState(id, kind);
  if (state != EventOpenState::Open && state != EventOpenState::Reward) return "";
  DateTime end = TableManager<DB::Event>::Get(id)->open_end_date;
  if (state == EventOpenState::Reward) end = GetEventRewardDate(end, kind);
  return UntilText(end);
}

std::vector<DB::Item*> GetEventItems(std::int64_t event) {
  return FindRows<DB::Item>([&](auto& item) { return item.event_id == event; });
}

int GetUnReadEventStoryCount(std::int64_t event) {
  auto isUnread = [event](auto& story) { return story.event_id == event && story.status == kStoryUnread; };
  return int(OwnRows<DB::UserStoryEvent>(isUnread).size());
}

int GetEventMissionCount(std::int64_t event) {
  int count = 0;
  for (auto* mission : MissionsThatAre(MissionInfo::Status::COMPLETED)) {
    const bool ofEvent = mission->event_id == event || mission->event_id == 0;
    if (ofEvent && MissionInfo::Tab(mission->display_tab) == MissionInfo::Tab::EVENT) ++count;
  }
  return count;
}

bool IsEndBeginnerMission() {
  for (auto* mission : MissionsThatAre(MissionInfo::Status::PROCESSING))
    if (MissionInfo::Type(mission->mission_type) == MissionInfo::Type::BEGINNER) return true;
  return false;
}

bool IsReceivedBonus(std::int64_t event, const EventBonusCharaController* controller) {
  const auto* area = OwnRow<DB::UserEventArea>([event](auto& row) { return row.event_id == event; });
  return controller && area && controller->IsGetedBonus(area->bonus_receipt_id_csv);
}

void ChangeEventStoryScene(std::int64_t event) {
  *PrepareBattleScene::ToEventID = event;
  *PrepareBattleScene::ToStageType = StageType::NONE;
  auto& story = SceneInfoManager::GetSceneInfo<AdvInfo>();
  story.Type = AdvInfo::ScenarioType::Event;
  story.EventID = event;
  AppSceneManager::ChangeScene<StoryScene>();
}

void PlayEventBgm(std::int64_t id) {
  if (const auto* event = TableManager<DB::Event>::Get(id))
    AudioManager::Play(event->bgm_sheet_id, event->bgm_id, true);
}

void OpenErrorPopup(std::string message, Callback<void()> ok) {
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Error, "エラー", std::move(message),
                               ErrorPopUpManager::Button{"閉じる", ok});
}

void OpenEventCloseErrorPopup(Callback<void()> ok) {
  OpenErrorPopup("交換期間が終了しました\nマイルーム画面に戻ります。", ok);
}

void OpenEventEndErrorPopup(Callback<void()> ok) {
  OpenErrorPopup("イベントの開催期間が終了しました\nイベントTOP画面に戻ります。", ok);
}

void OpenStayingTimeOverErrorPopup(const std::string& character, Callback<void()> ok) {
  OpenErrorPopup(character + "の\n滞在期間が切れました", ok);
}
}  // namespace EventUtility
