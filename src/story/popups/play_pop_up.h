#pragma once
#include "story/data/story_data.h"

// Popup StoryPlay: plays an episode, with or without voices.
class PlayPopUp : public Component {
 public:
  MEMBER_ENUM(StoryType, MAIN, HERO, EVENT)
  FIELDS(titleText)

  void Show(const StoryData::Episode& episode);
  void Show(const HeroStorySectionData& section);
  void Show(const EventStorySectionData& section);

  void OnClickOnVoicePlay();
  void OnClickOffVoicePlay();

  // The popup's level closes it.
  void OnClickClose() {}

  // Writes into AdvInfo what plays that episode of the main story and leads back to the story scene.
  static void HandOver(const StoryData::Episode& episode);

 private:
  void Ask(StoryType kind, const std::string& title);
  void Play(bool voices);

  Ref<Text> titleText;
  StoryType type = StoryType::MAIN;  // which of the next three
  StoryData::Episode mainStorySectionData;
  HeroStorySectionData heroStorySectionData;
  EventStorySectionData eventStorySectionData;
};
