// A character: how it is set up, draws its actions and carries them out.
#include "park/stage/my_room_unit.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/scene_base.h"
#include "assets/audio_manager.h"
#include "park/room/my_room_scene.h"
#include "park/stage/spine_manager.h"

REGISTER(MyRoomUnit, Component)

using Action = Common::ActionState;
using Common::SpineManager;
namespace Motions = Common::ConstantAnimation;

namespace {
// How an action looks and sounds, and how readily others are let by meanwhile.
struct Manner {
  Action action;
  const char* motion = nullptr;
  std::optional<int> priority = {};  // none: it stays as it was
  const char* voice = nullptr;
};

constexpr Manner kManners[] = {
    {Action::Wait, Motions::Wait, 100},
    {Action::Walk, Motions::Walk, 90},
    {Action::Talk, Motions::Talk},
    {Action::Wave, Motions::Wave, 30},
    {Action::Unique, Motions::Unique, 30},
    {Action::Decomotion, nullptr, 60},
    {Action::SearchMiniTalkPartner, nullptr, 50},
    {Action::SearchMiniAdvPartner, nullptr, 40},
    {Action::MiniStartAdv, nullptr, 40},
    {Action::MiniWait, nullptr, 0},
    {Action::MiniTalk, nullptr, 0},
    {Action::Hold, Motions::Hold, 200, "VO_HERO_008"},
    {Action::HoldUp, Motions::HoldUp},
    {Action::Land, Motions::Land},
    {Action::Amazed, Motions::Amazed, {}, "VO_HERO_007"},
    {Action::Joy, Motions::Joy},
    {Action::UpSet, Motions::UpSet},
    {Action::Nod, Motions::Nod},
    {Action::Hit, Motions::Hit},
    {Action::Work, Motions::Work},
};

Manner MannerOf(Action action) {
  const auto* found = std::ranges::find(kManners, action, &Manner::action);
  return found != std::end(kManners) ? *found : Manner{action};
}

// From the search for a partner to the last word of the talk.
bool IsSearch(Action action) {
  return action == Action::SearchMiniTalkPartner || action == Action::SearchMiniAdvPartner ||
         action == Action::MiniStartAdv;
}

// The player still reads what has opened by itself: all stand in their row until the room can be seen.
bool IsRoomCovered() {
  Ref<SpineManager> stage = SpineManager::instance();
  return stage->myRoomScene && (stage->myRoomScene->IsLoginBonusActive() || stage->PopUpEnabled());
}

// What a reserved action may take the place of.
bool IsFreeChoice(Action action) {
  return action == Action::Wait || action == Action::Walk || action == Action::Wave || action == Action::Unique;
}
}  // namespace

std::string MyRoomUnit::FigurePath(const std::string& spineId) {
  return "Assets/AssetBundle/Spines/Units/MyRoom/" + spineId + "/spine.prefab";
}

// ---- set-up ---------------------------------------------------------------------------------------------------------
void MyRoomUnit::SetSpinrGameObject(Ref<Object> figure) { spineGameObject = figure; }

void MyRoomUnit::ShowUnit(CommonAreaUnitInfo info) {
  UnitInfo = std::move(info);
  defaultSpinePosition = spineGameObject->LocalPosition();
  prevPositionX = Place().x;
  balloon = SpineManager::instance()->balloon->Get<Common::TalkBalloon>();
  animator = GetObject().GetBelow<Animator>(WithHidden);
  agent = Get<Walker>();
  agent->radius = type == SD_TYPE::MY_ROOM ? .4f : .23f;
  Get<FloorBox>()->entered.Add({this, &MyRoomUnit::OnContact});
  BuildLotteries();
  if (type == SD_TYPE::WORK) return;  // it draws nothing until its request is done

  if (GetObject().ActiveInTree())
    StartTask(FirstAction(), "FirstAction");
  else
    beginsWhenShown = true;
  SpineManager::ShowSpineShadowColor(spineGameObject);
}

void MyRoomUnit::BuildLotteries() {
  ActionStateRate = Common::ActionLottery::Regular();
  StartActionStateRate = Common::ActionLottery::First();
  for (auto* lottery : {&ActionStateRate, &StartActionStateRate}) {
    if (type != SD_TYPE::MY_ROOM) lottery->Remove(Action::Decomotion);
    if (type == SD_TYPE::WORK || type == SD_TYPE::GUEST) {
      lottery->Remove(Action::SearchMiniAdvPartner);
      lottery->Remove(Action::MiniStartAdv);
    }
    if (UnitInfo.UnitType == Common::UnitType::Guest) lottery->Remove(Action::SearchMiniTalkPartner);
  }
}

void MyRoomUnit::OnEnable() {
  if (std::exchange(beginsWhenShown, false)) NextAction();
}

void MyRoomUnit::OnUpdate() {
  AnimeLoop();

  // A partner who was called and then forgotten goes on by itself.
  constexpr int patience = 500;  // frames
  if (ActionState != Action::MiniWait) return;
  if (srcPartnerUnit && IsSearch(srcPartnerUnit->ActionState)) return;
  if (++sameActionCount <= patience) return;
  Log::Debug(fmt::format("##### ForceNextAction : UnitId = {}", UnitInfo.UnitId));
  NextAction();
}

void MyRoomUnit::OnDestroy() {
  ResetDecoAnimationData();
  ReleaseDecoration();
}

// ---- drawing an action ----------------------------------------------------------------------------------------------
TaskHandle MyRoomUnit::ItrCoroutine(Task task, std::string_view name) {
  sameActionCount = 0;
  return StartTask(std::move(task), name);
}

void MyRoomUnit::Stop() {
  if (agent) Halt();
  for (const char* name : {"FirstAction", "_NextAction", "Walk", "_Walk", "SearchPartner", "ExecuteServeAnimations",
                           "ExecuteMiniAdv", "Decomotion", "FinishAndWait", "ShowText"})
    StopTasks(name);
}

void MyRoomUnit::Begin(Action action) {
  ActionState = action;
  ItrCoroutine(_NextAction(), "_NextAction");
}

void MyRoomUnit::BeginUnlessRepeated(Action action) {
  Stop();
  Log::Debug(ToText(action));
  Begin(action == ActionState ? Action::Wait : action);
}

Task MyRoomUnit::FirstAction() {
  PlayAnimation(Action::Wait);
  co_await Until([] { return *AppFw::SceneBase::isInitializeScene && !IsRoomCovered(); });
  co_await NextFrame();
  BeginUnlessRepeated(StartActionStateRate.Draw());
}

void MyRoomUnit::NextAction() { BeginUnlessRepeated(ActionStateRate.Draw()); }

void MyRoomUnit::NextActionForce() { NextAction(); }

// For a partner that is let go: it may draw what it did before.
void MyRoomUnit::ExeNextAction() {
  if (isHold) return;  // it draws when it has landed
  Stop();
  Begin(ActionStateRate.Draw());
}

void MyRoomUnit::Play() {
  agent->SetEnabled(true);
  Stop();
  isForceNextAction = true;
  Begin(ActionState);
}

// ---- carrying it out ------------------------------------------------------------------------------------------------
Task MyRoomUnit::_NextAction() {
  animator->speed = 1;
  ResetDecoAnimationData();
  if (isHold) co_return;
  co_await Until([this] { return !IsWorking(); });
  while (isShortTime) {
    PlayAnimation(Action::Wait);
    co_await NextFrame();
  }
  if (currentAnimName == Motions::Work) co_await Until([this] { return FinishAnimatinon(); });

  if (IsFreeChoice(ActionState) && reservedNextState != Action::None)
    ActionState = std::exchange(reservedNextState, Action::None);

  if (beginActionState != Action::Wait && ActionState != Action::Wait && !isForceNextAction) {
    agent->ClearPath();
    PlayAnimation(Action::Wait);
    co_await NextFrame();
    beginActionState = Action::Wait;
  } else {
    beginActionState = ActionState;
  }
  isForceNextAction = false;
  PlayAnimation(ActionState);
  co_await NextFrame();

  if (const auto priority = MannerOf(ActionState).priority) {
    auto actionOf = [](Ref<MyRoomUnit> unit) { return unit->ActionState; };
    agent->priority = *priority + int(std::ranges::count(SpineManager::UnitList(), ActionState, actionOf));
  }
  co_await CarryOut();
}

Task MyRoomUnit::CarryOut() {
  switch (ActionState) {
    case Action::Walk: ItrCoroutine(Walk(), "Walk"); co_return;
    case Action::Decomotion: ItrCoroutine(Decomotion(), "Decomotion"); co_return;
    case Action::SearchMiniTalkPartner:
    case Action::SearchMiniAdvPartner:
    case Action::MiniStartAdv: ItrCoroutine(SearchPartner(), "SearchPartner"); co_return;
    case Action::MiniWait: PlayAnimation(Action::Wait); co_return;
    case Action::MiniTalk:
    case Action::Hold:
    case Action::HoldUp: co_return;  // the partner or the finger leads
    case Action::Wait:
      if (!IsInView({})) {  // it steps aside
        co_await Seconds(.4f);
        Begin(Action::Walk);
        co_return;
      }
      co_await Seconds(Random::LookFloat(2, 5));
      break;
    default: co_await Until([this] { return FinishAnimatinon(); }); break;
  }
  co_await NextFrame();
  NextAction();
}

// ---- motions --------------------------------------------------------------------------------------------------------
void MyRoomUnit::PlayAnimation(Action action) {
  const Manner manner = MannerOf(action);
  if (!manner.motion) return;
  currentAnimName = manner.motion;
  PlayAnimation(currentAnimName);
  if (manner.voice) AudioManager::Play(fmt::format("VO_Hero_{}", UnitInfo.UnitId), manner.voice);
}

void MyRoomUnit::PlayAnimation(const std::string& motion) {
  // A loop goes on; a gesture that is asked for again is made again.
  const Clip* clip = animator->Playing();
  const bool again = clip && !clip->loop && IsAnimationStarted(motion);
  animator->Play(motion, 0, again ? 0 : Animator::keep);
}

// A guest repeats its motion for as long as it waits.
void MyRoomUnit::AnimeLoop() {
  if (!IsWorking() || !animator) return;
  const Clip* clip = animator->Playing();
  if (clip && !clip->loop && animator->Finished()) animator->Play(clip->name, 0, 0);
}

bool MyRoomUnit::IsWorking() const { return type == SD_TYPE::WORK && !isEndWork; }

bool MyRoomUnit::IsAnimationStarted(std::string_view motion) const { return animator->State().name == motion; }

bool MyRoomUnit::IsAnimationFinished(std::string_view motion) const {
  return !IsAnimationStarted(motion) || animator->State().time >= 1;
}

bool MyRoomUnit::FinishAnimatinon() const {
  if (IsWorking() || ActionState == Action::Hold || ActionState == Action::HoldUp) return false;
  return ActionState == Action::Wait || animator->State().time >= 1;
}

// Ends with the motion, or when another one takes its place.
Task MyRoomUnit::UntilPlayed(std::string motion) {
  PlayAnimation(motion);
  while (!IsAnimationFinished(motion)) co_await NextFrame();
}

void MyRoomUnit::StopAnimator() { animator->speed = 0; }

// ---- from outside ---------------------------------------------------------------------------------------------------
void MyRoomUnit::OnClick() {
  if (UnitInfo.UnitType != Common::UnitType::Hero) return;
  const bool inScenario = ActionState == Action::MiniStartAdv ||
                          (ActionState == Action::SearchMiniAdvPartner && distPartnerUnit) ||
                          (ActionState == Action::MiniWait && srcPartnerUnit &&
                           srcPartnerUnit->ActionState == Action::SearchMiniAdvPartner);
  if (inScenario) return;

  const bool tappedBefore = ActionState == Action::Wave || ActionState == Action::Amazed;
  ReleasePartner();  // first: a partner that lets go makes this one draw an action too
  StopTasks("_Crash");
  ActionState = tappedBefore ? Action::Amazed : Action::Wave;
  reservedNextState = Action::None;
  Play();
}

void MyRoomUnit::Hide() {
  CancelHold();
  balloon->Close();
  GetObject().SetActive(false);

  // Its tasks have ended without letting go.
  distPartnerUnit = srcPartnerUnit = {};
  if (std::exchange(isTalking, false)) SpineManager::instance()->SubMiniAdvCount();
  ResetDecoAnimationData();
}

void MyRoomUnit::Restart() {
  GetObject().SetActive(true);
  ActionState = Action::Walk;
  SpineManager::instance()->ResetMiniAdvCount();
  balloon->Close();
  Play();
}

void MyRoomUnit::SetWorkAniamtion() {
  Log::Debug("##### SetWorkAniamtion()");
  ReleasePartner();  // it may have begun a talk while its gift was being fetched
  Stop();
  Begin(Action::Work);
}

void MyRoomUnit::EndWork() {
  isEndWork = true;
  if (auto obstacle = Get<Obstacle>()) obstacle->SetEnabled(false);
  agent->SetEnabled(true);
  NextActionForce();
}

void MyRoomUnit::EntryBalloonIconObject(Ref<Object> icon) { _balloonIconObject = icon; }

void MyRoomUnit::SetActiveBalloonIconObject(bool shown) {
  if (_balloonIconObject) _balloonIconObject->SetActive(shown);
}
