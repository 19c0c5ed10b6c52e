#pragma once
// The built-in main story as a tree that knows what has been read on this device, and what that opens. Every node keeps
// its owner and its place among its siblings, from 0. A look-up outside the range gives null.
#include <deque>

#include "story/data/story_data.h"

class StoryChapterInst;
class StoryInst;
class StoryPartInst;
class StoryTeamChapterInst;

// The node at that place; null outside the list.
template <class Node>
Node* NodeAt(std::deque<Node>& nodes, int place) {
  return place >= 0 && place < std::ssize(nodes) ? &nodes[place] : nullptr;
}

// A storyline that has to be read before another one opens.
struct TeamConditionInfo {
  TeamType StoryTeam = TeamType::NONE;
  int Chapter = 0;
  bool operator==(const TeamConditionInfo&) const = default;
};

// An episode.
class StorySectionInst {
 public:
  MEMBER_ENUM(SectionOpenResult, AREA_LEVEL_FAILURE, STORY_FAILURE, SUCCESS)

  StorySectionInst(::StoryTeamChapterInst& owner, const StoryData::Episode& data, int place)
      : StoryTeamChapterInst(owner), StorySectionData(data), Section(place) {}

  ::StoryTeamChapterInst& StoryTeamChapterInst;
  const StoryData::Episode& StorySectionData;
  const int Section;

  bool IsRead() const { return isRead; }

  // A first reading is announced through the StoryController before it counts.
  void SetIsRead(bool read);

  // The first one is open, any other when the one before it has been read.
  SectionOpenResult IsOpen() const;

  bool IsFirstSection() const { return Section == 0; }

  bool IsFinalSection() const;

  // The episode that follows, also in the next storyline, when it is open.
  StorySectionInst* GetNewOpenSection() const;

 private:
  bool isRead = false;
};

// A storyline.
class StoryTeamChapterInst {
 public:
  StoryTeamChapterInst(::StoryChapterInst& owner, const StoryData::Team& data);

  ::StoryChapterInst& StoryChapterInst;
  const StoryData::Team& ChapterData;
  std::deque<StorySectionInst> SectionList;

  // Each of its teams has read its last storyline before this one. The list gets those that are still to be read.
  bool IsOpen(std::vector<TeamConditionInfo>* infoList = nullptr) const;
  bool IsAllRead(bool onlyCheckOpened) const;

  bool IsContainTeam(TeamType storyTeam) const { return (ChapterData.TeamType & storyTeam) != TeamType::NONE; }

  StorySectionInst* GetSection(int section) { return NodeAt(SectionList, section); }

  int GetSectionNum() const { return int(SectionList.size()); }

  // The nearest storyline in a later or an earlier chapter of the part that shares a team with it.
  StoryTeamChapterInst* GetNextTeamChapter() const { return Neighbour(1); }

  StoryTeamChapterInst* GetPreviousTeamChapter() const { return Neighbour(-1); }

 private:
  StoryTeamChapterInst* Neighbour(int step) const;
};

// A chapter.
class StoryChapterInst {
 public:
  StoryChapterInst(::StoryPartInst& owner, const StoryData::Chapter& data, int place);

  ::StoryPartInst& StoryPartInst;
  const StoryData::Chapter& StoryChapterData;
  const int Chapter;
  std::deque<StoryTeamChapterInst> TeamChapterList;

  // The first one is open, any other when one of its storylines is.
  bool IsOpen() const;
  bool IsAllRead(bool onlyCheckOpened) const;
  bool IsAnyTeamAllRead(bool onlyCheckOpened) const;
  StoryChapterInst* GetPreviousChapter() const;
  StoryChapterInst* GetNextChapter() const;

  // The first storyline that shares a team with the set.
  StoryTeamChapterInst* GetTeamChapter(TeamType storyTeam);

  int GetTeamChapterNum() const { return int(TeamChapterList.size()); }
};

// A part.
class StoryPartInst {
 public:
  StoryPartInst(::StoryInst& owner, const StoryData::Part& data, int place);

  ::StoryInst& StoryInst;
  const StoryData::Part& StoryPartData;
  const int Part;
  std::deque<StoryChapterInst> ChapterList;

  // The first one is open, any other when the one before it has been read to its end.
  bool IsOpen() const;
  bool IsAllRead() const;

  StoryChapterInst* GetChapter(int chapter) { return NodeAt(ChapterList, chapter); }

  int GetChapterNum() const { return int(ChapterList.size()); }
};

// The root; without data it has no parts.
class StoryInst {
 public:
  explicit StoryInst(const ::StoryData::Story* data);
  StoryInst(const StoryInst&) = delete;

  const ::StoryData::Story* const StoryData;
  std::deque<StoryPartInst> PartInstList;

  StoryPartInst* GetStoryPartInst(int part) { return NodeAt(PartInstList, part); }

  int GetTotalPartNum() const { return int(PartInstList.size()); }
};
