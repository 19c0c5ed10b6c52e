#pragma once
#include "story/data/story_data.h"

class PartSelect;
class StoryScene;
class TeamSelect;

// A chapter on the strip. An open one leads to its storylines, a locked one tells what opens it.
class PartNode : public Component {
 public:
  FIELDS(thumbnail, title, lockIcon, badge, sideAnim, departmentGroup)
  Ref<PartSelect> partSelect;
  Ref<TeamSelect> teamSelect;
  int ChapterNodeNum = 0;  // its place among the chapters

  void Show(const StoryData::Chapter& chapter, const std::vector<StoryData::Chapter>& allChapterDatas, int NodeNum);

  // The strip has left: the storylines come.
  void OutAnimationEvent();

 private:
  void Darken();
  void OnClick();

  Ref<Image> thumbnail;
  Ref<Text> title;
  Ref<Object> lockIcon, badge;
  Ref<Animator> sideAnim;
  Ref<Object> departmentGroup;  // holds the buttons to other parts
  StoryData::Chapter storyChapterData;
  bool partLock_ = false;  // all chapters of its part are locked
};

// The strip with the chapters of a part.
class PartSelect : public Component {
 public:
  FIELDS(content, partNode, teamScrollRect, arrowBtnRight, arrowBtnLeft, teamSelect, storyScene, partSelectGroup)
  std::vector<StoryData::Chapter> storyChapterDataList;  // empty: those of the part that the scene shows
  Ref<Animator> partSelectGroup;

  // A node for each chapter whose time it is.
  void Initialize();

  // True: the strip leaves.
  void SetPartAnimation(bool flg);

  // The back button leads home again.
  void backBtnClick();

 protected:
  void OnUpdate() override;

 private:
  Ref<Object> content;
  Ref<PartNode> partNode;
  Ref<ScrollView> teamScrollRect;
  Ref<Object> arrowBtnRight, arrowBtnLeft;
  Ref<TeamSelect> teamSelect;
  Ref<StoryScene> storyScene;
};
