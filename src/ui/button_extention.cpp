#include "ui/button_extention.h"

#include "engine/ui/finger_scale.h"

REGISTER(ButtonExtention, Button, ResetEvent)

void ButtonExtention::OnCreate() {
  pressed.Add({this, [this] {
    if (!isPressing_) {
      isEnabledLongPress = true;
      pressingSeconds_ = 0;  // it has counted since the last release
    }
    isPressing_ = true;
    pressedAt_ = Pointer::Position();
    onPointerDown();
  }});
}

void ButtonExtention::OnUpdate() {
  if (isEnabledLongPress) {
    // A button that its own click has hidden has missed the release.
    if (Pointer::Released() || (isPressing_ && !Pointer::Held())) EndPress();
    pressingSeconds_ += Clock::delta;
    const Vec2 way = (Pointer::Position() - pressedAt_) * (1 / FingerScale());
    if (way.x * way.x + way.y * way.y > longPressLimitDiff) EndPress();
  }
  if (isPressing_ && isEnabledLongPress && pressingSeconds_ >= longPressIntervalSeconds) {
    onLongPress();
    isPressing_ = false;
    pressingSeconds_ = 0;
  }
}

void ButtonExtention::EndPress() {
  pressingSeconds_ = 0;
  isEnabledLongPress = isPressing_ = false;
  endLongPress();
}

void ButtonExtention::ResetEvent() {
  pressingSeconds_ = 0;
  isEnabledLongPress = true;
  isPressing_ = false;
}
