#pragma once
// What the MainStoryPanel puts on its pages of storylines and of episodes.
#include "story/old/story_inst.h"

class StoryPopupUI;

// The page of one chapter: its picture, its summary, and the layout that fits its storylines.
class TeamSelectUI : public Component {
 public:
  FIELDS()
  StoryChapterInst* chapterInst = nullptr;

  // Copies the children of `layout`. teamStatusList: how many storylines have one team, two teams …
  void Initialize(Ref<Object> layout, StoryChapterInst* inst, const std::vector<int>& teamStatusList);
};

// The places for storylines of one number of teams.
struct TeamPattern {
  FIELDS(Go)
  std::vector<Ref<Object>> Go;
};

// A layout of storylines.
class TeamPatternUI : public Component {
 public:
  FIELDS(TeamPatternList)

  // It has exactly so many places for storylines of one team, of two teams …
  bool IsEqualsTeamPattern(const std::vector<int>& list) const;

  void Initialize(StoryChapterInst* inst);

 private:
  void Fill(Ref<Object> slot, StoryTeamChapterInst* storyline);

  std::vector<TeamPattern> TeamPatternList;
};

// The episodes of a storyline.
class EpisodeSelectUI : public Component {
 public:
  FIELDS(MainStoryFont, SideStoryFont, TeamLogoImage, SectionTemplate, SectionRootGo)
  void Initialize(StoryTeamChapterInst* inst);

 private:
  Ref<Object> MainStoryFont, SideStoryFont;
  Ref<Image> TeamLogoImage;
  Ref<Object> SectionTemplate, SectionRootGo;
};

// The row of an episode.
class TeamEpisodeUI : public Component {
 public:
  FIELDS(TitleBaseImage, EpisodeNumText, TitleText, LockGo, NewGo, StoryPopupUI)
  StorySectionInst::SectionOpenResult result = StorySectionInst::SectionOpenResult::SUCCESS;

  void Initialize(StorySectionInst* inst);

  // Asks whether to play, or tells what opens it.
  void OnEpisodeBtnClicked();

 private:
  std::string Condition() const;

  Ref<Image> TitleBaseImage;
  Ref<Text> EpisodeNumText, TitleText;
  Ref<Object> LockGo, NewGo;
  Ref<::StoryPopupUI> StoryPopupUI;
  StorySectionInst* sectionInst = nullptr;
};
