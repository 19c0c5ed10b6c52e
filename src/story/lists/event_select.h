#pragma once
#include "story/data/story_data.h"

class EpisodeSelect;
class EventSelect;
class StoryScene;

// An event on the strip; it leads to its episodes.
class EventNode : public Component {
 public:
  FIELDS(eventSelect, thumbnail, title, sideAnim, episodeSelect, badge)
  int badgeCount = 0;  // episodes that are open and new

  void Show(const EventStory& data, int NodeNum);

  // The strip has left: the episodes come.
  void OutAnimationEvent();

 private:
  void OnClick();

  Ref<EventSelect> eventSelect;
  Ref<Image> thumbnail;
  Ref<Text> title;
  Ref<Animator> sideAnim;
  Ref<EpisodeSelect> episodeSelect;
  Ref<Object> badge;
  EventStory story_;
  int place_ = 0;
};

// The strip with the events that have begun, also those that are over.
class EventSelect : public Component {
 public:
  FIELDS(content, scrollRect, arrowBtnRight, arrowBtnLeft, storyScene, eventSelectGroup, eventNode, Header)

  // The place in EventData of the event that was chosen last; kept while a scenario plays.
  static inline Lasting<int> beforeNum;

  EventStoryData EventData;
  bool isUpdate = false;  // it is built anew when it is next switched on
  Ref<Object> Header;     // names the event while its episodes are shown

  // A node for each event.
  void Initialize();

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  Ref<Object> content;
  Ref<ScrollView> scrollRect;
  Ref<Object> arrowBtnRight, arrowBtnLeft;
  Ref<StoryScene> storyScene;
  Ref<Animator> eventSelectGroup;
  Ref<EventNode> eventNode;
};

// The tab of the events' stories, with the count of the player's memory passes.
class UIEventStory : public Component {
 public:
  FIELDS(eventSelect, episodeSelect, storyScene, memoryPassNum)
  Ref<EventSelect> eventSelect;
  Ref<EpisodeSelect> episodeSelect;
  EventStoryData data;

  // Shows the strip.
  void Initialize();

  // `data` anew from the data store; the strip follows when it is next shown.
  void GetEventStoryData();

  // Shows how many the player holds.
  void SetMemoryPass();

  // Opens the episodes of the event in AdvInfo, else those of the event that was chosen last.
  void BeforeEpisodePage();

  // The back button leads home again.
  void SetStorySceneButton();

 private:
  Ref<StoryScene> storyScene;
  Ref<Text> memoryPassNum;
};
