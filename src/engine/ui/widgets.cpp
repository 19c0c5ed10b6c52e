// Button, toggle, slider and scroll bar. Code may set their fields at any time: the late update shows them and tells of
// real changes.
#include <algorithm>
#include <cmath>
#include "engine/motion.h"
#include "engine/ui/clicks.h"
#include "engine/ui/internal.h"

namespace engine {
static void (*clickListener)(Ref<Object>) = nullptr;

void Clicks::Listen(void (*listener)(Ref<Object>)) { clickListener = listener; }

REGISTER(Button, Component)
REGISTER(Toggle, Component)
REGISTER(Slider, Component)
REGISTER(ScrollBar, Component)

// ---- button ---------------------------------------------------------------------------------------------------------
bool Button::Takes(PointerKind k) const { return k <= PointerKind::click; }

void Button::Take(PointerKind k, const PointerEvent&) {
  const Ref<Object> object = GetObject();  // a listener may destroy it
  // Takes the touch all the same: nothing below it gets it.
  if (!interactable) {
    held_ = false;
    return;
  }
  switch (k) {
    case PointerKind::enter: entered(); break;
    case PointerKind::leave: left(); break;
    case PointerKind::down:
      held_ = true;
      ShowState();
      pressed();
      break;
    case PointerKind::up:
      held_ = false;
      ShowState();
      released();
      break;
    case PointerKind::click:
      clicked();
      if (clickListener) clickListener(object);
      break;
    default: break;
  }
}

void Button::ShowState() {
  const Look state = !interactable ? Look::Disabled : held_ ? Look::Pressed : Look::Normal;
  if (state == shown_) return;
  shown_ = state;
  const std::string& name = state == Look::Disabled  ? disabledState
                            : state == Look::Pressed ? pressedState
                                                     : normalState;
  if (auto animator = Get<Animator>(); animator && !name.empty()) animator->Trigger(name);
}

void Button::OnEnable() {
  held_ = false;
  shown_ = interactable ? Look::Normal : Look::Unknown;  // its animator begins at rest: a new button does not bounce
  ShowState();
}

void Button::OnLateUpdate() { ShowState(); }

void Button::OnDisable() {
  held_ = false;
  ShowState();
}

// ---- toggle ---------------------------------------------------------------------------------------------------------
bool Toggle::Takes(PointerKind k) const { return k == PointerKind::click; }

void Toggle::Take(PointerKind, const PointerEvent&) {
  if (!interactable) return;
  const Ref<Object> object = GetObject();  // a listener may destroy it
  on = !on;
  OnLateUpdate();
  if (clickListener) clickListener(object);
}

void Toggle::OnCreate() {
  last_ = on;
  if (mark) mark->SetActive(on);
}

void Toggle::OnLateUpdate() {
  if (last_ == on) return;
  last_ = on;
  if (mark) mark->SetActive(on);
  changed(on);
}

// ---- what slides ----------------------------------------------------------------------------------------------------
bool IsUpright(const Component& c) {
  auto r = c.Get<Rect>();
  if (!r) return false;
  const Vec2 s = r->Size();
  return s.y > s.x;
}

namespace {
// Where along the rectangle a point lies, 0 to 1.
float PartAt(const Component& c, Vec2 screen) {
  auto r = c.Get<Rect>();
  if (!r) return 0;
  const Vec2 s = r->Size(), at = r->ToLocal(screen);
  const float part =
      IsUpright(c) ? at.y / std::max(1.f, s.y) + r->at.pivot.y : at.x / std::max(1.f, s.x) + r->at.pivot.x;
  return std::clamp(part, 0.f, 1.f);
}

void Span(Rect& r, bool upright, float from, float to) {
  (upright ? r.at.min.y : r.at.min.x) = from;
  (upright ? r.at.max.y : r.at.max.x) = to;
}
}  // namespace

bool Slider::Takes(PointerKind k) const {
  return k == PointerKind::down || k == PointerKind::potentialDrag || k == PointerKind::drag;
}

void Slider::Take(PointerKind k, const PointerEvent& e) {
  if (!interactable || k == PointerKind::potentialDrag) return;
  value = Lerp(low, high, PartAt(*this, e.at));
  OnLateUpdate();
}

void Slider::Show() {
  value = std::clamp(whole ? std::round(value) : value, std::min(low, high), std::max(low, high));
  const float part = high == low ? 0 : (value - low) / (high - low);
  const bool upright = IsUpright(*this);
  if (handle) Span(*handle, upright, part, part);
  if (bar) Span(*bar, upright, 0, part);
}

void Slider::OnCreate() {
  Show();
  last_ = value;
}

void Slider::OnLateUpdate() {
  Show();
  if (last_ == value) return;
  last_ = value;
  changed(value);
}

bool ScrollBar::Takes(PointerKind k) const {
  return k == PointerKind::down || k == PointerKind::potentialDrag || k == PointerKind::drag;
}

void ScrollBar::Take(PointerKind k, const PointerEvent& e) {
  const float at = PartAt(*this, e.at), room = 1 - std::clamp(part, 0.f, 1.f);
  if (k == PointerKind::down) {  // keeps the handle where the finger took it; beside the handle its middle jumps there
    const float before = std::clamp(value, 0.f, 1.f) * room;
    grip_ = at >= before && at <= before + part ? at - before : part / 2;
  }
  if (k == PointerKind::potentialDrag || room <= 0) return;
  value = std::clamp((at - grip_) / room, 0.f, 1.f);
  dragged_ = true;
  OnLateUpdate();
}

void ScrollBar::Show() {
  if (!handle) return;
  // Overstretched, the handle shrinks against the end.
  const float over = value < 0 ? -value : value > 1 ? value - 1 : 0;
  const float shown = std::max(.04f, std::clamp(part, 0.f, 1.f) * (1 - std::min(.8f, over * 2)));
  const float from = std::clamp(value, 0.f, 1.f) * (1 - shown);
  Span(*handle, IsUpright(*this), from, from + shown);
}

void ScrollBar::OnCreate() {
  Show();
  last_ = value;
}

void ScrollBar::OnLateUpdate() {
  Show();
  if (last_ == value) return;
  last_ = value;
  changed(value);
}
}  // namespace engine
