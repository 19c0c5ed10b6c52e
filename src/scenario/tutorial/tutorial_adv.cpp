// The guide's life, its commands, and the hole with its fingers.
#include "scenario/tutorial/tutorial_adv.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/scenes.h"
#include "app/texts.h"
#include "app/unity_android.h"
#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/screens/results/battle_result_panel.h"
#include "home/shell/header_controller.h"
#include "scenario/script/script_words.h"
#include "scenario/tutorial/tutorial_adv_event.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "scenario/tutorial/tutorial_places.h"
#include "scenario/tutorial/tutorial_skip.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"
#include "ui/touch_effect.h"

REGISTER(TutorialAdv, AdvEngine::AdvPanelBase, PopUpTutorialSkip)

using AdvEngine::COMMAND;
using AdvEngine::ScenarioCommand;

namespace {
constexpr int kStepOfLesson[] = {1700, 2100, 2200, 2300, 3000, 4000, 4100, 4200, 4300, 5000};
constexpr float kHoleSize = 200;
constexpr float kLeftArrowShift = 100;

// The order of his canvas: without a camera, and among those of the screen.
constexpr int kOverPopups = 15, kOverHeader = 102;

// In the order of tutorialArrow.
constexpr std::string_view kDirections[] = {"DOWN", "UP", "LEFT", "RIGHT"};
}  // namespace

// ---- life -----------------------------------------------------------------------------------------------------------

void TutorialAdv::OnCreate() {
  AdvPanelBase::OnCreate();
  advEvent = GetObject().GetOrAdd<TutorialAdvEvent>();
  advEvent->tutorialAdv = this;
  modal->clicked.Set({this, [this] { MessageSkip(); }});

  Ref<Button> hole = unMask->Get<Button>();
  hole->pressed.Set({this, [this] { Relay(PointerKind::down); }});
  hole->released.Set({this, [this] { Relay(PointerKind::up); }});
}

void TutorialAdv::TutorialAdvInit(int seq_no) {
  unInit = true;
  ChangeSeqNo(seq_no);
  TutorialManager = ::TutorialManager::instance();
  TakeTheScreen();
  TutorialManager->TouchEffect = TouchEffect;
  ListenToScenes(true);
  ShowLesson();
}

void TutorialAdv::FerrisWheelTutorialAdvInit() {
  isFerrisWheel = true;
  advEvent->isFerrisWheel = true;
  wayOutRests_ = {HeaderController::HoldFooter(), HeaderController::HoldBackButton(), UnityAndroid::HoldEscape()};
  Scenes::loaded.Add({this, &TutorialAdv::OnTitle});
  TakeTheScreen();
  m_scenario = "MiniADV_FerrisWheel";
  ChangeScene();
}

void TutorialAdv::TakeTheScreen() {
  StopTasks(kWaits);  // a skip leaves a lesson in its middle, or before its first word
  DropScript();
  advEvent->StopTasks();
  advEvent->eventCount = 1;
  VoiceStop();

  TouchEffect = FindObject("TouchEffectPanel(Clone)");
  if (TouchEffect) TouchEffect->Get<::TouchEffect>()->PlayTouchEffect = false;
  tutorialMode = true;
  modal->GetObject().SetActive(true);
  unMask->size = {kHoleSize, kHoleSize};
  ShowHole(false);
  HideArrows();
}

void TutorialAdv::ChangeSeqNo(int seq_no) {
  const int* step = std::ranges::find(kStepOfLesson, seq_no);
  if (step != std::end(kStepOfLesson)) tutorialAdvWave = kGuest + int(step - kStepOfLesson);
  Log::Debug(fmt::format("tutorialAdvWave===>{}", tutorialAdvWave));
}

// The one that the player's row names.
void TutorialAdv::ShowLesson() {
  ChangeSeqNo(::TutorialManager::StoredSeqNo());
  m_scenario = fmt::format("MiniADV_01_{:02}", tutorialAdvWave);
  advEvent->eventCount = 1;
  ClearCast();
  ChangeScene();
}

// At the ferris wheel no manager takes the guide down when a failure has led to the title.
void TutorialAdv::OnTitle(const std::string& scene, LoadMode) {
  if (scene == ClassName<TitleScene>()) DeleteObj();
}

void TutorialAdv::DeleteObj() {
  ListenToScenes(false);
  StopTasks(kWaits);
  isAnalys = false;
  Clock::scale = 1;
  if (TouchEffect) TouchEffect->Get<::TouchEffect>()->PlayTouchEffect = true;
  Destroy(GetObject().Parent());
}

// ---- commands -------------------------------------------------------------------------------------------------------

bool TutorialAdv::OtherCommand(bool isLoop, const ScenarioCommand& command) {
  switch (command.m_commond) {
    case COMMAND::TUTORIAL_FOCUS: SetUnMask(command, advEvent->FocusObj(tutorialAdvWave)); return isLoop;
    case COMMAND::TUTORIAL_TAP: AwaitPress(command); return isLoop;
    case COMMAND::TUTORIAL_CHANGE_SCENE: ChangeScene(); return isLoop;
    case COMMAND::TUTORIAL_WAIT: AwaitTime(command); return false;
    case COMMAND::TUTORIAL_SKIP_ACTIVE: ShowSkip(command.Arg(0) == "true"); return false;
    case COMMAND::TUTORIAL_NEXT_SCENARIO:
      if (isFerrisWheel) {
        DeleteObj();
        return false;
      }
      StopReading();
      ShowSkip(false);  // two reports at once would be two steps
      if (TutorialManager) TutorialManager->UpdateSeqNo({this, &TutorialAdv::ShowLesson});
      return isLoop;
    case COMMAND::ACTOR_SET:
      // The signs beside the guide's head move while the game stands still.
      for (Ref<Animator> sign : actorContent->AllBelow<Animator>(WithHidden)) sign->unscaled = true;
      return isLoop;
    default: return isLoop;
  }
}

void TutorialAdv::StopReading() {
  isAnalys = false;
  textSpace->SetActive(false);
  mWaitObject->SetActive(false);
}

void TutorialAdv::AwaitPress(const ScenarioCommand& command) {
  SetArrow(command);
  ShowHole(true);
  modal->GetObject().SetActive(false);
  StopReading();
  HeaderController::SetFooterDontTouch(true);

  Ref<Button> hole = unMask->Get<Button>();
  eventButton = advEvent->NextButtonObj(tutorialAdvWave);
  const Ref<Button> awaited = eventButton ? eventButton : hole;
  const auto once = [awaited, action = advEvent->GetEvent(tutorialAdvWave)] {
    awaited->clicked.Clear();
    action();
  };
  hole->clicked.Set({this, [this] { Relay(PointerKind::click); }});
  awaited->clicked.Set({this, once});
}

// The hole is round and controls are not: it hands its touches on, so that they reach the control and no neighbour.
void TutorialAdv::Relay(PointerKind kind) {
  if (eventButton) eventButton->Take(kind, {});
}

void TutorialAdv::AwaitTime(const ScenarioCommand& command) {
  Clock::scale = 1;
  StopReading();
  SetBgObj(false);
  if (!command.m_textList.empty()) {
    const float seconds = AdvEngine::ReadSeconds(command.Arg(0)).value_or(0);
    const bool skipBtn = command.m_textList.size() != 2;
    StartTask(ReStart(seconds, {this, [this, skipBtn] { NextEvent(skipBtn); }}), kWaits);
  }
  if (tutorialAdvWave == kVictory) TutorialPlaces::Hud()->ResultUIPanel->OnBattleWinFin();
}

void TutorialAdv::NextEvent(bool skipBtn) {
  Log::Debug("再開");
  eventButton = {};
  HideArrows();
  ShowHole(false);
  SetBgObj(true);
  ShowSkip(skipBtn);
  modal->GetObject().SetActive(true);
  isAnalys = true;
  Clock::scale = 0;
}

Task TutorialAdv::ReStart(float seconds, Callback<void()> onDone) {
  co_await RealSeconds(seconds);
  onDone();
}

// ---- the hole and the fingers ---------------------------------------------------------------------------------------

void TutorialAdv::SetBgObj(bool shown) {
  mBgImage->GetObject().SetActive(shown);
  Arrows()->SetActive(shown);
  ShowSkip(shown);
}

void TutorialAdv::SetUnMask(const ScenarioCommand& command, Vec3 position) {
  const float written = ToNumber<float>(command.Arg(2)).value_or(0);
  const float scale = written > 0 ? written : 1;
  unMask->GetObject().SetLocalPosition(position);
  unMask->size = Vec2{kHoleSize, kHoleSize} * scale;
  correction = FixedValue * scale;
  ShowHole(true);
}

// The hole brings a dark cover of its own; the veil would dim what it shows.
void TutorialAdv::ShowHole(bool shown) {
  unMask->GetObject().SetActive(shown);
  mBgImage->colour.a = shown ? 0 : 1;
}

void TutorialAdv::HideArrows() {
  direction.clear();
  for (Ref<Object> arrow : tutorialArrow) arrow->SetActive(false);
}

void TutorialAdv::SetArrow(const ScenarioCommand& command) {
  Arrows()->SetActive(true);
  direction = command.m_textList.size() == 1 ? command.Arg(0) : "";
  for (std::size_t i = 0; i < tutorialArrow.size(); ++i) tutorialArrow[i]->SetActive(kDirections[i] == direction);
  PlaceArrow();
}

void TutorialAdv::PlaceArrow() {
  Vec3 place = unMask->GetObject().LocalPosition();
  const Vec2 hole = unMask->size;
  if (direction == "UP") place.y -= hole.y - correction;
  if (direction == "DOWN") place.y += hole.y - correction;
  if (direction == "RIGHT") place.x -= hole.x - correction;
  if (direction == "LEFT") place.x += hole.x - correction - kLeftArrowShift;
  Arrows()->SetLocalPosition(place);
}

// A popup may still be settling, and the window may change its shape.
void TutorialAdv::OnLateUpdate() {
  if (!unMask->GetObject().ActiveInTree()) return;
  if (const std::optional<Vec3> place = advEvent->FocusPosition()) unMask->GetObject().SetLocalPosition(*place);
  PlaceArrow();
}

void TutorialAdv::SetBoostIcon(bool shown) {
  const Ref<Object> timer = TutorialPlaces::BoostTimer();
  timer->SetActive(shown);
  timer->Get<Animator>()->speed = 0;
  timer->Get<Text>("Text")->text = "00:01:00";
  timer->Child("../Boostable")->SetActive(false);  // it stands in the timer's place
}

// ---- skipping -------------------------------------------------------------------------------------------------------

void TutorialAdv::PopUpTutorialSkip() {
  StopTasks("Camera");
  const Ref<Canvas> canvas = Get<Canvas>("BgBackCanvas");
  canvas->camera = FindTagged("UI_MainCamera")->Get<Camera>();
  canvas->order = kOverHeader;
  PopUpManager::OpenPopUp<TutorialSkip>(PopUpManager::PopUpType::TutorialSkip)->SetTutorialManager(TutorialManager);
}

void TutorialAdv::DeleteCanvasCamera(Ref<Object> popupObject) {
  const auto giveBack = [this] {
    const Ref<Canvas> canvas = Get<Canvas>("BgBackCanvas");
    canvas->camera = {};
    canvas->order = kOverPopups;
  };
  StartTask(WaitActiveObj(popupObject, {this, giveBack}), "Camera");
}

// Until it is no longer shown.
Task TutorialAdv::WaitActiveObj(Ref<Object> object, Callback<void()> onDone) {
  co_await UntilHidden(object);
  onDone();
}
