#pragma once
#include "cards/hero_road_data.h"
#include "net/records/names.h"

// What it takes to unlock an entry of a hero's profile.
class UnlockConditionPopup : public Component {
 public:
  FIELDS(titleName, detailText, contentTextUp, contentTextDown)

 protected:
  void Show(const char* title, const std::string& condition);

 private:
  Ref<Text> titleName, detailText, contentTextUp;
  Ref<Text> contentTextDown;  // room for a second condition, which no entry has
};

// Popup EpisodeBloom: names the card whose road opens it.
class PopUpEpisodeBloom : public UnlockConditionPopup {
 public:
  FIELDS()
  void Initialize(const DB::StoryEpisode&);
};

// Popup StoryBloom: names the trust rank.
class PopUpStoryBloom : public UnlockConditionPopup {
 public:
  FIELDS()
  void Initialize(const DB::StoryHero&);
};

// Popup VoiceBloom: names the card or the trust rank.
class PopUpVoiceBloom : public UnlockConditionPopup {
 public:
  FIELDS()
  void Initialize(const DB::Voice&);
};
