#pragma once
#include "heroes/profile/row_stock.h"

// The episode tab: the stories that lie on the roads of the hero's cards, all of them or only the player's.
class HeroProfileEpisodeUI : public Component {
 public:
  MEMBER_ENUM(episodeType, ALL, GET_ONLY)
  FIELDS(EpisodeTemplate, EpisodeScrollRect, PossessionOnlyBtnGo, empty, none)
  void Initialize(std::uint32_t heroID);

  // Between all and only the player's.
  void OnPossessionBtnClicked();

 private:
  void initializeEpisodeGo();

  Ref<Object> EpisodeTemplate, PossessionOnlyBtnGo;
  Ref<Object> empty, none;  // in place of rows: the player has none yet; this hero has none at all
  Ref<ScrollView> EpisodeScrollRect;
  RowStock episodeQueue;
  episodeType type = episodeType::ALL;
  std::uint32_t heroID = 0;
};

// The row of an episode.
class HeroProfileEpisodeInfoUI : public Component {
 public:
  FIELDS(TitleText, NewIconGo, LockGo)

  // With the player's row of it, if any.
  void Initialize(const DB::StoryEpisode&, const DB::UserStoryEpisode*);

  // Asks whether to play it, or tells what opens it.
  void OnEpsidoeBtnClicked();

 private:
  Ref<Text> TitleText;
  Ref<Object> NewIconGo, LockGo;
  const DB::StoryEpisode* storyEpisode = nullptr;
  bool unlocked_ = false;
};
