#include "story/old/hero_story_inst.h"

#include <algorithm>

HeroStorySectionDataInst::SectionOpenResult HeroStorySectionDataInst::IsOpen() const {
  constexpr int kHighestOpenTrust = 160;
  return HeroStorySectionData.Trust <= kHighestOpenTrust ? SectionOpenResult::SUCCESS
                                                         : SectionOpenResult::TRUSTL_FAILURE;
}

bool HeroStorySectionDataInst::IsFinalSection() const { return Section == HeroStoryInst.GetSectionNum() - 1; }

HeroStorySectionDataInst* HeroStorySectionDataInst::GetNewOpenSection() const {
  HeroStorySectionDataInst* next = HeroStoryInst.GetHeroSectionInst(Section + 1);
  return next && !next->IsLocked() ? next : nullptr;
}

HeroStoryInst::HeroStoryInst(HeroStoriesInst& owner, const ::HeroStoryData& data)
    : StoriesInst(owner), HeroStoryData(data) {
  for (const auto& section : data.SectionList) SectionList.emplace_back(*this, section, GetSectionNum());
}

bool HeroStoryInst::IsOpen() const { return !std::ranges::all_of(SectionList, &HeroStorySectionDataInst::IsLocked); }

bool HeroStoryInst::IsAllReand(bool onlyCheckOpened) const {
  return std::ranges::all_of(SectionList,
                             [=](auto& section) { return section.isRead || (onlyCheckOpened && section.IsLocked()); });
}

HeroStoriesInst::HeroStoriesInst(const HeroStoryDatas* data) : HeroStoriesData(data) {
  if (!data) return;
  for (const auto& hero : data->HeroDataList) HeroList.emplace_back(*this, hero);
}

HeroStoryInst* HeroStoriesInst::GetHeroStoryInstByHeroID(std::int64_t id) {
  for (HeroStoryInst& hero : HeroList)
    if (hero.HeroStoryData.HeroID == id) return &hero;
  return nullptr;
}
