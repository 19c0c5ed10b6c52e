// How each lesson gets to its scene, and what it waits for there.
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/unity_android.h"
#include "assets/loading_manager.h"
#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "heroes/profile/hero_profile_scene.h"
#include "heroes/profile/hero_select_panel.h"
#include "home/shell/header_controller.h"
#include "park/area/common_area_scene.h"
#include "park/area/map/area_map_panel.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "scenario/tutorial/tutorial_adv_event.h"
#include "scenario/tutorial/tutorial_places.h"

using Flow = BattleManager::Flow;
using TutorialPlaces::Hud;

namespace {
constexpr std::int64_t kFirstShow = 121001;

// Real seconds in which the player looks at a new scene before the guide speaks.
constexpr float kGlance = 1, kLongGlance = 2;

BattleManager& Battle() { return *BattleManager::instance(); }

Task waitForBattleState(Flow state) {
  co_await Until([state] { return Battle().IsIn(state); });
}
}  // namespace

// ---- to the scene ---------------------------------------------------------------------------------------------------

void TutorialAdv::ChangeScene() {
  Clock::scale = 1;
  SetBgObj(false);
  StopReading();
  if (isFerrisWheel) {
    StartTask(BeginAtWheel(), kWaits);
    return;
  }
  switch (tutorialAdvWave) {
    case kGuest:
      *HeaderController::isTutorial = true;
      if (spaceAreaFlg)
        GoToArea();
      else
        AppSceneManager::ChangeScene<AreaMapScene>();
      break;
    case kStall: *HeaderController::isTutorial = true; [[fallthrough]];
    case kBoost:
    case kShorten:
    case kAlarm:
      if (CommonAreaScene::Shown())
        Talk();
      else
        GoToArea();
      break;
    case kStage:
      *HeaderController::isTutorial = false;
      QuestDataManager::instance().IsTutorial = true;
      Clock::scale = 0;
      AppSceneManager::ChangeScene<PrepareBattleScene>();
      break;
    case kSkill:
    case kVictory:
    case kSpecial: GoToBattle(); break;
    case kPartner: GoToHeroes(); break;
    case kPastLast: break;
    default: Log::Error("読み込み不可");
  }
}

void TutorialAdv::GoToArea() {
  CommonAreaInfo& info = SceneInfoManager::GetSceneInfo<CommonAreaInfo>();
  info.Init();
  info.SetArea(1, TeamType::PELMORA);
  AppSceneManager::ChangeScene<CommonAreaScene>();
}

void TutorialAdv::GoToBattle() {
  QuestDataManager& quests = QuestDataManager::instance();
  quests.IsTutorial = true;
  quests.CurrentStageInst =
      tutorialAdvWave == kSpecial ? QuestDataManager::SORTIE_TUTORIAL_QUEST_ID : QuestDataManager::TUTORIAL_QUEST_ID;
  if (Scenes::Active() != ClassName<BattleScene>()) return AppSceneManager::ChangeScene<BattleScene>();

  if (tutorialAdvWave == kSkill) Talk();
  if (tutorialAdvWave == kVictory) StartTask(waitForWinPose(), kWaits);
  if (tutorialAdvWave == kSpecial) StartTask(waitForLastWave(), kWaits);
}

void TutorialAdv::GoToHeroes() {
  tutorialSkipBtn->interactable = false;
  for (Ref<Object> face : tutorialSkipBtn->GetObject().Children()) face->SetActive(false);
  if (!isHeroProfile) return AppSceneManager::ChangeScene<AreaMapScene>();
  SceneInfoManager::GetSceneInfo<AdvInfo>().Init();
  *HeaderController::isTutorial = true;
  AppSceneManager::ChangeScene<HeroProfileScene>();
}

// ---- in the scene ---------------------------------------------------------------------------------------------------

void TutorialAdv::ListenToScenes(bool listens) {
  const Callback<void(const std::string&, LoadMode)> listener{this, &TutorialAdv::GetChangeScene};
  Scenes::loaded.Remove(listener);
  if (listens) Scenes::loaded.Add(listener);
}

// What a scene must know before it shows anything is told here; the rest waits for the loading screen to go.
void TutorialAdv::GetChangeScene(const std::string& scene, LoadMode) {
  StopTasks(kWaits);
  advEvent->StopTasks();
  mBgImage->GetObject().SetActive(false);
  Clock::scale = 1;
  if (scene == ClassName<TitleScene>()) return;  // after a failure: the guide is about to be taken down

  if (tutorialAdvWave == kStage) {
    *PrepareBattleScene::ToStageType = StageType::HERO_SHOW;
    *PrepareBattleScene::ToQuestID = kFirstShow;
  }
  if (Ref<AreaMapPanel> map = Find<AreaMapPanel>(WithHidden); map && !isFerrisWheel) {
    map->isTutorial = true;
    if (tutorialAdvWave == kPartner) map->tutorialWave = kPartner;
  }
  StartTask(GoOnInScene(), kWaits);
}

Task TutorialAdv::GoOnInScene() {
  co_await CheckLoading();
  if (isFerrisWheel) {
    co_await LoadResource();
    co_await RealSeconds(kLongGlance);
    NextEvent(false);
    ListenToScenes(false);
  } else if (CommonAreaScene::Shown()) {
    co_await GoOnInArea();
  } else if (tutorialAdvWave == kStage) {
    co_await RealSeconds(kLongGlance);
    Talk();
    Clock::scale = 1;
  } else if (tutorialAdvWave == kSkill) {
    LockBattleControls(true);
    co_await waitForBattleState(Flow::BATTLE);
    Talk(false);
  } else if (tutorialAdvWave == kVictory) {
    LockBattleControls(true);  // the second battle is fought in this scene
    co_await waitForLoadBattleResource();
  } else if (tutorialAdvWave == kSpecial) {
    LockBattleControls(false);
    co_await waitForLastWave();
  } else if (isHeroProfile) {
    co_await OfferHeroes();
  } else {
    // On the map. The script's own change of scene leads on from here.
    (tutorialAdvWave == kGuest ? spaceAreaFlg : isHeroProfile) = true;
    co_await RealSeconds(kGlance);
    Talk();
  }
}

Task TutorialAdv::GoOnInArea() {
  CommonAreaScene::Shown()->isTutorial = true;
  if (tutorialAdvWave <= kStall) HeaderController::SetKiseki("0", true);
  if (tutorialAdvWave == kShorten) SetBoostIcon(true);
  if (tutorialAdvWave == kGuest) {
    co_await LoadResource();
    co_await RealSeconds(kLongGlance);
    NextEvent(true);
  } else {
    co_await RealSeconds(kGlance);
    Talk();
  }
}

Task TutorialAdv::OfferHeroes() {
  const Ref<HeroProfileScene> scene = AppFw::SceneBase::Current<HeroProfileScene>();
  const Ref<Object> pages = scene->heroProfileHeroSelectPanel->TeamScrollRect->content->GetObject();
  co_await CheckInstantiate(pages);
  for (Ref<Object> page : pages->Children()) page->Get<HeroProfileCharacterUI>()->SettutorialMode();
  *HeaderController::isTutorial = false;
  DeleteObj();
}

Task TutorialAdv::BeginAtWheel() {
  co_await CheckLoading();
  SetBgObj(true);
  ShowSkip(false);
  Initialize();
  ListenToScenes(true);
}

void TutorialAdv::Talk(bool skipBtn) {
  Clock::scale = 0;
  modal->GetObject().SetActive(true);
  SetBgObj(true);
  ShowSkip(skipBtn);
  Initialize();
}

Task TutorialAdv::LoadResource() {
  ClearCast();
  TaskHandle guide = StartTask(LoadActor("103", "案内役"), kWaits);
  co_await LoadNamebase("紗月", "99");
  co_await guide;
}

// A request of the scene's start may let the loading screen go and come again.
Task TutorialAdv::CheckLoading() {
  co_await NextFrame();
  co_await Until([] { return *AppFw::SceneBase::isInitializeScene && !*LoadingManager::inLoading; });
}

Task TutorialAdv::CheckInstantiate(Ref<Object> content) {
  co_await Until([content] { return content->ChildCount() > 0; });
  co_await NextFrame();
}

// ---- battles --------------------------------------------------------------------------------------------------------

void TutorialAdv::LockBattleControls(bool specialAttackToo) {
  UIMaterial = new Material(*UIMaterial);
  UIMaterial->Set("_Bypass", 1);
  std::vector<Ref<Object>> controls = Hud()->SpeedOnGoList;
  controls.push_back(Hud()->SkillAutoOffGo);
  controls.push_back(Hud()->Child("02Canvas/Up/MenuBtn/Cmn_BattleMenuBtnOn01"));
  for (Ref<Object> control : controls) {
    for (Ref<Image> image : control->AllBelow<Image>(WithHidden)) image->material = UIMaterial;
    control->GetAbove<Button>()->interactable = false;
  }
  if (specialAttackToo) Hud()->SpecialAttackLightOnGo.front()->Get<Button>()->interactable = false;
}

// The player fights the first wave alone, with every skill ready.
Task TutorialAdv::waitForLastWave() {
  *PrepareBattleScene::ToStageType = StageType::SORTIE;
  for (Ref<ParticleSystem> sparks : Hud()->SpecialAttackAnimator->GetObject().AllBelow<ParticleSystem>(WithHidden))
    sparks->unscaled = true;
  modal->GetObject().SetActive(false);
  co_await waitForBattleState(Flow::START);
  for (Ref<BattleUnit> hero : Battle().WaveBattle->HeroBattleUnitList)
    hero->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
  co_await Until([] { return Battle().IsIn(Flow::BATTLE) && !Battle().HaveNextWave(); });
  Talk(false);
}

Task TutorialAdv::waitForWinPose() {
  for (Ref<Object> effect : Hud()->WinEffectGo)
    for (Ref<Animator> animator : effect->AllBelow<Animator>(WithHidden)) animator->unscaled = true;
  co_await TutorialAdvEvent::waitForWinPose();
  Talk();
}

// The first battle was won in an earlier run: it is ended as soon as it stands.
Task TutorialAdv::waitForLoadBattleResource() {
  const auto isOver = [] { return Battle().IsIn(Flow::FINISH) || Battle().IsIn(Flow::RESULT); };
  co_await Until([isOver] { return isOver() || (Battle().WaveBattle && Battle().WaveBattle->IsInit); });
  if (!isOver()) {
    WaveBattle& wave = *Battle().WaveBattle;
    for (Ref<BattleUnit> enemy : wave.EnemyBattleUnitList) enemy->ShowHideUnitGo(false);
    wave.SetBattleUnitListPosition(wave.HeroBattleUnitList, true);
    Battle().OnBattleFinish(true, Flow::RESULT);
    Clock::scale = 1;
    StartTask(LoadActor("103", "案内役"), kWaits);
  }
  co_await waitForWinPose();
}
