#include "ui/usually_canvas_animation.h"

REGISTER(UsuallyCanvasAnimation, Component)

void UsuallyCanvasAnimation::StartOutAnimation(Callback<void()> done) {
  for (auto& side : {_leftAnimator, _rightAnimator}) side->Play("Out");
  StartWait(done);
}

void UsuallyCanvasAnimation::StartWait(Callback<void()> done) {
  if (waits_) {
    next_ = done;
    return;
  }
  waits_ = true;
  waited_ = 0;
  done_ = done;
}

void UsuallyCanvasAnimation::OnUpdate() {
  if (!waits_) return;
  waited_ += Clock::delta;
  if (waited_ < .1f) return;
  std::exchange(done_, {})();
  waits_ = false;
  if (next_) StartWait(std::exchange(next_, {}));
}

void UsuallyCanvasAnimation::OnDisable() { waits_ = false; }
