#pragma once
// The heroes' built-in stories as a tree that knows what has been read on this device.
#include "story/old/story_inst.h"

class HeroStoriesInst;
class HeroStoryInst;

// An episode of a hero.
class HeroStorySectionDataInst {
 public:
  MEMBER_ENUM(SectionOpenResult, TRUSTL_FAILURE, SUCCESS)

  HeroStorySectionDataInst(::HeroStoryInst& owner, const ::HeroStorySectionData& data, int place)
      : HeroStoryInst(owner), HeroStorySectionData(data), Section(place) {}

  ::HeroStoryInst& HeroStoryInst;
  const ::HeroStorySectionData& HeroStorySectionData;
  const int Section;
  bool isRead = false;

  // By the trust that it asks for alone; the player's is not looked at.
  SectionOpenResult IsOpen() const;

  bool IsLocked() const { return IsOpen() != SectionOpenResult::SUCCESS; }

  bool IsFirstSection() const { return Section == 0; }

  bool IsFinalSection() const;

  // The next episode, when it is open.
  HeroStorySectionDataInst* GetNewOpenSection() const;
};

// The episodes of one hero.
class HeroStoryInst {
 public:
  HeroStoryInst(HeroStoriesInst& owner, const ::HeroStoryData& data);

  HeroStoriesInst& StoriesInst;
  const ::HeroStoryData& HeroStoryData;
  std::deque<HeroStorySectionDataInst> SectionList;

  int GetSectionNum() const { return int(SectionList.size()); }

  HeroStorySectionDataInst* GetHeroSectionInst(int i) { return NodeAt(SectionList, i); }

  // Some episode is.
  bool IsOpen() const;
  bool IsAllReand(bool onlyCheckOpened) const;
};

// The root; without data it has no heroes.
class HeroStoriesInst {
 public:
  explicit HeroStoriesInst(const HeroStoryDatas* data);
  HeroStoriesInst(const HeroStoriesInst&) = delete;

  const HeroStoryDatas* const HeroStoriesData;
  std::deque<HeroStoryInst> HeroList;

  int GetHeroNum() const { return int(HeroList.size()); }

  HeroStoryInst* GetHeroStoryInstByIndex(int i) { return NodeAt(HeroList, i); }

  HeroStoryInst* GetHeroStoryInstByHeroID(std::int64_t id);
};
