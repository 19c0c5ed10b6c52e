#include "story/old/hero_story_panel.h"

#include "story/old/hero_story_pages.h"
#include "story/old/story_manager.h"
#include "ui/showing.h"

REGISTER(HeroStoryPanel, StoryTabPanel)

void HeroStoryPanel::onGetStoryMessage(StoryController::StoryOperation operation, StoryController::Payload o) {
  using enum StoryController::StoryOperation;
  if (operation == HERO_STORY_SELECT_HERO) StartTask(ShowHeroes(std::get<HeroStoryInst*>(o)));
  if (operation == HERO_STORY_SELECT_EPISODE) StartTask(ShowEpisodes(std::get<HeroStoryInst*>(o)));
}

Task HeroStoryPanel::ShowHeroes(HeroStoryInst* inView) {
  co_await switchPanel(storySelectType::HERO_SELECT);
  SideGo->SetActive(true);
  HeroSelectGo->Get<HeroSelectUI>()->Initialize(StoryManager::instance().HeroStoriesInst.get(), inView);
}

Task HeroStoryPanel::ShowEpisodes(HeroStoryInst* hero) {
  co_await switchPanel(storySelectType::EPISODE_SELECT);
  SideGo->SetActive(false);
  if (hero) EpisodeSelectGo->Get<HeroStoryEpisodeSelectUI>()->Initialize(hero);
}

Ref<Animator> HeroStoryPanel::getAnimator(storySelectType type) {
  if (type == storySelectType::NONE) return {};
  return (type == storySelectType::HERO_SELECT ? HeroSelectGo : EpisodeSelectGo)->GetBelow<Animator>(WithHidden);
}

Task HeroStoryPanel::switchPanel(storySelectType type) {
  if (storyType == type) co_return;
  co_await PlayOut(getAnimator(std::exchange(storyType, type)));

  // Another page may have been asked for meanwhile.
  HeroSelectGo->SetActive(storyType == storySelectType::HERO_SELECT);
  EpisodeSelectGo->SetActive(storyType == storySelectType::EPISODE_SELECT);
  SideGo->SetActive(storyType == storySelectType::HERO_SELECT);
  PlayIn(getAnimator(storyType));
}

std::string HeroStoryPanel::GetHeroSpritePath(std::int64_t heroID) {
  if (const auto* paths = Templates::Data<HeroSelectSpriteScripObject>("Story/HeroSelectSpritePath"))
    for (const HeroSpritePath& entry : paths->PathList)
      if (entry.HeroID == heroID) return entry.Path;
  return "";
}

void HeroStoryPanel::SetTeamName(TeamType storyTeam) {
  const std::string team = StoryManager::GetTeamName(storyTeam, false);
  for (Ref<Object> child : TeamNameGo->Children())
    if (!NameHas(child, "Cmn")) child->SetActive(NameHas(child, team));
}
