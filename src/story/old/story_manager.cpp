#include "story/old/story_manager.h"

REGISTER(TeamSpritePath, void)
REGISTER(TeamSelectSpriteScriptObject, void)
REGISTER(HeroSpritePath, void)
REGISTER(HeroSelectSpriteScripObject, void)

void StoryManager::init() {
  StoryData = Templates::Data<::StoryData::Story>("Story/StoryData");
  HeroStoryData = Templates::Data<HeroStoryDatas>("Story/HeroStoryData");
  StoryInst = std::make_unique<::StoryInst>(StoryData);
  HeroStoriesInst = std::make_unique<::HeroStoriesInst>(HeroStoryData);
}

StoryChapterInst* StoryManager::GetChapter(int part, int chapter) {
  StoryPartInst* found = GetStoryPart(part);
  return found ? found->GetChapter(chapter) : nullptr;
}

StoryTeamChapterInst* StoryManager::GetTeamChapter(int part, int chapter, TeamType team) {
  StoryChapterInst* found = GetChapter(part, chapter);
  return found ? found->GetTeamChapter(team) : nullptr;
}

TeamSpritePath TeamSelectSpriteScriptObject::Of(TeamType teams) {
  if (const auto* paths = Templates::Data<TeamSelectSpriteScriptObject>("Story/TeamSelectSpritePath"))
    for (const TeamSpritePath& entry : paths->PathList)
      if (entry.StoryTeam == teams) return entry;
  return {};
}
