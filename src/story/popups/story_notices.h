#pragma once
#include "app/engine.h"

class CommonCardS;

namespace API {
struct ReadStory;
}

// Popup StoryReceivesResult: what reading a story gave.
class StoryReceivePresent : public Component {
 public:
  FIELDS(PresentText, Detail, ExplanationText, ItemImage, cardS, nickNameText, heroNameText, PresentBoxGo)

  // Opens the popup with the prize of an event's story; what came with a card follows it.
  static void Open(const API::ReadStory& reply);

  // So many diamonds.
  void SetData(int num);

  // The prize of an event's story: diamonds or a card.
  void SetData(const API::ReadStory& x);

  // The popup's level closes it.
  void OnCloseBtnClicked() {}

 private:
  void ShowEmpty();
  void ShowDiamonds(int num);
  void ShowCard(std::int64_t id);

  Ref<Text> PresentText;
  Ref<Object> Detail, ExplanationText;
  Ref<Image> ItemImage;
  Ref<CommonCardS> cardS;
  Ref<Text> nickNameText, heroNameText;
  Ref<Object> PresentBoxGo;  // says that there was no room for all that came
};

// Popup StoryOpen: episodes of the main story that have just opened, and the way to them.
class StoryOpen : public Component {
 public:
  FIELDS(storyTitleText, transitionBtn)

  // Names the one whose id comes first as a text, and counts the others.
  void Initialize(std::vector<std::string> storyIdList);

  // To the list in which that episode stands.
  static void ChangeStoryScene(std::int64_t storyId);

 private:
  Ref<Text> storyTitleText;
  Ref<Button> transitionBtn;
};
