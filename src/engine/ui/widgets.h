#pragma once
// Buttons, toggles and sliders.
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"

namespace engine {
// Fires `clicked` for a press and a release on it, and tells its animator how to look.
class Button : public Component, public PointerTaker {
 public:
  FIELDS(interactable, normalState, pressedState, disabledState, clicked, pressed, released, entered, left)
  bool interactable = true;

  // Played on the animator of its object.
  std::string normalState = "Default", pressedState = "Down", disabledState = "Up";

  Event<void()> clicked, pressed, released, entered, left;
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;

 private:
  void ShowState();

  enum class Look : signed char { Unknown, Normal, Pressed, Disabled };

  bool held_ = false;
  Look shown_ = Look::Normal;  // by its animator
};

// On or off; a tap switches it.
class Toggle : public Component, public PointerTaker {
 public:
  FIELDS(interactable, on, mark, changed)

  bool interactable = true, on = false;
  Ref<Object> mark;  // shown while it is on

  Event<void(bool)> changed;  // also when code sets `on`: in the late update
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  bool last_ = false;
};

// Upright when it is higher than wide.
class Slider : public Component, public PointerTaker {
 public:
  FIELDS(interactable, value, low, high, whole, handle, bar, changed)

  bool interactable = true;
  float value = 0, low = 0, high = 1;
  bool whole = false;
  Ref<Rect> handle;
  Ref<Rect> bar;  // the filled part

  Event<void(float)> changed;  // also when code sets `value`: in the late update
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  void Show();
  float last_ = 0;
};
}  // namespace engine
