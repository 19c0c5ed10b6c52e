#pragma once
#include "story/old/story_tab_panel.h"

class StoryPartInst;

// The main story as a panel: a page of chapters, a page of storylines, a page of episodes.
class MainStoryPanel : public StoryTabPanel {
 public:
  MEMBER_ENUM(storySelectType, NONE, PART_MENU, TEAM_MENU, EPISODE_MENU)
  FIELDS(PartSelectGo, TeamSelectGo, PartText, ChapterTextGo, PartBtnTemplate, PartBtnRootGo, PartLeftArrow,
         PartRightArrow, PartScrollRect, TeamBtnRootGo, TeamLeftArrow, TeamRightArrow, TeamSelectScrollRect)
  storySelectType storyType = storySelectType::NONE;  // the page that is shown

  void onGetStoryMessage(StoryController::StoryOperation operation, StoryController::Payload o) override;

  // An open one leads on; a locked one tells what opens it.
  void onSelectChapter(StoryChapterInst* inst);
  void OnSelectTeam(StoryTeamChapterInst* inst);

  void OnPartSelectScrollBarValueChanged();
  void OnTeamSelectScrollBarValueChanged();

  // After the reward for that episode: announces the one that has opened by it.
  void onStoryFinBtnClicked(StorySectionInst* storySectionInst);

  void onReadOpenStoryBtnClicked(StorySectionInst*) {}

 private:
  Task initializeStoryPartUI(int part);
  Task initializeStoryTeamUI(StoryPartInst* inst, int chapter);
  Task initializeStoryEpisodeUI(StoryTeamChapterInst* inst);
  Task switchPanel(storySelectType type);
  Ref<Animator> getAnimator(storySelectType type);
  void AddTeamPage(StoryChapterInst& chapter);
  void ShowChapterLabel(int place);
  void ShowReward(StorySectionInst* section);

  Ref<Object> PartSelectGo, TeamSelectGo;
  Ref<Text> PartText;
  Ref<Object> ChapterTextGo;
  Ref<Object> PartBtnTemplate, PartBtnRootGo, PartLeftArrow, PartRightArrow;
  Ref<Object> TeamBtnRootGo, TeamLeftArrow, TeamRightArrow;
  Ref<ScrollView> PartScrollRect, TeamSelectScrollRect;
  StoryPartInst* currentPart = nullptr;
  std::vector<int> teamStatusList;  // of a chapter: how many storylines have one team, two teams …
};

// The button of a chapter.
class MainStoryChapterUI : public Component {
 public:
  FIELDS(ChapterImage, LockGo, NewGo)
  StoryChapterInst* storyChapterInst = nullptr;

  void Initialize(StoryChapterInst* inst);

  // The chapter's built-in picture, dimmed while it is locked.
  static void ShowPicture(Ref<Image> image, const StoryChapterInst& chapter);

 private:
  Ref<Image> ChapterImage;
  Ref<Object> LockGo, NewGo;
};
