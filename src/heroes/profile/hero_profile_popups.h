#pragma once
#include "heroes/profile/costume_change.h"
#include "ui/popup_ui_base.h"

// Popup EpisodePlayConfirmation: plays the story or the episode that it was last given, and comes back to the profile.
class HeroProfilePlaybackConfirmPopupUI : public Component {
 public:
  FIELDS(titleText, detailText)
  void SetStoryHeroDataInfo(const DB::StoryHero&);
  void SetStoryEpisodeDataInfo(const DB::StoryEpisode&);
  void OnPlayBtnClicked();
  void OnCancelBtnClicked();

 private:
  Ref<Text> titleText, detailText;
  const DB::StoryEpisode* mstStoryEpisode = nullptr;  // one of the two
  const DB::StoryHero* mstStoryHero = nullptr;
};

// The profile scene's own popups, for buttons that the scene binds to them. It shows one at a time.
class HeroProfilePopupPanel : public PopupUIBase {
 public:
  FIELDS(CardDetailGo, CostumeChangeGo, PlaybackConfirmationGo, PlaybackEpisodeGo, ConditionEpisodeGo, ConditionVoiceGo)

  // A copy beside the panel, which ends when it is closed.
  void OpenCardDetailGo(std::int64_t cardID);

  void OpenCostumeChangeGo(HeroProfileCostumeChangePopupUI::CostumeType, DB::Dress*, Ref<HeroProfileCostumeUI> owner);
  void OpenPlaybackEpisodeGo(std::int64_t episodeID);
  void OpenConditionEpisodeGo(std::int64_t episodeID);
  void OpenConditionVocieGo(std::string cardName);

  Ref<Object> CostumeChangeGo;

 private:
  Ref<Object> ShowOnly(Ref<Object> popup);

  Ref<Object> CardDetailGo, PlaybackConfirmationGo, PlaybackEpisodeGo, ConditionEpisodeGo, ConditionVoiceGo;
};

// Names the card whose road opens a voice.
class HeroProfileVoicePopupUI : public Component {
 public:
  FIELDS(ConditionText)
  void Initialize(const std::string& cardName);
  void OnCloseBtnClicked();

 private:
  Ref<Text> ConditionText;
};

// The same for an episode.
class HeroProfileEpisodeConditionPopupUI : public Component {
 public:
  FIELDS(ConditionText)
  void Initialize(std::int64_t episodeID);
  void OnCloseBtnClicked();

 private:
  Ref<Text> ConditionText;
};

// Asks whether to play an episode.
class HeroProfilePlaybackEpisodeUI : public Component {
 public:
  FIELDS(TitleText)
  void Initialize(std::int64_t episodeID);
  void OnPlayBtnClicked();
  void OnCancelBtnClicked();

 private:
  Ref<Text> TitleText;
  std::int64_t episodeID = 0;
};
