// A view that shows a part of its content and moves it with the finger. Everything here runs on unscaled time.
#include <algorithm>
#include <cmath>
#include "engine/ui/internal.h"

namespace engine {
REGISTER(ScrollView, Component)

namespace {
constexpr float slowing = .135f;  // what is left of the speed after a second
constexpr float stretchy = .55f;

float& Part(Vec2& v, int axis) { return axis ? v.y : v.x; }

float Stretched(float over, float view) {
  return view <= 0 ? 0 : view * (1 - 1 / (stretchy * std::abs(over) / view + 1)) * (over < 0 ? -1.f : 1.f);
}

// How far a content lies beyond its end: below 0 when it shows room before its left or lower edge, above 0 after the
// other one.
float Beyond(float hidden, float gap, bool upright) {
  if (hidden <= 0) return upright ? hidden - gap : -gap;  // content that fits stays at its start: left or top
  return gap < 0 ? -gap : gap > hidden ? hidden - gap : 0;
}

// The speed of a content that has moved so far since the last frame.
Vec2 SpeedAfter(Vec2 speed, Vec2 moved) {
  const float dt = Clock::unscaledDelta;
  return dt > 0 ? Lerp(speed, moved * (1 / dt), std::min(1.f, dt * 10)) : speed;
}
}  // namespace

bool ScrollView::Measure(Span (&spans)[2]) const {
  if (!content) return false;
  Object* viewport = UiTree::ParentOf(content->GetObject());
  Rect* view = viewport ? UiTree::RectOf(*viewport) : nullptr;
  if (!view) return false;
  const Vec2 viewSize = view->Size(), size = content->Size();
  const Pose place = content->GetObject().Local();
  const Vec2 low{place.position.x - content->at.pivot.x * size.x * place.scale.x,
                 place.position.y - content->at.pivot.y * size.y * place.scale.y};
  spans[0] = {size.x * place.scale.x - viewSize.x, -view->at.pivot.x * viewSize.x - low.x, viewSize.x};
  spans[1] = {size.y * place.scale.y - viewSize.y, -view->at.pivot.y * viewSize.y - low.y, viewSize.y};
  return true;
}

void ScrollView::Move(Vec2 by) {
  if (by != Vec2()) {
    content->pos += by;
    moved_ += by;
  }
}

Vec2 ScrollView::Position() const {
  Span s[2];
  if (!Measure(s)) return {0, 1};
  return {s[0].hidden <= .01f ? 0 : s[0].gap / s[0].hidden, s[1].hidden <= .01f ? 1 : s[1].gap / s[1].hidden};
}

void ScrollView::SetPosition(Vec2 to) {
  Span s[2];
  if (!Measure(s)) return;
  Stop();
  Vec2 by;
  for (int a : {0, 1}) {
    if (s[a].hidden > 0) Part(by, a) = s[a].gap - Part(to, a) * s[a].hidden;
    // Content that fits goes to its start.
    else if (a ? vertical : horizontal)
      Part(by, a) = -Beyond(s[a].hidden, s[a].gap, a);
  }
  content->pos += by;
}

void ScrollView::Stop() { velocity = {}; }

// ---- touches --------------------------------------------------------------------------------------------------------
bool ScrollView::Takes(PointerKind k) const { return k >= PointerKind::potentialDrag; }

void ScrollView::Take(PointerKind k, const PointerEvent& e) {
  if (!content) return;
  Object* viewport = UiTree::ParentOf(content->GetObject());
  Rect* view = viewport ? UiTree::RectOf(*viewport) : nullptr;
  if (!view) return;
  switch (k) {
    case PointerKind::potentialDrag: Stop(); break;
    case PointerKind::endDrag:
      dragged_ = false;
      // At few frames a second a flick is over before a frame has seen it.
      if (inertia && moved_ != Vec2()) velocity = SpeedAfter(velocity, moved_);
      break;
    case PointerKind::drag: {
      if (!dragged_) {
        dragged_ = true;
        grabbed_ = view->ToLocal(e.at - e.delta);
        from_ = content->pos;
      } else
        from_ += content->pos - place_;  // code has moved the content meanwhile: lists that loop do
      const Vec2 way = view->ToLocal(e.at) - grabbed_;
      Vec2 to = from_;
      if (horizontal) to.x += way.x;
      if (vertical) to.y += way.y;
      Move(to - content->pos);
      Span s[2];
      Vec2 back;
      if (movement != Movement::free && Measure(s))
        for (int a : {0, 1})
          if (a ? vertical : horizontal)
            if (const float over = Beyond(s[a].hidden, s[a].gap, a); over != 0)
              Part(back, a) =
                  -over + (movement == Movement::elastic && s[a].hidden > 0 ? Stretched(over, s[a].view) : 0);
      Move(back);
      place_ = content->pos;
      break;
    }
    default: break;
  }
}

// ---- each frame -----------------------------------------------------------------------------------------------------
void ScrollView::OnEnable() {
  dragged_ = false;
  velocity = moved_ = {};
}

void ScrollView::OnDisable() {
  dragged_ = false;
  velocity = {};
}

void ScrollView::Follow() {
  const float dt = Clock::unscaledDelta;
  Span s[2];
  if (dt <= 0 || !Measure(s)) return;
  Vec2 by;
  for (int a : {0, 1}) {
    float& speed = Part(velocity, a);
    if (!(a ? vertical : horizontal)) {
      speed = 0;
      continue;
    }
    const float over = movement == Movement::free ? 0 : Beyond(s[a].hidden, s[a].gap, a);
    if (over != 0 && movement == Movement::elastic) {  // a critically damped spring of 0.1 s, at rest at exactly 0
      const float omega = 2 / .1f, x = omega * dt, e = 1 / (1 + x + .48f * x * x + .235f * x * x * x);
      const float pull = (speed + omega * over) * dt;
      speed = (speed - omega * pull) * e;
      float now = (over + pull) * e;
      if (std::abs(now) < .1f && std::abs(speed) < 5) now = speed = 0;
      Part(by, a) = now - over;
    } else if (speed != 0) {
      speed = inertia ? speed * std::pow(slowing, dt) : 0;
      if (std::abs(speed) < 1) speed = 0;
      Part(by, a) = speed * dt;
    }
  }
  Move(by);
  if (movement != Movement::clamped || !Measure(s)) return;
  Vec2 back;
  for (int a : {0, 1})
    if (a ? vertical : horizontal)
      if (const float over = Beyond(s[a].hidden, s[a].gap, a); over != 0) {
        Part(back, a) = -over;
        Part(velocity, a) = 0;
      }
  Move(back);
}

void ScrollView::OnLateUpdate() {
  if (!content) return;
  if (bar && bar->dragged_) {
    bar->dragged_ = false;
    const Vec2 now = Position();
    SetPosition(IsUpright(*bar) ? Vec2(now.x, bar->value) : Vec2(bar->value, now.y));
  }
  if (!dragged_)
    Follow();
  else if (inertia)
    velocity = SpeedAfter(velocity, moved_);
  moved_ = {};

  const Vec2 now = Position();
  if (bar) {
    Span s[2];
    const int a = IsUpright(*bar) ? 1 : 0;
    if (Measure(s)) {
      bar->part = s[a].hidden <= 0 ? 1 : s[a].view / (s[a].view + s[a].hidden);
      bar->GetObject().motion.opacity = s[a].hidden > .5f ? 1 : 0;  // nothing to scroll, nothing to see
    }
    bar->value = a ? now.y : now.x;
  }
  if (now == last_) return;
  const bool first = last_.x < -1e8f;
  last_ = now;
  if (!first) changed(now);
}
}  // namespace engine
