#pragma once
#include "app/engine.h"

// Also notices a long press.
class ButtonExtention : public Button {
 public:
  FIELDS(onPointerDown, onLongPress, endLongPress, longPressIntervalSeconds, longPressLimitDiff, isEnabledLongPress)
  Event<void()> onPointerDown;
  Event<void()> onLongPress, endLongPress;  // once after that time; when it is released afterwards
  float longPressIntervalSeconds = 1, longPressLimitDiff = 2000;  // the finger may move so far
  bool isEnabledLongPress = true;

  // Ready for another one while it is still held.
  void ResetEvent();

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void EndPress();
  float pressingSeconds_ = 0;
  Vec2 pressedAt_;
  bool isPressing_ = false;
};
