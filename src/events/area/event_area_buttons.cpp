#include "events/area/event_area_buttons.h"

#include "app/app_scene_manager.h"
#include "events/event_utility.h"
#include "rewards/missions/mission_panel.h"
#include "story/story_popups.h"
#include "ui/set_gray_out_materials.h"

REGISTER(EventArea::EventAreaButtons, Component)

namespace EventArea {
static void ShowBadge(Ref<Text> number, int count) {
  if (count < 1) return;
  number->text = std::to_string(count);
  number->GetObject().Parent()->SetActive(true);
}

void EventAreaButtons::BindButtons(std::int64_t eventId) {
  missionButton->clicked.Set({this, [this, eventId] { ChangeSceneMission(eventId); }});
  storyButton->clicked.Set({this, [this, eventId] { ChangeSceneStory(eventId); }});
}

void EventAreaButtons::SetStoryIcon(std::int64_t eventId) {
  ShowBadge(storyBadgeNumText, EventUtility::GetUnReadEventStoryCount(eventId));
}

void EventAreaButtons::SetMissionIcon(std::int64_t eventId) {
  if (!CheckBeginnerMission()) ShowBadge(missionBadgeNumText, EventUtility::GetEventMissionCount(eventId));
}

bool EventAreaButtons::CheckBeginnerMission() {
  isBeginner = EventUtility::IsEndBeginnerMission();
  if (isBeginner)
    missionSetGrayOut->SetGrayOut();
  else
    missionSetGrayOut->SetGrayIn();
  return isBeginner;
}

void EventAreaButtons::ChangeSceneMission(std::int64_t eventId) {
  if (isBeginner) return ConditionPopupUI::OpenForStory()->MissionShow();
  *MissionScene::ToEventID = eventId;
  AppSceneManager::ChangeScene<MissionScene>();
}

void EventAreaButtons::ChangeSceneStory(std::int64_t eventId) { EventUtility::ChangeEventStoryScene(eventId); }
}  // namespace EventArea
