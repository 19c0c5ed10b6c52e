#include "story/old/story_controller.h"

#include "story/story_scene.h"

REGISTER(StoryController, Component)
REGISTER(StoryHeaderUI, Component, OnBackBtnClicked)
REGISTER(StorySideMenuUI, Component, OnMainStoryBtnClicked, OnHeroStoryBtnClicked, OnEventStoryBtnClicked)

namespace {
void ChooseTab(StoryStateEnum tab) {
  Ref<StoryController> controller = StoryController::instance();
  if (controller->StoryFSM->CurrentStateEnum != tab) controller->ChangeStoryStateTo(tab);
}
}  // namespace

void StoryController::Init() {
  if (!StoryScene) StoryScene = GetObject().GetAbove<::StoryScene>();
  storyFsmGo = Object::Create("SotryFSMGo");
  mainStoryFsmGo = Object::Create("MainStoryFSMGo");
  heroStoryFsmGo = Object::Create("HeroStoryFSMGo");

  StoryFSM = new ::StoryFSM;
  StoryFSM->Initialize(storyFsmGo);
  StoryFSM->AddState<MainStoryState>(StoryStateEnum::MAIN_STORY);
  StoryFSM->AddState<HeroStoryState>(StoryStateEnum::HERO_STORY);
  StoryFSM->AddState<EventStoryState>(StoryStateEnum::EVENT_STORY);
  MainStoryFSM = new ::MainStoryFSM;
  MainStoryFSM->Initialize(mainStoryFsmGo);
  HeroStoryFSM = new ::HeroStoryFSM;
  HeroStoryFSM->Initialize(heroStoryFsmGo);
}

void StoryController::OnStart() { ChangeStoryStateTo(StoryStateEnum::MAIN_STORY); }

void StoryController::OnDestroy() {
  if (StoryFSM) Destroy(StoryFSM);
  if (MainStoryFSM) Destroy(MainStoryFSM);
  if (HeroStoryFSM) Destroy(HeroStoryFSM);
}

void StoryController::ChangeStoryStateTo(StoryStateEnum storyStateEnum) {
  mainStoryFsmGo->SetActive(storyStateEnum == StoryStateEnum::MAIN_STORY);
  heroStoryFsmGo->SetActive(storyStateEnum == StoryStateEnum::HERO_STORY);
  StoryFSM->SwitchState(storyStateEnum);
}

void StoryController::SwitchToMainStoryTeamSelectState(StoryChapterInst* chapterInst) {
  constexpr auto state = MainStoryStateEnum::TEAM_SELECT;
  MainStoryFSM->GetState<MainStoryTeamSelectState>(state)->ToChapterInst = chapterInst;
  MainStoryFSM->SwitchState(state);
}

void StoryController::SwitchToMainStorySectionSelectState(StoryTeamChapterInst* teamChapterInst) {
  constexpr auto state = MainStoryStateEnum::SECTION_SELECT;
  MainStoryFSM->GetState<MainStorySectionSelectState>(state)->ToTeamChapterInst = teamChapterInst;
  MainStoryFSM->SwitchState(state);
}

void StoryController::SwitchToHeroStoryHeroSelectState(HeroStoryInst* heroStoryInst) {
  constexpr auto state = HeroStoryStateEnum::HERO_SELECT;
  HeroStoryFSM->GetState<HeroStoryHeroSelectState>(state)->HeroStoryInst = heroStoryInst;
  HeroStoryFSM->SwitchState(state);
}

void StoryController::SwitchToHeroStoryEpisodeSelectState(HeroStoryInst* heroStoryInst) {
  constexpr auto state = HeroStoryStateEnum::EPISODE_SELECT;
  HeroStoryFSM->GetState<HeroStoryEpisodeSelectState>(state)->ToHeroStoryInst = heroStoryInst;
  HeroStoryFSM->SwitchState(state);
}

void StoryController::BackToPreviousState() {
  const StoryStateEnum tab = StoryFSM->CurrentStateEnum;
  const MainStoryStateEnum mainPage = MainStoryFSM->CurrentStateEnum;
  if (tab == StoryStateEnum::HERO_STORY && HeroStoryFSM->CurrentStateEnum == HeroStoryStateEnum::EPISODE_SELECT)
    HeroStoryFSM->SwitchState(HeroStoryStateEnum::HERO_SELECT);
  else if (tab == StoryStateEnum::MAIN_STORY && mainPage != MainStoryStateEnum::CHAPTER_SELECT)
    MainStoryFSM->SwitchState(MainStoryStateEnum(int(mainPage) - 1));
  else if (tab != StoryStateEnum::EVENT_STORY)
    StoryScene->ChangeScene("MyRoomScene");
}

void StoryHeaderUI::OnStart() { MainText->text = "ストーリー"; }

void StoryHeaderUI::SetTitle(const std::string& main, const std::string& sub) {
  MainText->text = main;
  SubText->text = sub;
}

void StoryHeaderUI::OnBackBtnClicked() { StoryController::instance()->BackToPreviousState(); }

void StorySideMenuUI::OnMainStoryBtnClicked() { ChooseTab(StoryStateEnum::MAIN_STORY); }

void StorySideMenuUI::OnHeroStoryBtnClicked() { ChooseTab(StoryStateEnum::HERO_STORY); }
