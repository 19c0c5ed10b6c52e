// The stage: what a press means.
#include <fmt/format.h>
#include <algorithm>

#include "app/device.h"
#include "app/texts.h"
#include "events/area/event_area_ui_manager.h"
#include "net/error_pop_up_manager.h"
#include "park/room/deco_decoration_manager.h"
#include "park/room/my_room_scene.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"

namespace Common {
namespace {
// A press on a character becomes a hold beyond either of these.
constexpr float kHoldPixels = 1, kHoldSeconds = .1f;

// An event character is named by its id and the first three characters of its figure.
constexpr std::size_t kIdDigits = 6;
constexpr std::string_view kBonusFigure = "099";

Ref<Deco::Decoration> SelectedPiece() {
  Ref<Deco::DecorationManager> room = Deco::DecorationManager::instance();
  return room ? room->selectedDecoration : Ref<Deco::Decoration>();
}

bool IsUnit(Ref<Object> object) { return object && object->layer == Layer::Unit; }

void LogAction(const MyRoomUnit& unit) {
  Log::Debug(fmt::format("##### target.ActionState = {}", ToText(unit.ActionState)));
}
}  // namespace

bool SpineManager::PopUpEnabled() const {
  if (std::ranges::any_of(popups, [](Ref<Object> popup) { return popup && popup->Active(); })) return true;
  return PopUpManager::instance() && PopUpManager::GetOpenPopUpCount() > 0;
}

Ref<Object> SpineManager::PressedObject() const {
  const auto hits = Floor::Under(Camera->ToFloor(Pointer::Position()));
  if (hits.empty()) return {};
  // What floats over a character belongs to it.
  Ref<MyRoomUnit> unit = hits.front().object->GetAbove<MyRoomUnit>();
  return unit ? Ref<Object>(unit->GetObject()) : hits.front().object;
}

bool SpineManager::IsTouchUnit() const { return IsUnit(PressedObject()); }

bool SpineManager::IsObjectTouch(std::optional<Layer> layer) {
  if (!layer) return Pointer::OverUi();
  return std::ranges::any_of(Pointer::Hits(Pointer::Position()), [layer](const Pointer::Hit& hit) {
    Log::Debug("UIオブジェクト名" + hit.object->name);
    return hit.layer == *layer;
  });
}

void SpineManager::SetTouchState(Common::TouchState next) {
  Log::Debug(fmt::format("##### SetTouchState() {} -> {}", ToText(TouchState), ToText(next)));
  TouchState = next;
}

void SpineManager::OnUpdate() {
  if (isFriendRoom || (myRoomScene && myRoomScene->IsLoginBonusActive())) return;
  if (TouchState == Common::TouchState::Land) return;
  if (Pointer::Pressed() && !OnPress()) return;

  if (Pointer::Held()) pressedTime += Clock::delta;
  if (Pointer::Released()) OnRelease();

  if (!target) return;
  if (Pointer::Held()) CarryTarget();
  if (Pointer::Released()) DropTarget();
}

// False, like the next two, when nothing more shall happen in this frame.
bool SpineManager::OnPress() {
  // A release that came while a character was landing went unseen: each press begins afresh.
  pressedTime = 0;
  isUiTouchDown = IsObjectTouch(Layer::UI) || (PopUpManager::instance() && PopUpManager::isExistOpenPopup()) ||
                  ErrorPopUpManager::IsOpenPopup();

  Ref<Object> pressed = PressedObject();
  if (pressed && pressed->layer == Layer::Spine && !isUiTouchDown) PressEventCharacter(pressed);
  return IsUnit(pressed) ? PressUnit(pressed->Get<MyRoomUnit>()) : PressStage(bool(pressed));
}

bool SpineManager::PressUnit(Ref<MyRoomUnit> unit) {
  if (isUiTouchDown || PopUpEnabled() || *IsDontTouch) return false;
  if (TakeGift(unit)) return false;
  // Only now: a refused press must not become a hold because an earlier tap has left the state at HoldWait.
  target = unit;
  SetTouchState(Common::TouchState::HoldWait);
  target->touchDownPos = Pointer::Position();
  target->OnClick();
  return true;
}

// False when the character carries none.
bool SpineManager::TakeGift(Ref<MyRoomUnit> unit) {
  if (unit->type != MyRoomUnit::SD_TYPE::ATTRACTION || !unit->isShortTime) return false;
  timeShortCutAction();
  unit->isShortTime = false;
  return true;
}

// A balloon is a widget, which the stage leaves to itself: a tap on it counts for who stands below.
void SpineManager::PressBalloon(Ref<MyRoomUnit> unit) {
  if (!unit || PopUpEnabled()) return;
  if (unit->GetObject().layer == Layer::Spine)
    PressEventCharacter(unit->GetObject());
  else if (unit->type == MyRoomUnit::SD_TYPE::WORK)
    requestTapped(unit == SpotOf(kImportantGuest).guest ? kImportantGuest : kWorkGuest);
  else if (!*IsDontTouch)
    TakeGift(unit);
}

bool SpineManager::PressStage(bool onSomething) {
  Ref<Deco::Decoration> piece = SelectedPiece();
  if (MyRoomSceneStateManager::InMoveDecoMode()) {
    if (piece && !IsObjectTouch()) piece->DirectMove(Pointer::Position());
    return true;
  }
  if (!onSomething && MyRoomSceneStateManager::InEditDecoMode()) {
    if (piece && !IsObjectTouch()) {
      Log::Debug("エディット中に何も選択しなかったのでキャンセル");
      piece->Cancel();
      Deco::DecorationManager::EditTop();
    }
    return true;
  }
  if (Utility::Device::CheckDeviceAspect()) return true;  // a wide screen shows the whole stage
  // What began on a widget moves nothing; the next press begins afresh.
  SetTouchState(isUiTouchDown ? Common::TouchState::Wait : Common::TouchState::MoveCamera);
  return !isUiTouchDown;
}

void SpineManager::PressEventCharacter(Ref<Object> character) {
  const std::string& name = character->name;
  if (!EventUI || name.size() < kIdDigits + kBonusFigure.size()) return;
  if (name.substr(kIdDigits, kBonusFigure.size()) == kBonusFigure) {
    EventUI->OnSelectBonusCharactor(character->Get<MyRoomUnit>());
    return;
  }
  if (const auto id = ToNumber<std::int64_t>(name.substr(0, kIdDigits))) EventUI->OnSelectExchangeCharactor(*id);
}

void SpineManager::OnRelease() {
  Ref<Object> pressed = PressedObject();
  if (pressedTime <= holdDuration && SelectedPiece() && !pressed) MyRoomSceneStateManager::UnsetMovingDecoFlag();
  const bool tappedStage = !IsUnit(pressed) && pressedTime < holdDuration && !isUiTouchDown;
  isUiTouchDown = false;
  pressedTime = 0;
  if (tappedStage && myRoomScene && !myRoomScene->DisplayUIFlg()) myRoomScene->OnDisplayOn();
}

void SpineManager::CarryTarget() {
  if (PopUpEnabled()) return;
  if (TouchState == Common::TouchState::HoldWait) {
    if (IsObjectTouch(Layer::UI)) return;
    if (Distance(Pointer::Position(), target->touchDownPos) > kHoldPixels || pressedTime > kHoldSeconds) {
      SetTouchState(Common::TouchState::HoldUnit);
      LogAction(*target);
      target->ActionState = ActionState::Hold;
      target->inPress = true;
      target->StartTask(target->Hold(), "Hold");
    }
  }
  target->UpdateCheckFloor();
}

void SpineManager::DropTarget() {
  Ref<MyRoomUnit> unit = std::exchange(target, {});
  if (!std::exchange(unit->inPress, false)) return;
  LogAction(*unit);
  unit->StartTask(unit->HoldUp(), "HoldUp");
}
}  // namespace Common
