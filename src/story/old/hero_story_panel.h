#pragma once
#include "app/team_info.h"
#include "story/old/story_tab_panel.h"

// The heroes' stories as a panel: the heroes team by team, and the episodes of one.
class HeroStoryPanel : public StoryTabPanel {
 public:
  MEMBER_ENUM(storySelectType, NONE, HERO_SELECT, EPISODE_SELECT)
  FIELDS(HeroSelectGo, TeamNameGo)
  storySelectType storyType = storySelectType::NONE;  // the page that is shown

  void onGetStoryMessage(StoryController::StoryOperation operation, StoryController::Payload o) override;

  // Of the hero's built-in picture; empty for none.
  static std::string GetHeroSpritePath(std::int64_t heroID);

  void SetTeamName(TeamType storyTeam);

 private:
  Task ShowHeroes(HeroStoryInst* inView);
  Task ShowEpisodes(HeroStoryInst* hero);
  Task switchPanel(storySelectType type);
  Ref<Animator> getAnimator(storySelectType type);

  Ref<Object> HeroSelectGo;
  Ref<Object> TeamNameGo;  // a child for each team, named after it; those with "Cmn" in their names belong to all
};
