#pragma once
#include "story/data/story_data.h"
#include "story/lists/list_parts.h"

class EpisodeSelect;
class PartSelect;
class StoryScene;
class TeamSelect;

// A storyline on the page of its chapter; it leads to its episodes.
class TeamNode : public Component {
 public:
  FIELDS(thumbnail, pickupIcon, badge)
  Ref<EpisodeSelect> episodeSelect;
  Ref<TeamSelect> teamSelect;
  int teamNodeNum = 0;  // its place among the storylines of the chapter

  void Show(const StoryData::Team& data, int NodeNum, int chapterId);

  // The pages have left: the episodes come.
  void OutAnimationEvent();

  // The episodes of that storyline at once.
  void BeforeEpisode(const StoryData::Team& team);

 private:
  void OnClick();

  Ref<Image> thumbnail;
  Ref<Object> pickupIcon, badge;
  StoryData::Team team_;
  int chapter_ = 0;
};

// A page for each open chapter, with its picture, its summary and its storylines. The pages go round without an end.
// They are built whenever its object is switched on.
class TeamSelect : public PagedList {
 public:
  FIELDS(partSelect, episodeSelect, storyScene, sideMenu, teamNode, chapterobj, teamSelectGroup)

  // The last choice, kept while a scenario plays: the chapter's number, and the storyline's place in it.
  static inline Lasting<int> selectChapter, beforenum;

  static constexpr float move = 1300;  // from one page to the next

  StoryData::Chapter chapter;  // the one that was tapped on the strip
  Ref<Object> sideMenu;
  Ref<TeamNode> teamNode;  // the pattern that was copied last
  Ref<Animator> teamSelectGroup;

  // Before it is shown: the chapters of the part, and the number of the one to begin with.
  void Initialize(const std::vector<StoryData::Team>& datas, const std::vector<StoryData::Chapter>& allChapterDatas,
                  int chapterId);

  // True: the pages leave.
  void SetTeamAnimation(bool flg);

  void OnRightArrow();
  void OnLefttArrow();

  // The pages have left backwards: the strip of chapters comes.
  void OutAnimationEvent();

  // Takes all pages away.
  void InitScroll();

 protected:
  void OnEnable() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnMove(float by) override;
  void OnRest() override;

 private:
  void AddPage(const StoryData::Chapter& shown);
  Ref<Object> CopyInto(Ref<Object> page, const std::string& pattern);
  void AddTeams(const StoryData::Chapter& shown);
  int FirstPage() const;
  void LetPagesWrap(bool wrap);
  void OnBack();

  Ref<PartSelect> partSelect;
  Ref<EpisodeSelect> episodeSelect;
  Ref<StoryScene> storyScene;
  Ref<Object> chapterobj;  // an empty page

  // Of the page that is being built.
  Ref<Image> thumbnail;
  Ref<Text> summary;
  Ref<Object> TeamPattern;

  std::vector<StoryData::Chapter> storyChapterDataList;
  Ref<Object> viewObj;      // the page to begin with
  int scrollCount = 0;      // pages
  bool isZero = false;      // there is one for chapter 0
  bool setViewFlg = false;  // the first page is in view
};
