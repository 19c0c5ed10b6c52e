#include "story/old/story_fsm.h"

#include "story/old/hero_story_panel.h"
#include "story/old/main_story_panel.h"
#include "story/old/story_inst.h"
#include "story/story_scene.h"

REGISTER(MainStoryState, utility::StateBase)
REGISTER(HeroStoryState, utility::StateBase)
REGISTER(EventStoryState, utility::StateBase)
REGISTER(MainStoryChapterSelectState, utility::StateBase)
REGISTER(MainStoryTeamSelectState, utility::StateBase)
REGISTER(MainStorySectionSelectState, utility::StateBase)
REGISTER(HeroStoryHeroSelectState, utility::StateBase)
REGISTER(HeroStoryEpisodeSelectState, utility::StateBase)

namespace {
using Operation = StoryController::StoryOperation;

void Send(Operation operation, StoryController::Payload o) {
  StoryController::instance()->SendStoryCallback(operation, o);
}

template <class Panel>
void ShowPanel() {
  Ref<StoryScene> scene = StoryController::instance()->StoryScene;
  scene->ShowPanel(scene->GetObject().GetBelow<Panel>(WithHidden));
}
}  // namespace

void MainStoryFSM::Initialize(Ref<Object> machineGo) {
  Machine::Initialize(machineGo);
  AddState<MainStoryChapterSelectState>(MainStoryStateEnum::CHAPTER_SELECT);
  AddState<MainStoryTeamSelectState>(MainStoryStateEnum::TEAM_SELECT);
  AddState<MainStorySectionSelectState>(MainStoryStateEnum::SECTION_SELECT);
}

void HeroStoryFSM::Initialize(Ref<Object> machineGo) {
  Machine::Initialize(machineGo);
  AddState<HeroStoryHeroSelectState>(HeroStoryStateEnum::HERO_SELECT);
  AddState<HeroStoryEpisodeSelectState>(HeroStoryStateEnum::EPISODE_SELECT);
}

void MainStoryState::Enter() {
  ShowPanel<MainStoryPanel>();
  StoryController::instance()->MainStoryFSM->SwitchState(MainStoryStateEnum::CHAPTER_SELECT);
}

void HeroStoryState::Enter() {
  ShowPanel<HeroStoryPanel>();
  StoryController::instance()->HeroStoryFSM->SwitchState(HeroStoryStateEnum::HERO_SELECT);
}

void MainStoryChapterSelectState::Enter() { Send(Operation::MAIN_STORY_SELECT_CHAPTER, 0); }

void MainStoryTeamSelectState::Enter() { Send(Operation::MAIN_STORY_SELECT_TEAM, ToChapterInst); }

void MainStorySectionSelectState::Enter() { Send(Operation::MAIN_STORY_SELECT_EPISODE, ToTeamChapterInst); }

void MainStorySectionSelectState::OnUpdate() {
  if (!ToTeamChapterInst) return;
  machine->GetState<MainStoryTeamSelectState>(MainStoryStateEnum::TEAM_SELECT)->ToChapterInst =
      &ToTeamChapterInst->StoryChapterInst;
}

void HeroStoryHeroSelectState::Enter() { Send(Operation::HERO_STORY_SELECT_HERO, HeroStoryInst); }

void HeroStoryEpisodeSelectState::Enter() {
  machine->GetState<HeroStoryHeroSelectState>(HeroStoryStateEnum::HERO_SELECT)->HeroStoryInst = ToHeroStoryInst;
  Send(Operation::HERO_STORY_SELECT_EPISODE, ToHeroStoryInst);
}
