#pragma once
#include <memory>

#include "app/singleton.h"
#include "story/old/hero_story_inst.h"

// The stories that are built into the program, for the panels of the StoryController. What has been read is never
// saved.
class StoryManager : public Singleton<StoryManager> {
 public:
  static constexpr const char* STORY_PART_IMAGE_PATH = "Images/Story/Parts/";

  const ::StoryData::Story* StoryData = nullptr;  // null when its file is missing, like the next
  const HeroStoryDatas* HeroStoryData = nullptr;
  std::unique_ptr<::StoryInst> StoryInst;
  std::unique_ptr<::HeroStoriesInst> HeroStoriesInst;

  // By places from 0; null when there is none.
  StoryPartInst* GetStoryPart(int part) { return StoryInst->GetStoryPartInst(part); }

  StoryChapterInst* GetChapter(int part, int chapter);
  StoryTeamChapterInst* GetTeamChapter(int part, int chapter, TeamType team);

  HeroStoryInst* GetHeroStoryInst(std::int64_t heroID) { return HeroStoriesInst->GetHeroStoryInstByHeroID(heroID); }

  // NONE counts too.
  static int GetTotalTeamNum() { return TeamInfo::GetTotalTeamNum() + 1; }

  static int GetTeamNum(TeamType team) { return TeamInfo::GetTeamNum(team); }

  // True: in Japanese.
  static std::string GetTeamName(TeamType team, bool JpOrEn) { return TeamInfo::GetTeamName(team, JpOrEn); }

  static std::vector<std::int64_t> GetTeamHerosID(TeamType teamType) { return TeamInfo::GetTeamHerosID(teamType); }

  static TeamType GetTeamType(std::int64_t heroID) { return TeamInfo::GetTeamTypeOfHero(heroID); }

  static std::string GetHeroName(std::int64_t heroID) { return TeamInfo::GetHeroName(heroID); }

 protected:
  void init() override;
};

// The built-in pictures of a set of teams.
struct TeamSpritePath {
  FIELDS(StoryTeam, Path, LogoPath)
  TeamType StoryTeam = TeamType::NONE;
  std::string Path, LogoPath;
};

// "Story/TeamSelectSpritePath".
struct TeamSelectSpriteScriptObject {
  FIELDS(PathList)
  std::vector<TeamSpritePath> PathList;

  // Empty paths for a set that it does not know.
  static TeamSpritePath Of(TeamType teams);
};

// The built-in picture of a hero.
struct HeroSpritePath {
  FIELDS(HeroID, Path)
  std::uint32_t HeroID = 0;
  std::string Path;
};

// "Story/HeroSelectSpritePath".
struct HeroSelectSpriteScripObject {
  FIELDS(PathList)
  std::vector<HeroSpritePath> PathList;
};
