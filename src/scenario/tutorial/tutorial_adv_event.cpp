#include "scenario/tutorial/tutorial_adv_event.h"

#include <fmt/format.h>
#include <algorithm>
#include <stdexcept>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/my_room_audio.h"
#include "battle/screens/battle_scene.h"
#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/screens/hud/battle_unit_info.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/battle_win_ui.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/skills/skill_manager.h"
#include "battle/stage/list/stage_info_ui.h"
#include "battle/stage/prepare_battle_scene.h"
#include "decks/deck_select_panel.h"
#include "park/area/attractions/attraction_controller.h"
#include "park/area/attractions/attraction_menu.h"
#include "park/area/common_area_scene.h"
#include "park/area/map/area_map_panel.h"
#include "park/area/popups/boost_pop_up.h"
#include "park/area/requests/request_pop_up.h"
#include "park/stage/spine_manager.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "scenario/tutorial/tutorial_places.h"
#include "ui/pop_up_manager.h"

REGISTER(TutorialAdvEvent, Component)

using namespace TutorialPlaces;
using Common::BoostPopUp;
using Flow = BattleManager::Flow;

struct TutorialAdvEvent::Press {
  int step, count;
  Aim (*focus)();
  Ref<Object> (*control)();
  Task (TutorialAdvEvent::*action)();
};

namespace {
constexpr const char* kLinkOfTheFive = "10000001";

// Real seconds before the script goes on.
constexpr float kAfterPopup = .3f, kAfterPage = .4f, kAfterAction = .5f;

BattleManager& Battle() { return *BattleManager::instance(); }

Ref<BattleUnit> FirstHero() { return Battle().WaveBattle->HeroBattleUnitList.at(0); }

Ref<Animator> PopUpAnimator() { return PopUpManager::GetPopUpParent(0)->GetAbove<Animator>(); }

// None, with a line in the log, when the screen does not hold what is looked for.
template <class T>
T LookFor(T (*find)()) {
  try {
    return find();
  } catch (const std::logic_error&) {
    Log::Error("the guide misses its target in " + Scenes::Active());
    return {};
  }
}

// ---- controls whose screens are made ready first --------------------------------------------------------------------

void RemoveTouches(Ref<Object> attraction) {
  if (Ref<PointerEvents> touches = attraction->Get<PointerEvents>()) DestroyNow(touches);
}

Ref<Object> StallControl() {
  RemoveTouches(SecondStall());
  return SecondStall()->Parent();
}

Ref<Object> AttractionControl() {
  RemoveTouches(MainAttraction());
  RemoveTouches(FirstStall());
  return MainAttraction()->Parent();
}

Ref<Object> ReportControl() {
  RequestCloseBtn()->Get<Button>()->interactable = false;
  return ReportBtn();
}

Ref<Object> ShortenControl() { return BoostBtn()->Child(0); }

Ref<Object> StageControl() {
  StageList()->SetEnabled(false);
  if (Ref<Object> info = StageCell()->FindBelow("Cmn_InfoBtn01")) info->Get<Button>()->interactable = false;
  return StageBtn();
}

Ref<Object> StartControl() {
  DeckChoice()->DeckScrollRect->SetEnabled(false);
  return StartBtn();
}

Ref<Object> SkillControl() {
  for (Ref<Animator> glow : HeroCell()->Get<BattleUnitInfo>()->SkillAnimator) glow->unscaled = true;
  FirstHero()->SetCurrentSkillValue(Battle().HeroBattleUnitDataList.at(0).SkillGate);
  return SkillBtn();
}

Ref<Object> SpecialAttackControl() {
  Hud()->SpecialAttackAnimator->unscaled = true;
  Battle().SetSpecialAttackValue(BattleManager::MAX_SPECIAL_ATTACK_VALUE);
  return SpecialAttackBtn();
}

Ref<Object> WheelControl() {
  for (Ref<Button> button : Find<AreaMapPanel>()->GetObject().AllBelow<Button>(WithHidden))
    button->interactable = false;
  return FerrisWheel();
}
}  // namespace

// ---- the table ------------------------------------------------------------------------------------------------------

const TutorialAdvEvent::Press* TutorialAdvEvent::PressOf(int step) const {
  using Self = TutorialAdvEvent;
  using enum TutorialAdv::Lesson;
  constexpr auto guest = [] { return Aim{Guest(), {0, 70}, true}; };
  constexpr auto stall = [] { return Aim{SecondStall()->Parent(), {30, 100}, true}; };
  constexpr auto ride = [] { return Aim{MainAttraction()->Parent(), {0, 150}, true}; };
  constexpr auto boostBtn = [] { return Aim{BoostBtn()}; };
  constexpr auto wheel = [] { return Aim{FerrisWheel(), {10, 0}}; };

  // Without a focus of its own, the hole lies over the control.
  static constexpr Press kPresses[] = {
      {kGuest, 1, guest, GuestTouch, &Self::AskGuest},
      {kGuest, 2, nullptr, RequestCloseBtn, &Self::ClosePopUp},
      {kStall, 1, stall, StallControl, &Self::CollectStock},
      {kStall, 2, nullptr, StockCloseBtn, &Self::ClosePopUp},
      {kStall, 3, guest, GuestTouch, &Self::ReturnToGuest},
      {kStall, 4, nullptr, ReportControl, &Self::Report},
      {kStall, 5, nullptr, ReportCloseBtn, &Self::ClosePopUp},
      {kBoost, 1, ride, AttractionControl, &Self::OpenMenu},
      {kBoost, 2, nullptr, MenuBoostBtn, &Self::OfferBoost},
      {kBoost, 3, nullptr, BoostBtn, &Self::Boost},
      {kShorten, 1, ride, AttractionControl, &Self::OfferShortening},
      {kShorten, 2, boostBtn, ShortenControl, &Self::Shorten},
      {kShorten, 3, nullptr, BoostResultCloseBtn, &Self::CloseBoostResult},
      {kStage, 1, nullptr, StageControl, &Self::ChooseShow},
      {kStage, 2, nullptr, StartControl, &Self::StartShow},
      {kSkill, 1, nullptr, SkillControl, &Self::UseSkill},
      {kVictory, 1, nullptr, SortieBtn, &Self::StartSortie},
      {kSpecial, 1, nullptr, SpecialAttackControl, &Self::UseSpecialAttack},
  };
  static constexpr Press kAtWheel{kNone, 1, wheel, WheelControl, &Self::EnterWheel};

  if (isFerrisWheel) return &kAtWheel;
  for (const Press& press : kPresses)
    if (press.step == step && press.count == eventCount) return &press;
  return nullptr;
}

Vec3 TutorialAdvEvent::FocusObj(int step) {
  const Press* press = PressOf(step);
  if (!press)
    aim = {};
  else if (step == TutorialAdv::kShorten && std::exchange(isboostEvent, false))
    aim = {LookFor(BoostTimer)};
  else
    aim = press->focus ? LookFor(press->focus) : Aim{LookFor(press->control)};
  return FocusPosition().value_or(Vec3{1, 1, 1});
}

std::optional<Vec3> TutorialAdvEvent::FocusPosition() const {
  if (!aim.object) return {};
  Vec3 onScreen;
  if (const Ref<Rect> rect = aim.object->Get<Rect>()) {
    const Vec2 middle{(.5f - rect->at.pivot.x) * rect->Size().x, (.5f - rect->at.pivot.y) * rect->Size().y};
    onScreen = rect->ToScreen(aim.fromFoot ? Vec2{} : middle);
  } else {
    onScreen = Common::SpineManager::instance()->Camera->ToScreen(aim.object->Position());
  }
  const Vec2 place = Get<Rect>("BgBackCanvas")->ToLocal(onScreen) + aim.offset;
  return Vec3{place.x, place.y, 0};
}

Ref<Button> TutorialAdvEvent::NextButtonObj(int step) {
  const Press* press = PressOf(step);
  const Ref<Object> control = press ? LookFor(press->control) : Ref<Object>();
  if (!control) return {};
  if (Ref<SoundPlayer> sound = control->Get<SoundPlayer>()) DestroyNow(sound);
  if (Ref<Button> old = control->Get<Button>()) DestroyNow(old);
  if (Ref<Animator> animator = control->Get<Animator>()) animator->unscaled = true;
  return control->Add<Button>();
}

Callback<void()> TutorialAdvEvent::GetEvent(int step) {
  return {this, [this, step, press = PressOf(step)] {
    ++eventCount;
    if (!PressOf(step)) eventCount = 1;
    StartTask(CarryOut(press));
  }};
}

Task TutorialAdvEvent::CarryOut(const Press* press) {
  try {
    if (press) co_return co_await (this->*press->action)();
  } catch (const std::logic_error&) {
    // The screen is not what the lesson takes it for; the player is not left standing before it.
  }
  Log::Error(fmt::format("a press in {} has no target", tutorialAdv->m_scenario));
  tutorialAdv->NextEvent(true);
}

// ---- waits ----------------------------------------------------------------------------------------------------------

void TutorialAdvEvent::Cover() {
  tutorialAdv->modal->GetObject().SetActive(true);
  tutorialAdv->SetBgObj(false);
}

Task TutorialAdvEvent::Resume(float seconds, Ref<Animator> animator) {
  Cover();
  if (animator) co_await WaitAnimation(animator);
  co_await RealSeconds(seconds);
  tutorialAdv->NextEvent(true);
}

Task TutorialAdvEvent::WaitAnimation(Ref<Animator> animator) {
  co_await Until([animator] { return animator->State().time >= 1; });
}

Task TutorialAdvEvent::WaitForBattleStateFin(Flow state) {
  co_await Until([state] { return Battle().IsIn(state) || Battle().IsGameFin(); });
  co_await Until([state] { return !Battle().IsIn(state); });
}

Task TutorialAdvEvent::waitForWinPose() {
  co_await Until([] { return Battle().IsIn(Flow::RESULT); });
  const auto poses = [](Ref<BattleUnit> hero) { return hero->GetCurrentUnitState() == UnitState::WIN; };
  co_await Until([poses] { return std::ranges::all_of(Battle().WaveBattle->HeroBattleUnitList, poses); });
  const Ref<Animator> bow = Hud()->ResultUIPanel->BattleWinUI->Get<Animator>();
  co_await Until([bow] { return bow->State().name == "TutorialIn" && bow->State().time >= 1; });
}

// ---- the park -------------------------------------------------------------------------------------------------------

Task TutorialAdvEvent::AskGuest() {
  CommonAreaScene::Shown()->TutorialClickGuest(false);
  co_await Resume(kAfterPopup, PopUpAnimator());
}

Task TutorialAdvEvent::ClosePopUp() {
  PopUpManager::ClosePopUp(0);
  co_await Resume(kAfterAction);
}

Task TutorialAdvEvent::CollectStock() {
  SecondStall()->Get<Common::TimeAttractionController>()->TutorialShowBalloon();
  co_await Resume(kAfterPopup, PopUpAnimator());
}

Task TutorialAdvEvent::ReturnToGuest() {
  CommonAreaScene::Shown()->TutorialClickGuest(true);
  co_await Resume(kAfterPopup, PopUpAnimator());
}

Task TutorialAdvEvent::Report() {
  Find<Common::RequestPopUp>()->TutorialOnClickReportButton();
  co_await Resume(kAfterAction);
}

Task TutorialAdvEvent::OpenMenu() {
  const Ref<Animator> ride = MainAttraction()->GetAbove<Animator>();
  const Ref<Common::CommonAreaMenuPanel> menu = MainAttraction()->Get<Common::AttractionController>()->menu;
  ride->Play("Select");
  menu->MainAttraction->GetObject().GetBelow<Animator>(WithHidden)->unscaled = true;
  menu->TutorialShowMainAttraction(ride, true);
  co_await Resume(kAfterAction);
}

Task TutorialAdvEvent::OfferBoost() {
  CommonAreaScene::Shown()->menu->MainAttraction->TutorialOnClickBoost(BoostPopUp::kWithTicket);
  co_await Resume(kAfterAction);
}

Task TutorialAdvEvent::Boost() {
  Find<BoostPopUp>()->TutorialOnClickBoostButton(BoostPopUp::kWithTicket);
  TutorialAdv::SetBoostIcon(true);
  co_await Resume(kAfterAction);
}

Task TutorialAdvEvent::OfferShortening() {
  PopUpManager::OpenPopUp<BoostPopUp>(PopUpManager::PopUpType::ReduceBoost)
      ->TutorialShow({}, {}, BoostPopUp::kWithDiamonds);
  PopUpManager::RemoveOutSideButton();
  co_await Resume(kAfterAction);
}

// The area's new level takes a tap of its own, and lets the script go on.
Task TutorialAdvEvent::Shorten() {
  Find<BoostPopUp>()->TutorialOnClickBoostButton(BoostPopUp::kWithDiamonds);
  Cover();
  co_await RealSeconds(kAfterAction);
  tutorialAdv->modal->GetObject().SetActive(false);
}

Task TutorialAdvEvent::CloseBoostResult() {
  TutorialAdv::SetBoostIcon(false);
  co_await ClosePopUp();
}

Task TutorialAdvEvent::EnterWheel() {
  AppSceneManager::ChangeScene<FerrisWheelScene>();
  Cover();
  co_return;
}

// ---- the battles ----------------------------------------------------------------------------------------------------

Task TutorialAdvEvent::ChooseShow() {
  StageCell()->GetBelow<StageInfoUI>()->TutorialOnConfirmationBtnClicked();
  const Ref<Object> page = DeckChoice()->HeroShowGo;
  for (int part : {0, 1}) page->Child(part)->Get<Animator>()->unscaled = true;
  co_await Resume(kAfterPage, page->Child(0)->Get<Animator>());
}

Task TutorialAdvEvent::StartShow() {
  *BattleManager::linkBonus = kLinkOfTheFive;
  *PrepareBattleScene::ToStageType = StageType::NONE;
  tutorialAdv->NextEvent(true);
  AudioManager::Play("SE_Common", "SE_Ready_Start");
  co_return;
}

Task TutorialAdvEvent::UseSkill() {
  Log::Debug("表示");
  Clock::scale = 1;
  if (!SkillManager::instance().GetTargetBattleUnit(FirstHero()).empty()) Battle().UseSkill(FirstHero());
  tutorialAdv->SetBgObj(false);
  co_await WaitForBattleStateFin(Flow::SKILL);
  HeroCell()->Get<BattleUnitInfo>()->SkillBtn =
      SkillBtn()->Get<Button>();  // the guide's has taken the place of its own
  Hud()->RegisterAllSkillBtn();
  tutorialAdv->NextEvent(false);
}

// The second battle is built in the scene of the first.
Task TutorialAdvEvent::StartSortie() {
  for (Ref<BattleUnit> hero : Battle().WaveBattle->HeroBattleUnitList) hero->SetCurrentSkillValue(0);
  Hud()->TutorialInitHpBar();
  Battle().SetSpecialAttackValue(0);
  *PrepareBattleScene::ToStageType = StageType::SORTIE;
  QuestDataManager::instance().CurrentStageInst = QuestDataManager::SORTIE_TUTORIAL_QUEST_ID;
  QuestDataManager::instance().IsTutorial = true;

  const Ref<BattleResultPanel> result = Hud()->ResultUIPanel;
  result->Hide();
  result->BattleWinUI->Get<BattleRankUpUI>()->EncountGo->SetActive(false);
  result->BattleWinUI->GetObject().SetActive(false);
  Battle().RemoveData();
  const Ref<BattleScene> scene = AppFw::SceneBase::Current<BattleScene>();
  scene->StartTask(scene->BattleSceneInit());

  tutorialAdv->NextEvent(true);
  AudioManager::Play("SE_Common", "SE_Ready_Start");
  co_return;
}

Task TutorialAdvEvent::UseSpecialAttack() {
  Clock::scale = 1;
  Hud()->SpecialAttackAnimator->Play("Out");
  Battle().SpecialAttack();
  tutorialAdv->SetBgObj(false);
  co_await WaitForBattleStateFin(Flow::SPECIAL_ATTACK);
  co_await waitForWinPose();
  co_await RealSeconds(kAfterPage);
  tutorialAdv->NextEvent(true);
}
