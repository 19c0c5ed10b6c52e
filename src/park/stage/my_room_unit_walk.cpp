// A character: where it walks, which way it looks, and what it does when it bumps into another.
#include <fmt/format.h>
#include <cmath>

#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"

using Action = Common::ActionState;
using Common::Direction;

namespace {
constexpr float kSight = 3;         // a goal is dropped when somebody stands this near in its direction
constexpr float kTalkDistance = 2;  // between two who talk
constexpr int kWalkLimit = 500;     // frames
constexpr Vec2 kBody{.8f, 1.5f};    // who stands nearer than this, across and in depth, hides the other

Vec2 Flat(Vec3 point) { return {point.x, point.z}; }
}  // namespace

Vec3 MyRoomUnit::Place() const { return GetObject().Position(); }

PathStatus MyRoomUnit::FindPath(Vec3 goal, Path& way) const {
  return Floor::FindPath(Flat(Place()), Flat(goal), agent->radius, way);
}

void MyRoomUnit::StepOffPieces() {
  Path way;
  if (!agent || FindPath(Place(), way) == PathStatus::invalid || way.empty()) return;
  GetObject().SetPosition({way.back().x, 0, way.back().y});
}

void MyRoomUnit::Halt() {
  agent->stopped = true;
  agent->ClearPath();
}

Vec3 MyRoomUnit::GetRandomGoalPoint() { return {Random::LookFloat(-5, 5), 0, Random::LookFloat(-2, 2)}; }

Task MyRoomUnit::Walk() {
  co_await NextFrame();
  if (!agent->Enabled()) co_return;
  if (distPartnerUnit) {
    co_await WalkToPartner();
    co_return;
  }

  const bool isRandom = Random::LookInt(0, 2) == 0;
  int patience = 60;  // frames in which it looks for a free way to a spot where all can be seen
  Path way;
  for (;;) {
    const Vec3 step = isRandom ? GetRandomGoalPoint() : Common::SpineManager::GetVacantPlacePos(this);
    const bool blocked = bool(Floor::Along(Flat(Place()), Flat(step), kSight, Layer::Unit).object);
    const bool anyGoalWillDo = --patience < 0;  // who stands beside one that stays may have no other
    if (FindPath(Place() + step, way) != PathStatus::invalid && (anyGoalWillDo || (!blocked && IsInView(way)))) break;
    PlayAnimation(Action::Wait);  // it must not tread on the spot while it looks for a goal
    co_await NextFrame();
  }
  co_await ItrCoroutine(_Walk(std::move(way)), "_Walk");
  co_await NextFrame();
  if (!distPartnerUnit) NextAction();
}

Vec2 MyRoomUnit::Destination() const { return agent->Remaining() > 0 ? destination : Flat(Place()); }

// At the end of that way it stands neither in front of another hero nor behind one.
bool MyRoomUnit::IsInView(const Path& way) const {
  const Vec2 goal = way.empty() ? Flat(Place()) : way.back();
  return std::ranges::none_of(Common::SpineManager::UnitList(), [&](Ref<MyRoomUnit> other) {
    const Vec2 apart = other->Destination() - goal;
    return other != this && std::abs(apart.x) < kBody.x && std::abs(apart.y) < kBody.y;
  });
}

Task MyRoomUnit::WalkToPartner() {
  Vec3 beside = distPartnerUnit->Place();
  beside.x += Place().x > beside.x ? kTalkDistance : -kTalkDistance;
  Path way;
  if (FindPath(beside, way) != PathStatus::complete) {
    ReleasePartner();
    NextAction();
    co_return;
  }
  co_await ItrCoroutine(_Walk(std::move(way)), "_Walk");
  co_await NextFrame();
}

// Along a path. When it gives up it draws a new action, which also ends whoever waits for it.
Task MyRoomUnit::_Walk(Path way) {
  destination = way.empty() ? Flat(Place()) : way.back();
  agent->SetPath(std::move(way));
  agent->stopped = false;
  prevPositionX = Place().x;
  PlayAnimation(Action::Walk);

  int waitAnimation = 0;  // frames in which it has moved without its legs
  for (int frame = 0; agent->Enabled(); ++frame) {
    if (frame == kWalkLimit) {
      Log::Debug(fmt::format("歩く時間の上限を超えたのでキャンセル : UnitId = {}", UnitInfo.UnitId));
      break;
    }
    const Vec2 velocity = agent->Velocity();
    const float pace = velocity.x * velocity.x + velocity.y * velocity.y;
    if (pace > .1f && !IsAnimationStarted(Common::ConstantAnimation::Walk) && ++waitAnimation > 10) {
      waitAnimation = 0;
      PlayAnimation(Action::Walk);
    }
    // In its first frame it has no speed yet.
    if (pace < .02f && frame > 0) {
      waitAnimation = 0;
      PlayAnimation(Action::Wait);
    }
    if (std::abs(velocity.x) > .2f) RotUpdate();
    if (agent->Remaining() <= agent->stoppingDistance) {
      Halt();
      if (!isHold) PlayAnimation(Action::Wait);
      co_return;
    }
    co_await NextFrame();
  }
  ResetUnitState();
  ReleasePartner();
  NextAction();
}

void MyRoomUnit::RotUpdate() {
  if (std::abs(diff) > .1f) {
    const bool drawnLookingLeft = type == SD_TYPE::WORK || type == SD_TYPE::GUEST;
    Face((diff < 0) != drawnLookingLeft ? Direction::Left : Direction::Right);
    diff = 0;
  }
  diff += prevPositionX - Place().x;
  prevPositionX = Place().x;
}

void MyRoomUnit::RotUpdate(Vec3 targetPoint) { Face(targetPoint.x > Place().x ? Direction::Left : Direction::Right); }

void MyRoomUnit::Face(Direction next) {
  direction = next;
  spineGameObject->SetLocalRotation(next == Direction::Left ? Vec3{90, 0, 0} : Vec3{270, 180, 0});
}

// Whoever idles there makes way; who lies on the floor cannot.
void MyRoomUnit::OnContact(Ref<FloorBox> box) {
  Ref<MyRoomUnit> other = box->Get<MyRoomUnit>();
  if (!other || !other->agent || !other->agent->Enabled()) return;
  const Action doing = other->ActionState;
  if (doing == Action::Wait || doing == Action::Wave || doing == Action::Unique) other->Begin(Action::Walk);
}
