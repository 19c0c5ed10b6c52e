#pragma once
// Buttons, toggles and sliders.
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"

namespace engine {
class Button : public Component, public PointerTaker {
 public:
  FIELDS(interactable, normalState, pressedState, disabledState, clicked, pressed, released, entered, left)
  bool interactable = true;
  std::string normalState = "Default", pressedState = "Down", disabledState = "Up";       // played on the animator of its object
  Event<void()> clicked, pressed, released, entered, left;
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;
 protected:
  void OnEnable() override; void OnLateUpdate() override; void OnDisable() override;
 private:
  void ShowState();
  bool held_ = false; signed char shown_ = 0;                // the state that its animator shows: 0 normal, 1 pressed, 2 disabled
};
class Toggle : public Component, public PointerTaker {
 public:
  FIELDS(interactable, on, mark, changed)
  bool interactable = true, on = false; Ref<Object> mark;    // mark: shown while it is on
  Event<void(bool)> changed;                                 // also when code sets `on`: in the late update
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;
 protected:
  void OnCreate() override; void OnLateUpdate() override;
 private:
  bool last_ = false;
};
class Slider : public Component, public PointerTaker {       // upright when it is higher than wide
 public:
  FIELDS(interactable, value, low, high, whole, handle, bar, changed)
  bool interactable = true; float value = 0, low = 0, high = 1; bool whole = false; Ref<Rect> handle, bar;      // bar: the filled part
  Event<void(float)> changed;                                // also when code sets `value`: in the late update
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;
 protected:
  void OnCreate() override; void OnLateUpdate() override;
 private:
  void Show();
  float last_ = 0;
};
}  // namespace engine
