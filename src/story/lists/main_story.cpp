#include "story/lists/main_story.h"

#include <algorithm>

#include "net/table_manager.h"
#include "scenario/adv_info.h"
#include "story/lists/episode_select.h"
#include "story/lists/part_select.h"
#include "story/lists/team_select.h"

REGISTER(MainStory, Component)

void MainStory::Initialize(const StoryData::Part& data) {
  part = data;
  teamSelect->GetObject().SetActive(false);
  episodeSelect->GetObject().SetActive(false);
  GetObject().SetActive(true);
  department->SetActive(true);
  teamSelect->sideMenu->SetActive(true);
  partSelect->storyChapterDataList = part.chapterList;
  partSelect->GetObject().SetActive(true);
  partSelect->Initialize();
}

bool MainStory::BeforeEpisodePage() {
  const StoryData::Chapter* chapter = ChosenChapter();
  const int chosen = *TeamSelect::beforenum;
  const StoryData::Team* team =
      chapter && chosen < std::ssize(chapter->teamList) ? &chapter->teamList[chosen] : nullptr;
  if (SceneInfoManager::GetSceneInfo<AdvInfo>().FromParkArea) team = SetEpisodePage(team);
  if (!team) return false;

  teamSelect->sideMenu->SetActive(false);
  partSelect->GetObject().SetActive(false);
  GetObject().SetActive(true);
  department->SetActive(true);
  teamSelect->SetTeamAnimation(false);
  teamSelect->teamNode->episodeSelect = episodeSelect;
  teamSelect->teamNode->teamSelect = teamSelect;
  teamSelect->teamNode->BeforeEpisode(*team);
  return true;
}

const StoryData::Team* MainStory::SetEpisodePage(const StoryData::Team* episodeData) {
  const auto* story = TableManager<DB::StoryMain>::Get(SceneInfoManager::GetSceneInfo<AdvInfo>().StoryID);
  if (!story) return episodeData;
  *TeamSelect::selectChapter = story->chapter;
  const StoryData::Chapter* chapter = ChosenChapter();
  if (!chapter) return episodeData;

  const auto team = std::ranges::find(chapter->teamList, story->team_id_csv, &StoryData::Team::teamID);
  if (team == chapter->teamList.end()) return episodeData;
  *TeamSelect::beforenum = int(team - chapter->teamList.begin());
  return &*team;
}

const StoryData::Chapter* MainStory::ChosenChapter() const {
  const auto found = std::ranges::find(part.chapterList, *TeamSelect::selectChapter, &StoryData::Chapter::chapterID);
  return found != part.chapterList.end() ? &*found : nullptr;
}
