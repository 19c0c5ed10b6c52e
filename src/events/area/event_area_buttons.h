#pragma once
#include "app/engine.h"
class SetGrayOutMaterials;

namespace EventArea {
// The ways to an event's missions and stories, with their badges. The event's top and its area both have them.
class EventAreaButtons : public Component {
 public:
  FIELDS(missionButton, storyButton, missionBadgeNumText, storyBadgeNumText, missionSetGrayOut)

  // Shows how many stories are unread, if any is.
  void SetStoryIcon(std::int64_t eventId);

  // Shows how many rewards wait, if any does and the missions can be reached.
  void SetMissionIcon(std::int64_t eventId);

  // True while the beginner's missions run: the button turns grey, and only says why.
  bool CheckBeginnerMission();

  void ChangeSceneMission(std::int64_t eventId);
  void ChangeSceneStory(std::int64_t eventId);

 protected:
  // Lets both buttons lead to that event.
  void BindButtons(std::int64_t eventId);

 private:
  Ref<Button> missionButton, storyButton;
  Ref<Text> missionBadgeNumText, storyBadgeNumText;  // their parents are the badges
  Ref<SetGrayOutMaterials> missionSetGrayOut;
  bool isBeginner = false;
};
}  // namespace EventArea
