#include "ui/loop_scroll.h"

#include <cmath>

#include "engine/ui/wheel.h"

REGISTER(LoopScroll, Component)

namespace {
float Within(float position, int count) {
  const float length = float(count);
  return length > 0 ? position - length * std::floor(position / length) : 0;
}
}  // namespace

float LoopScroll::Position() const { return Within(position_, count); }

int LoopScroll::Index() const { return count > 0 ? int(std::lround(Position())) % count : 0; }

bool LoopScroll::Moving() const { return held_ || moving_; }

void LoopScroll::OnCreate() {
  Ref<PointerEvents> pointer = GetObject().GetOrAdd<PointerEvents>();
  pointer->potentialDrag.Add({this, &LoopScroll::OnPress});
  pointer->drag.Add({this, &LoopScroll::OnDrag});
  pointer->endDrag.Add({this, &LoopScroll::OnRelease});
  GetObject().GetOrAdd<WheelSteps>()->stepped.Add(
      {this, [this](int steps) { ScrollTo(int(std::lround(moving_ ? target_ : position_)) + steps); }});
}

void LoopScroll::OnPress(const PointerEvent&) {
  held_ = true;
  moving_ = false;
  velocity_ = 0;
}

void LoopScroll::OnDrag(const PointerEvent& event) {
  Ref<Rect> rect = Get<Rect>();
  const Vec2 now = rect->ToLocal({event.at.x, event.at.y, 0}),
             before = rect->ToLocal({event.at.x - event.delta.x, event.at.y - event.delta.y, 0});
  const float cells = (vertical ? now.y - before.y : before.x - now.x) / cell;
  if (Clock::unscaledDelta > 0) velocity_ = cells / Clock::unscaledDelta;
  MoveTo(position_ + cells);
}

void LoopScroll::OnRelease(const PointerEvent&) {
  held_ = false;
  ScrollTo(int(std::lround(position_ + velocity_ * .15f)));  // a flick carries it a little further
}

void LoopScroll::ScrollTo(int index, float seconds) {
  if (count <= 0) return;
  const float turns = std::round((position_ - float(index)) / float(count));  // the short way round
  target_ = float(index) + turns * float(count);
  start_ = position_;
  seconds_ = seconds;
  elapsed_ = 0;
  moving_ = seconds > 0;
  if (!moving_) MoveTo(target_);
}

void LoopScroll::OnUpdate() {
  if (held_ && !Pointer::Held()) {  // pressed and released without a drag
    held_ = false;
    ScrollTo(int(std::lround(position_)));
  }
  if (!moving_) return;
  elapsed_ += Clock::unscaledDelta;
  moving_ = elapsed_ < seconds_;
  MoveTo(moving_ ? start_ + (target_ - start_) * Eased(Ease::easeOutCubic, elapsed_ / seconds_) : target_);
}

void LoopScroll::MoveTo(float position) {
  position_ = position;
  moved(Position());
  if (Index() == index_) return;
  index_ = Index();
  changed(index_);
}
