#pragma once
#include "story/data/story_data.h"

class EpisodeNode;
class EventSelect;
class HeroSelect;
class UIEventStory;

// The episodes of a storyline, a hero or an event; each tab has one. It is built whenever its object is switched on.
class EpisodeSelect : public Component {
 public:
  MEMBER_ENUM(StoryType, MAIN, HERO, EVENT)
  FIELDS(type, thumbnail, episodeNode, content, episodeSelectGroup, sideMenu, teamSelect, Chapter, cover, mainStoryFont,
         sideStoryFont, heroStory, HeroBtn, heroSelect, episodeSelectObj, teamName, EventStory, eventSelect)
  Ref<Object> sideMenu;

  // What it shows the next time.
  void Initialize(const StoryData::Team& data);
  void Initialize(const HeroStoryData& data);
  void Initialize(const ::EventStory& data);

  // In the hero tab: this list in place of the heroes.
  void ShowEpisode();

  // True: it leaves.
  void SetEpisodeAnimation(bool flg);

  // It has left: the list before it comes back.
  void OutAnimationEvent();

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  void ShowStoryline();
  void ShowHero();
  void ShowEvent();
  Task AddNodes();
  Ref<EpisodeNode> NewNode();
  void ScrollToTop();
  void OnBack();
  bool ReturnToEvent();

  StoryType type = StoryType::MAIN;
  Ref<Image> thumbnail;
  Ref<EpisodeNode> episodeNode;
  Ref<Object> content;
  Ref<Animator> episodeSelectGroup;
  bool ScrollFlg = false;  // it has been put to its top since Initialize

  // Of the main tab.
  StoryData::Team mainEpisodeData;
  Ref<Object> teamSelect, Chapter, mainStoryFont, sideStoryFont;
  Ref<Image> cover;  // the chapter's picture

  // Of the hero tab.
  HeroStoryData heroEpisodeData;
  Ref<HeroSelect> heroStory;
  Ref<Object> HeroBtn;  // a child for each team
  Ref<Object> heroSelect, episodeSelectObj, teamName;

  // Of the event tab.
  ::EventStory eventEpisodeData;
  Ref<UIEventStory> EventStory;
  Ref<EventSelect> eventSelect;
  std::int64_t fromEvent_ = 0;  // whose screen has opened the list; 0 for none
};
