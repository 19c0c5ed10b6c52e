// A character: picked up, carried and dropped, perhaps on another one.
#include <algorithm>

#include "assets/resource_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"

using Action = Common::ActionState;
using Common::SpineManager;
using Common::TouchState;
namespace Motions = Common::ConstantAnimation;

namespace {
constexpr float kLiftSeconds = 1 / 6.f, kFallSeconds = 1 / 3.f;
constexpr Vec3 kLift{0, 0, 1};
constexpr Vec3 kIntoCell{.25f, 0, .25f};  // from a cell's corner to where one stands on it
constexpr float kStepAway = .3f;          // units a second

Ref<SpineManager> Stage() { return SpineManager::instance(); }

void HideMarks() {
  Stage()->quad->SetActive(false);
  MyRoomUtility::HideGrids();
}
}  // namespace

Task MyRoomUnit::Hold() {
  isHold = true;
  holdUpPrevPos = Place();
  currentGridInfo = {};
  onUnit = {};
  StopTasks("_Crash");
  ResetDecoAnimationData();
  HideBalloon();
  ReleasePartner();
  ReleaseDecoration();
  agent->priority = kPriorityHeld;
  SpineManager::SwitchFloorGrid(true);
  Stop();
  agent->SetEnabled(false);
  co_await NextFrame();

  holdTime = 0;
  PlayAnimation(Action::Hold);
  isCheckFloor = true;
  CheckFloor();
}

void MyRoomUnit::CheckFloor() {
  ReadCell(SpineManager::GetUnitGridPosision(Vec2(Stage()->Camera->ToScreen(holdUpPrevPos)), this));
}

void MyRoomUnit::UpdateCheckFloor() {
  if (!isCheckFloor) return;
  const Vec2 finger = Stage()->Camera->ToFloor(Pointer::Position());
  GetObject().SetPosition(Lerp(Place(), Vec3{finger.x, 0, finger.y}, holdTime));
  spineGameObject->SetLocalPosition(defaultSpinePosition + kLift * Eased(Ease::easeInCubic, holdTime));
  ReadCell(SpineManager::GetUnitGridPosision(Pointer::Position(), this));
  holdTime = std::min(1.f, holdTime + Clock::delta / kLiftSeconds);
}

// Off the grid the last cell stays.
void MyRoomUnit::ReadCell(Common::GridInfo cell) {
  if (!cell.onGrid) return;
  // The grid reaches further than anybody may walk: who was put down out there would never come back.
  const Vec3 place = cell.posi + kIntoCell;
  Path way;
  if (Floor::FindPath({holdUpPrevPos.x, holdUpPrevPos.z}, {place.x, place.z}, agent->radius, way) ==
      PathStatus::invalid)
    cell.onOther = true;

  currentGridInfo = cell;
  onUnit = cell.onUnit;
  Ref<Object> marker = Stage()->quad;
  marker->SetActive(true);
  marker->SetLocalPosition(cell.posi);
  marker->Get<MeshRenderer>()->picture =
      ResourceManager::GetResource<Picture>(cell.onOther ? "Images/Other/GridOut" : "Images/Other/GridSafe");
}

Vec3 MyRoomUnit::DropPlace() const {
  return currentGridInfo.onGrid && !currentGridInfo.onOther ? currentGridInfo.posi + kIntoCell : holdUpPrevPos;
}

Task MyRoomUnit::HoldUp() {
  isCheckFloor = false;
  Stage()->SetTouchState(TouchState::Land);
  ActionState = Action::HoldUp;
  StopTasks("Hold");
  HideMarks();

  PlayAnimation(Motions::Jump);
  const Vec3 from = Place(), figureFrom = spineGameObject->LocalPosition();
  for (float fallen = 0; fallen < 1;) {
    co_await NextFrame();
    fallen = std::min(1.f, fallen + Clock::delta / kFallSeconds);
    const float eased = Eased(Ease::easeInCubic, fallen);
    GetObject().SetPosition(Lerp(from, DropPlace(), eased));
    spineGameObject->SetLocalPosition(Lerp(figureFrom, defaultSpinePosition, eased));
  }

  if (onUnit && !currentGridInfo.onOther) {
    RotUpdate(onUnit->Place());
    onUnit->Crash(this);
    co_await UntilPlayed(Motions::Hit);
  } else {
    co_await UntilPlayed(Motions::Land);
  }
  if (onUnit) co_await UntilPlayed(Motions::Up);
  agent->priority = kPriorityUsual;
  agent->SetEnabled(true);
  if (onUnit) co_await StepAway(onUnit, 1);
  isHold = false;
  NextAction();
  Stage()->SetTouchState(TouchState::Wait);
}

void MyRoomUnit::Crash(Ref<MyRoomUnit> fromUnit) {
  StopTasks("_Crash");
  ItrCoroutine(_Crash(fromUnit), "_Crash");
}

// A tap or a hold ends it.
Task MyRoomUnit::_Crash(Ref<MyRoomUnit> fromUnit) {
  ResetDecoAnimationData();
  ReleasePartner();
  agent->priority = kPriorityFallen;
  Stop();
  agent->SetEnabled(false);
  co_await NextFrame();

  RotUpdate(fromUnit->Place());
  co_await UntilPlayed(Motions::Hit);
  co_await UntilPlayed(Motions::Up);
  co_await StepAway(fromUnit, 2);
  agent->SetEnabled(true);
  NextAction();
}

Task MyRoomUnit::StepAway(Ref<MyRoomUnit> from, float seconds) {
  PlayAnimation(Motions::Walk);
  for (float passed = 0; passed < seconds && from; passed += Clock::delta) {
    const Vec3 away = Place() - from->Place();
    const Vec3 heading = Length(away) > .001f ? away * (1 / Length(away)) : Vec3{1, 0, 0};
    // It looks ahead, so as not to back off the floor or into a piece.
    Path way;
    if (FindPath(Place() + heading * .6f, way) == PathStatus::complete)
      GetObject().SetPosition(Place() + heading * (kStepAway * Clock::delta));
    co_await NextFrame();
  }
  PlayAnimation(Motions::Wait);
}

void MyRoomUnit::CancelHold() {
  if (!isHold) return;
  isHold = isCheckFloor = inPress = false;
  StopTasks("Hold");
  StopTasks("HoldUp");
  GetObject().SetPosition(DropPlace());
  spineGameObject->SetLocalPosition(defaultSpinePosition);
  agent->SetEnabled(true);
  Stage()->quad->SetActive(false);
  NextAction();
  Stage()->SetTouchState(TouchState::Wait);
}
