#include "story/story_scene.h"

#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/loading_manager.h"
#include "assets/my_room_audio.h"
#include "battle/stage/prepare_battle_scene.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/records/replies.h"
#include "scenario/mini_tutorial.h"
#include "story/lists/event_select.h"
#include "story/lists/hero_select.h"
#include "story/lists/main_story.h"
#include "story/popups/story_notices.h"
#include "story/story_animation_event.h"
#include "ui/pop_up_manager.h"

REGISTER(StoryScene, AppFw::SceneBase, OnClickMainSideBtn, prevChapter, nextChapter, ChangePart)
REGISTER(StorySideMenu, Component)

namespace {
using Scenario = AdvInfo::ScenarioType;

constexpr auto kHelp = MiniTutorial::MiniTutorialType::StoryScene;

AdvInfo& HandOver() { return SceneInfoManager::GetSceneInfo<AdvInfo>(); }

bool HasTab(Scenario kind) { return kind == Scenario::Main || kind == Scenario::Hero || kind == Scenario::Event; }

void GoHome() { AppSceneManager::ChangeScene<MyRoomScene>(); }

void ShowReward(Scenario kind, const API::ReadStory& reply) {
  if (kind == Scenario::Event ? !reply.reward_state : !reply.diamond_state) return;
  if (kind == Scenario::Event)
    StoryReceivePresent::Open(reply);
  else
    PopUpManager::OpenPopUp<StoryReceivePresent>(PopUpManager::PopUpType::StoryReceivesResult)
        ->SetData(reply.diamond_num);
}
}  // namespace

// ---- the start ------------------------------------------------------------------------------------------------------
Task StoryScene::DoAwake() {
  MiniTutorial::OpenOnce("StoryScene", kHelp);
  HeaderController::instance()->AddButtonEvent({this, [] { GoHome(); }}, false);
  MyRoomAudio::PlayMyRoomBgm();
  HeaderController::SetUserInfoUI();
  HeaderController::SetMainTiele("ストーリー");
  HeaderController::SetSubTiele(ChooseChapter);
  co_await APIManager::Get("story/get");

  const Scenario kind = HandOver().Type;
  const std::int64_t story = HandOver().StoryID;
  currentPartNo = std::exchange(HandOver().part, 0);
  // An event that was visited earlier must not take the way back from the list of episodes.
  if (kind != Scenario::Event || HandOver().ShowTopFlag) *PrepareBattleScene::ToEventID = 0;
  co_await NextFrame();

  if (HasTab(kind) && story != 0 && !HandOver().FromParkArea) co_await ReportReading(kind, story);
  co_await NextFrame();

  HeaderController::instance()->SetStoryPanelNewIcon();
  mainStoryPart = CreateMasterMainStoryData();
  mainStory->part = mainStoryPart;
  partNumText->text = std::to_string(currentPartNo + 1);
  heroSelect->data = CreateMasterHeroStoryData();
  CreateMasterEventStoryData();
  if (!HasTab(kind)) {
    HandOver().Init();  // what a banner has left in it must not reach the next scenario
    mainStory->Initialize(mainStoryPart);
    heroSelect->Initialize();
    eventStory->Initialize();
    setReturnNextBtn();
  }
  SetSideMenuNewIcon(STORY_TYPE::NONE);
  co_await NextFrame();

  if (HasTab(kind)) StartTask(CheckLoading({this, &StoryScene::ReopenList}));
  infoBtn->clicked.Set({this, &StoryScene::OnInfoBtn});
  co_await NextFrame();
}

Task StoryScene::ReportReading(Scenario type, std::int64_t story) {
  Answer<std::optional<API::ReadStory>> answer;
  co_await APIManager::Get<API::ReadStory>("story/read_story", answer, {}, {{"type", type}, {"story_id", story}});
  if (!answer.Given()) co_return;
  const std::optional<API::ReadStory> reply = co_await answer;
  if (reply) StartTask(CheckLoading({this, [type, reply] { ShowReward(type, *reply); }}));
}

Task StoryScene::CheckLoading(Callback<void()> action) {
  co_await Until([] { return !*LoadingManager::inLoading; });
  action();
}

// The list that the player has come from, or the one that another screen asks for.
void StoryScene::ReopenList() {
  const bool atTop = HandOver().ShowTopFlag;
  switch (HandOver().Type) {
    case Scenario::Hero:
      MarkTab("Hero");
      showHeroStory();
      mainStory->GetObject().SetActive(false);
      if (!atTop) heroSelect->BeforeEpisodePage();
      break;
    case Scenario::Event:
      MarkTab("Event");
      showEventStory();
      mainStory->GetObject().SetActive(false);
      if (!atTop) eventStory->BeforeEpisodePage();
      break;
    default:
      MarkTab("Main");
      returnBtn->SetActive(false);
      nextBtn->SetActive(false);
      if (atTop || !mainStory->BeforeEpisodePage()) showChapter(true);
      break;
  }
  HandOver().Init();
}

// ---- tabs -----------------------------------------------------------------------------------------------------------
void StoryScene::OnClickMainSideBtn(std::string Next) {
  const std::string& before = mainStoryGroup->Get<StoryAnimationEvent>()->beforeStoryType;
  const std::string shown = before.empty() ? "Main" : before;
  if (Next == shown || StoryAnimationEvent::IsAnyLeaving()) return;

  if (shown == "Main") SetMainStoryAnimation(true);
  if (shown == "Hero") SetHeroStorytAnimation(true);
  if (shown == "Event") SetEventStoryAnimation(true);
  for (Ref<Animator> group : {mainStoryGroup, heroStoryGroup, eventStoryGroup})
    group->Get<StoryAnimationEvent>()->nextStoryType = Next;
  MarkTab(Next);
}

void StoryScene::MarkTab(const std::string& tab) {
  mainStoryGroup->Get<StoryAnimationEvent>()->beforeStoryType = tab;
  sideMenu->ChangeSideBtn(tab);
}

void StoryScene::showChapter(bool flg) {
  if (mainStory->GetObject().Active() && !flg) return;
  SetMainStoryAnimation(false);
  mainStoryPart = CurrentPart();
  mainStory->Initialize(mainStoryPart);
  SetSideMenuNewIcon(STORY_TYPE::MAIN);
  setReturnNextBtn();
  HeaderController::SetSubTiele(ChooseChapter);
}

void StoryScene::showHeroStory() {
  SetHeroStorytAnimation(false);
  heroSelect->Initialize();
  heroSelect->GetObject().SetActive(true);
  heroSideMenu->SetActive(true);
  SetSideMenuNewIcon(STORY_TYPE::HERO);
  HeaderController::SetSubTiele(ChooseHero);
}

void StoryScene::showEventStory() {
  SetEventStoryAnimation(false);
  eventSideGroup->SetEnabled(false);
  eventStory->Initialize();
  eventStory->GetObject().SetActive(true);
  eventSideMenu->SetActive(true);
  SetSideMenuNewIcon(STORY_TYPE::EVENT);
  HeaderController::SetSubTiele(ChooseEvent);
}

void StoryScene::SetMainStoryAnimation(bool flg) { mainStoryGroup->SetBool("MainOut", flg); }

void StoryScene::SetHeroStorytAnimation(bool flg) { heroStoryGroup->SetBool("HeroOut", flg); }

void StoryScene::SetEventStoryAnimation(bool flg) { eventStoryGroup->SetBool("EventOut", flg); }

void StoryScene::SetSideMenuNewIcon(STORY_TYPE type) {
  const bool all = type == STORY_TYPE::NONE;
  if (all || type == STORY_TYPE::MAIN) {
    ShowBadges(mainSideMenu);
    ShowEventGate(mainSideMenu);
  }
  if (all || type == STORY_TYPE::HERO) ShowBadges(heroSideMenu);
  if (type == STORY_TYPE::HERO) ShowEventGate(heroSideMenu);
  if (all || type == STORY_TYPE::EVENT) ShowBadges(eventSideMenu);
}

void StoryScene::ShowBadges(Ref<Object> menu) {
  menu->Child("Group/MainBtn/Cmn_AttentionIcon01_AreaMap")->SetActive(mainNewIconFlg);
  menu->Child("Group/HeroBtn/Cmn_AttentionIcon01_AreaMap")->SetActive(heroNewIconFlg);
  menu->Child("Group/EventBtn/Cmn_AttentionIcon01_AreaMap")->SetActive(eventNewIconFlg);
}

void StoryScene::ShowEventGate(Ref<Object> menu) {
  menu->Child("Group/EventBtn/Disable")->SetActive(noEventFlg);
  menu->Get<Button>("Group/EventBtn")->SetEnabled(!noEventFlg);
}

void StorySideMenu::ChangeSideBtn(const std::string& Next) {
  if (Next != "Main" && Next != "Hero" && Next != "Event") return;
  const auto show = [](bool chosen, Ref<Button> button, Ref<Object> on, Ref<Object> off) {
    on->SetActive(chosen);
    off->SetActive(!chosen);
    button->interactable = !chosen;
  };
  show(Next == "Main", mainBtn, mainOn, mainOff);
  show(Next == "Hero", heroBtn, heroOn, heroOff);
  show(Next == "Event", eventBtn, eventOn, eventOff);
}

// ---- parts ----------------------------------------------------------------------------------------------------------
StoryData::Part StoryScene::CurrentPart() const {
  return currentPartNo < std::ssize(storyList) ? storyList[currentPartNo] : StoryData::Part();
}

void StoryScene::prevChapter() { TurnPart(-1); }

void StoryScene::nextChapter() { TurnPart(1); }

void StoryScene::TurnPart(int by) {
  if (StoryAnimationEvent::IsAnyLeaving()) return;
  SetMainStoryAnimation(true);
  partBtnAction = {this, [this, by] { ShowPart(currentPartNo + by); }};
}

void StoryScene::ChangePart() { partBtnAction(); }

void StoryScene::ShowPart(int place) {
  currentPartNo = std::clamp(place, 0, maxPartNo);
  partNumText->text = std::to_string(currentPartNo + 1);
  showChapter(true);
}

void StoryScene::setReturnNextBtn() {
  nextBtn->SetActive(maxPartNo != 0 && currentPartNo != maxPartNo);
  returnBtn->SetActive(currentPartNo != 0);
}

// ---- the header -----------------------------------------------------------------------------------------------------
void StoryScene::SetbackButtonEvent() {
  SetBackAction({this, [] { GoHome(); }});
}

void StoryScene::SetBackAction(Callback<void()> back) {
  StopTasks("BackKey");
  StartTask(TakeBackKey(back), "BackKey");
}

Task StoryScene::TakeBackKey(Callback<void()> back) {
  HeaderController::instance()->AddButtonEvent(back, false);
  co_await Until([] { return !PopUpManager::isExistOpenPopup(); });
  HeaderController::instance()->AddButtonEvent(back);
}

void StoryScene::OnInfoBtn() { HeaderController::instance()->OnInfoBtn(int(kHelp)); }
