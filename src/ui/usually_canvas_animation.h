#pragma once
#include "app/engine.h"

// Two sides of a screen that slide away together.
class UsuallyCanvasAnimation : public Component {
 public:
  FIELDS(_leftAnimator, _rightAnimator)
  Ref<Animator> _leftAnimator, _rightAnimator;
  void StartOutAnimation(Callback<void()> done);

  // .1 s; a second one waits for the first.
  void StartWait(Callback<void()> done);

 protected:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  bool waits_ = false;
  float waited_ = 0;
  Callback<void()> done_, next_;
};
