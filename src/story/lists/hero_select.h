#pragma once
#include "story/data/story_data.h"
#include "story/lists/list_parts.h"

class EpisodeSelect;
class StoryScene;

// A hero on the page of a team; it leads to the hero's episodes.
class HeroNode : public Component {
 public:
  FIELDS(thumbnail, badge)
  Ref<EpisodeSelect> episodeSelect;
  int badgeCount = 0;  // episodes that are open and new

  void Show(std::uint32_t id, bool isNew, const HeroStoryData& data, int Nodenum);

  // The heroes have left: the episodes come.
  void OutAnimationEvent();

 private:
  void OnClick();

  Ref<Image> thumbnail;
  Ref<Object> badge;
  HeroStoryData story_;
  int place_ = 0;
};

// The tab of the heroes' stories: a page for each team.
class HeroSelect : public PagedList {
 public:
  FIELDS(heronodes, episodeSelect, storyScene, teamNameGroup)

  // The numbers of the teams that have a page.
  static constexpr int FirstTeam = 2, LastTeam = 7;

  // Kept while a scenario plays: the team in view, whether to return to it, and the chosen hero's place in `data`.
  static inline Lasting<int, FirstTeam> teamCount;
  static inline Lasting<bool> readFlg;
  static inline Lasting<int> beforeNum;

  HeroStoryDatas data;

  // The nodes show the heroes of `data`, in order.
  void Initialize();

  // Opens the episodes of the hero who was chosen last.
  void BeforeEpisodePage();

  // The back button leads home again.
  void SetStorySceneButton();

  void OnRightArrowBtn();
  void OnLeftArrowBtn();

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  float Limit(float x) const override;
  void OnRest() override;

 private:
  void PlaceContent();
  void ShowTeamName();

  std::vector<Ref<HeroNode>> heronodes;  // without any: all below the pages, in their order
  Ref<EpisodeSelect> episodeSelect;
  Ref<StoryScene> storyScene;
  Ref<Object> teamNameGroup;    // "Team2" to "Team7"
  bool initContentFlg = false;  // the pages are in place
};
