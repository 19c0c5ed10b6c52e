#include "engine/ui/wheel.h"

#include <algorithm>
#include <cmath>

#include "engine/core/rest.h"
#include "engine/ui/input.h"
#include "engine/ui/internal.h"

namespace engine {
REGISTER(WheelSteps, Component)

namespace {
constexpr float kShortestStep = 70;  // units a notch; a long list takes a fifth of its view
constexpr float kGlideSeconds = .05f;

// The list that is on its way.
struct Glide {
  Ref<ScrollView> view;
  float way = 0;  // units still to go; above 0 towards the start
};

Lasting<Glide> glide;

float Along(const ScrollView& view, Vec2 size) { return view.vertical ? size.y : size.x; }

float WindowLength(const ScrollView& view) {
  const Ref<Rect> window = view.content ? view.content->GetObject().Parent()->Get<Rect>() : Ref<Rect>();
  return window ? Along(view, window->Size()) : 0;
}

void Step(const WheelSteps& steps, float notches) {
  if (const Ref<Button> arrow = notches > 0 ? steps.back : steps.forth) PressIfReached(*arrow);
  steps.stepped(-int(std::lround(notches)));
}

void Push(Ref<ScrollView> view, float notches) {
  if (glide->view != view || glide->way * notches < 0) *glide = {view};
  glide->way += notches * std::max(kShortestStep, WindowLength(*view) / 5);
}

// The innermost thing under the pointer that can move. Strips that turn by themselves are left alone.
void Turn(float notches) {
  const auto hits = Pointer::Hits(Pointer::Position());
  for (Ref<Object> o = hits.empty() ? Ref<Object>() : hits[0].object; o; o = o->Parent()) {
    const Ref<ScrollView> view = o->Get<ScrollView>();
    if (view && !(view->Running() && (view->vertical || view->horizontal))) continue;
    if (const Ref<WheelSteps> steps = o->Get<WheelSteps>()) return Step(*steps, notches);
    if (view && &view->GetType() == &TypeOf<ScrollView>()) return Push(view, notches);
  }
}

void GlideOn() {
  ScrollView& view = *glide->view;
  const float hidden = view.content ? Along(view, view.content->Size()) - WindowLength(view) : 0;
  if (hidden <= 0 || !view.Running()) {
    *glide = {};
    return;
  }
  const bool arrives = std::abs(glide->way) < 1;
  const float step = arrives ? glide->way : glide->way * (1 - std::exp(-Clock::unscaledDelta / kGlideSeconds));
  Vec2 position = view.Position();
  if (view.vertical)
    position.y = std::clamp(position.y + step / hidden, 0.f, 1.f);
  else
    position.x = std::clamp(position.x - step / hidden, 0.f, 1.f);
  view.SetPosition(position);
  glide->way -= step;
  if (arrives) *glide = {};
}

void OnFrame() {
  if (Pointer::Held())
    *glide = {};
  else if (Wheel::Turned() != 0)
    Turn(Wheel::Turned());
  if (glide->view && !Loop::Resting()) GlideOn();
}

const Loop::Hook onFrame(Phase::Input, &OnFrame, 1);  // after the pointer has read the events
}  // namespace
}  // namespace engine
