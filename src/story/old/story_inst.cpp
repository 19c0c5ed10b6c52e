#include "story/old/story_inst.h"

#include <algorithm>

#include "story/old/story_controller.h"

namespace {
using OpenResult = StorySectionInst::SectionOpenResult;

// Whether the teams have read their storylines of that chapter. A team that has none there is asked for the one before.
bool HaveRead(const StoryChapterInst* chapter, TeamType teams, std::vector<TeamConditionInfo>* unread) {
  if (!chapter) return true;
  bool read = true;
  int remaining = int(teams);
  for (const StoryTeamChapterInst& storyline : chapter->TeamChapterList) {
    if (!storyline.IsContainTeam(teams)) continue;
    const TeamType its = storyline.ChapterData.TeamType;
    remaining &= ~int(its);
    if (storyline.IsAllRead(false)) continue;
    if (!unread) return false;
    unread->push_back({its, chapter->Chapter});
    HaveRead(chapter->GetPreviousChapter(), its, unread);  // for what that one waits for in turn
    read = false;
  }
  return (remaining == 0 || HaveRead(chapter->GetPreviousChapter(), TeamType(remaining), unread)) && read;
}
}  // namespace

void StorySectionInst::SetIsRead(bool read) {
  if (read && !isRead && StoryController::instance())
    StoryController::instance()->SendStoryCallback(StoryController::StoryOperation::MAIN_STORY_SECTION_READ, this);
  isRead = read;
}

OpenResult StorySectionInst::IsOpen() const {
  const bool open = IsFirstSection() || StoryTeamChapterInst.GetSection(Section - 1)->IsRead();
  return open ? OpenResult::SUCCESS : OpenResult::STORY_FAILURE;
}

bool StorySectionInst::IsFinalSection() const { return Section == StoryTeamChapterInst.GetSectionNum() - 1; }

StorySectionInst* StorySectionInst::GetNewOpenSection() const {
  StorySectionInst* next = StoryTeamChapterInst.GetSection(Section + 1);
  if (IsFinalSection())
    if (auto* storyline = StoryTeamChapterInst.GetNextTeamChapter(); storyline && storyline->IsOpen())
      next = storyline->GetSection(0);
  return next && next->IsOpen() == OpenResult::SUCCESS ? next : nullptr;
}

StoryTeamChapterInst::StoryTeamChapterInst(::StoryChapterInst& owner, const StoryData::Team& data)
    : StoryChapterInst(owner), ChapterData(data) {
  for (const auto& episode : data.episodeList) SectionList.emplace_back(*this, episode, GetSectionNum());
}

bool StoryTeamChapterInst::IsOpen(std::vector<TeamConditionInfo>* infoList) const {
  if (infoList) infoList->clear();
  return HaveRead(StoryChapterInst.GetPreviousChapter(), ChapterData.TeamType, infoList);
}

bool StoryTeamChapterInst::IsAllRead(bool onlyCheckOpened) const {
  return std::ranges::all_of(SectionList, [=](const StorySectionInst& section) {
    return section.IsRead() || (onlyCheckOpened && section.IsOpen() != OpenResult::SUCCESS);
  });
}

StoryTeamChapterInst* StoryTeamChapterInst::Neighbour(int step) const {
  StoryPartInst& part = StoryChapterInst.StoryPartInst;
  for (int place = StoryChapterInst.Chapter + step; part.GetChapter(place); place += step)
    if (auto* storyline = part.GetChapter(place)->GetTeamChapter(ChapterData.TeamType)) return storyline;
  return nullptr;
}

StoryChapterInst::StoryChapterInst(::StoryPartInst& owner, const StoryData::Chapter& data, int place)
    : StoryPartInst(owner), StoryChapterData(data), Chapter(place) {
  for (const auto& team : data.teamList) TeamChapterList.emplace_back(*this, team);
}

bool StoryChapterInst::IsOpen() const {
  return Chapter == 0 || std::ranges::any_of(TeamChapterList, [](auto& storyline) { return storyline.IsOpen(); });
}

bool StoryChapterInst::IsAllRead(bool onlyCheckOpened) const {
  return std::ranges::all_of(TeamChapterList, [=](auto& storyline) { return storyline.IsAllRead(onlyCheckOpened); });
}

bool StoryChapterInst::IsAnyTeamAllRead(bool onlyCheckOpened) const {
  return std::ranges::any_of(TeamChapterList, [=](auto& storyline) { return storyline.IsAllRead(onlyCheckOpened); });
}

StoryChapterInst* StoryChapterInst::GetPreviousChapter() const { return StoryPartInst.GetChapter(Chapter - 1); }

StoryChapterInst* StoryChapterInst::GetNextChapter() const { return StoryPartInst.GetChapter(Chapter + 1); }

StoryTeamChapterInst* StoryChapterInst::GetTeamChapter(TeamType storyTeam) {
  for (StoryTeamChapterInst& storyline : TeamChapterList)
    if (storyline.IsContainTeam(storyTeam)) return &storyline;
  return nullptr;
}

StoryPartInst::StoryPartInst(::StoryInst& owner, const StoryData::Part& data, int place)
    : StoryInst(owner), StoryPartData(data), Part(place) {
  for (const auto& chapter : data.chapterList) ChapterList.emplace_back(*this, chapter, GetChapterNum());
}

bool StoryPartInst::IsOpen() const { return Part == 0 || StoryInst.GetStoryPartInst(Part - 1)->IsAllRead(); }

bool StoryPartInst::IsAllRead() const {
  return std::ranges::all_of(ChapterList, [](auto& chapter) { return chapter.IsAllRead(false); });
}

StoryInst::StoryInst(const ::StoryData::Story* data) : StoryData(data) {
  if (!data) return;
  for (const auto& part : data->partList) PartInstList.emplace_back(*this, part, GetTotalPartNum());
}
