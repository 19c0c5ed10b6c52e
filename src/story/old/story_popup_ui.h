#pragma once
#include "story/data/story_data.h"

// The window inside a story panel. Its sections: whether to play, what opens something, the reward for an episode, and
// the episode that has opened by it.
class StoryPopupUI : public Component {
 public:
  FIELDS(BlurAnimatorList, PlayGo, ConditionGo, ConditionText, StoryFinGo, StoryFinItemInfoText, StoryFinItemImage,
         StoryOpenGo, StoryTitleText)
  const StoryData::Episode* episode = nullptr;  // what its buttons play; set by whoever opens it

  // Each opens a section, also while the window is closing. A callback runs when its section is answered.
  void OpenPlayGo();
  void SetConditionText(const std::string& text);
  void SetStoryFin(const std::string& text, Shared<Picture> sprite, Callback<void()> answered);
  void SetStoryOpenText(const std::string& text, Callback<void()> answered);

  void OnPlayBtnClicked();
  void OnCancelPlayBtnClicked();
  void OnPlayCloseBtnClicked();
  void OnConditionCloseBtnClicked();
  void OnStoryFinCloseBtnClicked();
  void OnReadOpenStoryBtnClicked();

  // Hides that section, and the window when the blur has cleared.
  void OnCloseBtnClicked(Ref<Object> go);

 private:
  void Open(Ref<Object> section);
  std::vector<Ref<Animator>> ShownBlurs() const;
  Task BlurOut();

  std::vector<Ref<Animator>> BlurAnimatorList;
  Ref<Object> PlayGo, ConditionGo, StoryFinGo, StoryOpenGo;
  Ref<Text> ConditionText, StoryFinItemInfoText, StoryTitleText;
  Ref<Image> StoryFinItemImage;
  Callback<void()> callback;
};
