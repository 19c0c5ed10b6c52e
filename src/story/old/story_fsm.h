#pragma once
// The state machines of the StoryController: which tab, and which page of the main and of the hero tab. A state does
// little more than announce itself; the panels listen and build their pages.
#include "app/keyed_machine.h"

class HeroStoryInst;
class StoryChapterInst;
class StoryTeamChapterInst;

ENUM(StoryStateEnum, MAIN_STORY, HERO_STORY, EVENT_STORY)
ENUM(MainStoryStateEnum, CHAPTER_SELECT, TEAM_SELECT, SECTION_SELECT)
ENUM(HeroStoryStateEnum, HERO_SELECT, EPISODE_SELECT)

// Which tab. The controller adds its states.
class StoryFSM : public utility::KeyedMachine<StoryFSM, StoryStateEnum> {};

// Which page of the main tab.
class MainStoryFSM : public utility::KeyedMachine<MainStoryFSM, MainStoryStateEnum> {
 public:
  void Initialize(Ref<Object> machineGo);
};

// Which page of the hero tab.
class HeroStoryFSM : public utility::KeyedMachine<HeroStoryFSM, HeroStoryStateEnum> {
 public:
  void Initialize(Ref<Object> machineGo);
};

// Shows the main tab at its chapters.
class MainStoryState : public utility::State<StoryFSM> {
 public:
  FIELDS()
  void Enter() override;
};

// Shows the hero tab at its heroes.
class HeroStoryState : public utility::State<StoryFSM> {
 public:
  FIELDS()
  void Enter() override;
};

// Events have no panel.
class EventStoryState : public utility::State<StoryFSM> {
 public:
  FIELDS()
};

// The chapters of the first part.
class MainStoryChapterSelectState : public utility::State<MainStoryFSM> {
 public:
  FIELDS()
  void Enter() override;
};

// The storylines, beginning with those of one chapter.
class MainStoryTeamSelectState : public utility::State<MainStoryFSM> {
 public:
  FIELDS()
  StoryChapterInst* ToChapterInst = nullptr;
  void Enter() override;
};

// The episodes of a storyline. The way back leads to its chapter.
class MainStorySectionSelectState : public utility::State<MainStoryFSM> {
 public:
  FIELDS()
  StoryTeamChapterInst* ToTeamChapterInst = nullptr;
  void Enter() override;

 protected:
  void OnUpdate() override;
};

// The heroes, team by team.
class HeroStoryHeroSelectState : public utility::State<HeroStoryFSM> {
 public:
  FIELDS()
  ::HeroStoryInst* HeroStoryInst = nullptr;  // to bring into view
  void Enter() override;

  void Exit() override { HeroStoryInst = nullptr; }
};

// The episodes of a hero. The way back leads to the hero's team.
class HeroStoryEpisodeSelectState : public utility::State<HeroStoryFSM> {
 public:
  FIELDS()
  HeroStoryInst* ToHeroStoryInst = nullptr;
  void Enter() override;
};
