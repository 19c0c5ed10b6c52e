// A character: how it finds a partner, and what the two say to each other.
#include <fmt/format.h>

#include "net/api_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"

using Action = Common::ActionState;
using Common::SpineManager;
namespace Motions = Common::ConstantAnimation;

namespace {
// A chat without words: what the one who began it does, and what the other answers.
constexpr const char* ServeAnimationStates[] = {Motions::Wave, Motions::Nod, Motions::Talk, Motions::Joy};
constexpr const char* ReceiveAnimationStates[] = {Motions::Wave, Motions::Talk, Motions::Nod, Motions::Joy};

constexpr float kLeftmostForBalloon = -2.4f;  // of a speaker who has room for the balloon to its left

// Only one talk runs on a stage at a time.
bool SomebodyTalks() { return SpineManager::instance()->GetMiniAdvCount() > 0; }

// "4/9".
std::string GetUserBirthday() {
  const auto* profile = OwnProfile();
  return profile ? profile->birthday.Format("M/d") : "";
}

Action WaitOrWalk() { return Random::LookInt(0, 2) == 0 ? Action::Wait : Action::Walk; }
}  // namespace

// ---- finding a partner ----------------------------------------------------------------------------------------------
Task MyRoomUnit::SearchPartner() {
  const bool isScenario = ActionState != Action::SearchMiniTalkPartner;
  agent->priority = kPriorityTalking;
  petitAdv = isScenario && !SomebodyTalks() ? ChooseScenario() : nullptr;
  Ref<MyRoomUnit> partner = FindPartner();
  if (petitAdv && !partner) {
    ItrCoroutine(ExecuteMiniAdv(), "ExecuteMiniAdv");
    co_return;
  }
  if (!partner || SomebodyTalks() || (isScenario && !partner->AcceptsScenario())) {
    co_await NextFrame();
    GiveUpSearch();
    co_return;
  }
  if (partner->UnitInfo.UnitType == Common::UnitType::Guest) {
    NextAction();
    co_return;
  }

  distPartnerUnit = partner;
  partner->srcPartnerUnit = this;
  partner->ResetUnitState();
  partner->agent->priority = kPriorityTalking;
  partner->Begin(isScenario ? Action::MiniWait : Action::MiniTalk);
  co_await ItrCoroutine(Walk(), "Walk");

  const char* talk = isScenario ? "ExecuteMiniAdv" : "ExecuteServeAnimations";
  Log::Debug(fmt::format("{} {}", talk, GetObject().name));
  if (SomebodyTalks() || !distPartnerUnit)
    GiveUpSearch();
  else
    ItrCoroutine(isScenario ? ExecuteMiniAdv() : ExecuteServeAnimations(), talk);
}

DB::Model::PetitAdv* MyRoomUnit::ChooseScenario() const {
  if (ActionState == Action::MiniStartAdv)
    return DB::Model::PetitAdv::GetStartAdvListByUnitId(UnitInfo.UnitId, GetUserBirthday(), int(type));
  std::vector<std::int64_t> present;
  for (auto& unit : SpineManager::UnitList()) present.push_back(unit->UnitInfo.UnitId);
  return DB::Model::PetitAdv::GetAdvListByUnitId(UnitInfo.UnitId, present, int(type));
}

// For a chat the first who idles, for a scenario the one that it names.
Ref<MyRoomUnit> MyRoomUnit::FindPartner() const {
  for (auto& unit : SpineManager::UnitList()) {
    const std::int32_t hero = unit->UnitInfo.UnitId;
    if (hero == UnitInfo.UnitId) continue;
    const bool idles = unit->ActionState == Action::Wait && unit->agent->Enabled() && !unit->isShortTime;
    if (ActionState == Action::SearchMiniTalkPartner ? idles : petitAdv && hero == petitAdv->target_unit_id)
      return unit;
  }
  return {};
}

bool MyRoomUnit::AcceptsScenario() const {
  Log::Debug(fmt::format("パートナーの状態：{}", ToText(ActionState)));
  // Who has called a partner of its own would leave that one standing; who has fallen must get up first.
  if (isShortTime || distPartnerUnit || !agent->Enabled()) return false;
  for (Action busy : {Action::Wave, Action::Unique, Action::SearchMiniTalkPartner, Action::MiniWait, Action::MiniTalk,
                      Action::Hold, Action::HoldUp, Action::Land, Action::Amazed})
    if (ActionState == busy) return false;
  return true;
}

void MyRoomUnit::GiveUpSearch() {
  ReleasePartner();
  reservedNextState = Action::Wait;
  NextAction();
}

void MyRoomUnit::ReleasePartner(Action partnerNextState) {
  if (Ref<MyRoomUnit> caller = std::exchange(srcPartnerUnit, {})) {
    caller->agent->priority = kPriorityUsual;
    caller->ExeNextAction();
    caller->ReleasePartner();
  }
  if (Ref<MyRoomUnit> partner = std::exchange(distPartnerUnit, {})) {
    partner->srcPartnerUnit = {};
    partner->agent->priority = kPriorityUsual;
    if (partnerNextState == Action::None) {
      partner->ExeNextAction();
    } else {
      partner->reservedNextState = Action::None;
      partner->Begin(partnerNextState);
    }
  }
  if (std::exchange(isTalking, false)) SpineManager::instance()->SubMiniAdvCount();
}

// ---- the talk -------------------------------------------------------------------------------------------------------
void MyRoomUnit::BeginTalk() {
  SpineManager::instance()->AddMiniAdvCount();
  isTalking = true;
  if (!distPartnerUnit) return;
  RotUpdate(distPartnerUnit->Place());
  distPartnerUnit->RotUpdate(Place());
}

bool MyRoomUnit::IsPairHeld() const { return isHold || (distPartnerUnit && distPartnerUnit->isHold); }

Task MyRoomUnit::ExecuteServeAnimations() {
  Log::Debug("ExecuteServeAnimations() START");
  BeginTalk();
  Ref<MyRoomUnit> partner = distPartnerUnit;
  for (std::size_t i = 0; i < std::size(ServeAnimationStates) && !IsPairHeld(); ++i) {
    PlayAnimation(ServeAnimationStates[i]);
    partner->PlayAnimation(ReceiveAnimationStates[i]);
    while (!FinishAnimatinon() || !partner->FinishAnimatinon()) co_await NextFrame();
  }
  Log::Debug("Finish ExecuteServeAnimations" + GetObject().name);
  Log::Debug("ExecuteServeAnimations() END");
  co_await NextFrame();
  ReleasePartner(WaitOrWalk());
  reservedNextState = Action::None;
  Begin(WaitOrWalk());
}

Task MyRoomUnit::ExecuteMiniAdv() {
  Log::Debug("ExecuteMiniAdv() START");
  BeginTalk();
  agent->priority = kPriorityTalking;
  Log::Debug(fmt::format("Start ExecuteMiniAdv ============================= <<<<<<<<{}", petitAdv->id));
  for (std::size_t line = 0; line < petitAdv->talk_json.size() && !IsPairHeld(); ++line) {
    co_await ItrCoroutine(ShowLine(line), "ShowText");
    co_await NextFrame();
  }
  Log::Debug("Finish ExecuteMiniAdv ============================= >>>>>>>>>>>>>");
  co_await NextFrame();
  co_await Until([this] { return FinishAnimatinon() || IsPairHeld(); });
  Log::Debug("ExecuteMiniAdv() END");
  ReleasePartner();
  NextAction();
}

Task MyRoomUnit::ShowLine(std::size_t number) {
  const DB::Model::PetitAdv::AdvInfo line = petitAdv->talk_json[number];
  Ref<MyRoomUnit> speaker = this, listener = distPartnerUnit;
  if (!line.isFromUnit() && listener) std::swap(speaker, listener);  // without a partner it says that one's lines too
  speaker->PlayAnimation(Motions::Talk);
  if (listener) StartTask(FinishAndWait(listener), "FinishAndWait");
  co_await Say(speaker, Common::SerifType::Normal, line.c, !line.s.empty());
}

Task MyRoomUnit::ShowText(MiniAdvInfo line) {
  const bool serves = !line.ServeText.empty();
  PlayAnimation(line.ServeAnimation);
  if (distPartnerUnit) distPartnerUnit->PlayAnimation(line.ReceiveAnimation);
  Ref<MyRoomUnit> speaker = serves || !distPartnerUnit ? Ref<MyRoomUnit>(this) : distPartnerUnit;
  co_await Say(speaker, line.SerifType, serves ? line.ServeText : line.ReceiveText, line.VoiceEnabled);
}

// The balloon hangs between the two, nearer to the speaker, and goes however the line ends.
Task MyRoomUnit::Say(Ref<MyRoomUnit> speaker, Common::SerifType style, std::string text, bool voiced) {
  const Vec3 middle = distPartnerUnit ? Lerp(Place(), distPartnerUnit->Place(), .5f) : Place();
  // Alone it has the balloon to its left, whichever way it looks, unless there is no room.
  const bool toTheRight = distPartnerUnit ? speaker->Place().x > middle.x : middle.x < kLeftmostForBalloon;
  const Vec3 anchor = middle + Vec3{toTheRight ? .5f : -.5f, 0, 1.5f};
  const Common::Direction alone = toTheRight ? Common::Direction::Left : Common::Direction::Right;
  std::optional<Callback<void()>> voice;
  if (voiced) voice = Callback<void()>{this, &MyRoomUnit::OnClickVoiceButton};
  balloon->Open(anchor, distPartnerUnit ? speaker->direction : alone, style, text, voice);
  isShowText = true;
  Finally close([this] { HideBalloon(); });
  co_await balloon->Type();
}

void MyRoomUnit::HideBalloon() {
  if (std::exchange(isShowText, false) && balloon) balloon->Close();
}

Task MyRoomUnit::FinishAndWait(Ref<MyRoomUnit> listener) {
  co_await listener->UntilPlayed(Motions::Nod);
  if (listener->IsAnimationStarted(Motions::Nod)) listener->PlayAnimation(Motions::Wait);
}

void MyRoomUnit::OnClickVoiceButton() {
  if (petitAdv && !petitAdv->talk_json.empty()) petitAdv->talk_json.front().PlayVoice();
}
