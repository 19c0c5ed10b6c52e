#pragma once
#include "app/engine.h"

struct EventStory;
struct EventStorySectionData;
struct HeroStorySectionData;

namespace StoryData {
struct Chapter;
struct Episode;
}  // namespace StoryData

// Popups Conditions and StoryConditions: what opens something that is still locked.
class ConditionPopupUI : public Component {
 public:
  MEMBER_ENUM(TitleType, STORY, FERRIS_WHILE, BATTLE_SKIP, EPISODE, VOICE)
  FIELDS(ConditionListGo, TitleGo, titleText, Condition01)

  // For the popup Conditions: a line for each condition, under the title of that type.
  void Initialize(std::vector<std::string> condition, TitleType titleType);

  // Opens the popup StoryConditions, to be filled by one of the next five.
  static Ref<ConditionPopupUI> OpenForStory();

  void StoryShow(const HeroStorySectionData& heroSection);
  void StoryShow(const StoryData::Episode& mainEpisode);

  // partLock: all chapters of its part are locked.
  void StoryShow(const StoryData::Chapter& chapter, bool partLock);
  void StoryShow(const EventStorySectionData& eventSection, const EventStory& eventStory, bool eventEnd);

  // The beginner's missions come first.
  void MissionShow();

  void OnCloseBtnClicked();

  void StoryShowOnClickClose() {}

 protected:
  // Outside the levels of popups it looks after the back key itself.
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowTitle(TitleType titleType);
  void StoryInitialize();
  void ShowConditionText();
  void FitToList();

  Ref<Object> ConditionListGo;  // its first row always stays
  Ref<Object> TitleGo;          // a text for each TitleType, named after it
  Ref<Text> titleText;
  Ref<Object> Condition01;  // a row for stories, to be copied
  std::string conditionText;
  bool isEscapeKey = false;
};
