#pragma once
// The two pages of the HeroStoryPanel, and what stands on them.
#include "story/old/hero_story_inst.h"

class HeroStoryPanel;

// A page for each team that has heroes. When the finger lets go, they glide to the nearest one.
class HeroSelectUI : public Component {
 public:
  FIELDS(HeroSelectPatternList, RightArrow, LeftArrow, HeroSelectRootGo, HeroScrollRect)

  // Begins with the team of that hero; without one, with the first.
  void Initialize(HeroStoriesInst* stories, HeroStoryInst* heroStoryInst);

  void OnHeroSelectScrollViewValueChanged();

 protected:
  void OnUpdate() override;

 private:
  Task ShowPage(int page);
  int PageInView() const;
  float PositionOf(int page) const;

  std::vector<Ref<Object>> HeroSelectPatternList;  // for a team of one hero, of two …
  Ref<Object> RightArrow, LeftArrow, HeroSelectRootGo;
  Ref<ScrollView> HeroScrollRect;
  HeroStoriesInst* inst = nullptr;
  Ref<HeroStoryPanel> heroStoryPanel;
  std::vector<TeamType> teams_;  // of the pages
  bool isScrolling = false;
};

// The page of a team: a child for each hero. One who has no story is left out.
class HeroSelectPatternUI : public Component {
 public:
  FIELDS()
  void Initialize(HeroStoriesInst* inst, const std::vector<std::int64_t>& heroIdList);
};

// The episodes of a hero.
class HeroStoryEpisodeSelectUI : public Component {
 public:
  FIELDS(HeroBtnGo, EpisodeRootGo, EpisodeTemplateGo)
  ::HeroStoryInst* HeroStoryInst = nullptr;

  void Initialize(::HeroStoryInst* inst);

 private:
  Ref<Object> HeroBtnGo, EpisodeRootGo, EpisodeTemplateGo;
};

// The row of an episode. A tap marks an open one as read, and plays nothing.
class HeroStoryEpisodeUI : public Component {
 public:
  FIELDS(TitleText, EpisodeNumText, NewImageGo, LockImageGo, BaseImage)
  void Initialize(HeroStorySectionDataInst* inst);

 private:
  void OnClick();

  Ref<Text> TitleText, EpisodeNumText;
  Ref<Object> NewImageGo, LockImageGo;
  Ref<Image> BaseImage;
  HeroStorySectionDataInst* heroStorySectionDataInst = nullptr;
};
