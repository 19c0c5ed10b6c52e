#pragma once
// Content that is larger than its view.
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"

namespace engine {
// value: 0 left or bottom, 1 right or top; part: how much of all is seen.
class ScrollBar : public Component, public PointerTaker {
 public:
  FIELDS(value, part, handle, changed)
  float value = 0, part = 1;
  Ref<Rect> handle;
  Event<void(float)> changed;
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  friend class ScrollView;
  void Show();
  float last_ = 0, grip_ = 0;
  bool dragged_ = false;
};

// Lets the pointer drag and flick its content.
class ScrollView : public Component, public PointerTaker {
 public:
  MEMBER_ENUM(Movement, elastic, clamped, free)
  FIELDS(content, horizontal, vertical, movement, inertia, bar, changed)
  Ref<Rect> content;
  bool horizontal = false, vertical = true;
  Movement movement = Movement::elastic;
  bool inertia = true;
  Ref<ScrollBar> bar;
  Vec2 velocity;
  Event<void(Vec2)> changed;  // in the late update, when the position differs from the last one

  // x: 0 left, 1 right; y: 1 top, 0 bottom.
  Vec2 Position() const;

  void SetPosition(Vec2);
  void Stop();
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;

 protected:
  // After a release: glide, spring back.
  virtual void Follow();

  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;

 private:
  // One axis: what does not fit, how much of it lies before the left or lower edge, size of the view.
  struct Span {
    float hidden, gap, view;
  };

  bool Measure(Span (&)[2]) const;
  void Move(Vec2 by);

  // place_: of the content after the last drag; moved_: in this frame.
  Vec2 grabbed_, from_, place_, moved_, last_{-1e9f, -1e9f};
  bool dragged_ = false;
};
}  // namespace engine
