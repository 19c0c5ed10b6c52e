#include "home/account/drum_scroll.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/wheel.h"

REGISTER(DrumScroll, Component)

// 1 is at the top of the way, `max` at its bottom. Pulled beyond an end, the drum stays on the last number.
static int NumberAt(float place, float step, int max) {
  return std::clamp(max - int(std::nearbyint(place / step)), 1, max);
}

void DrumScroll::OnCreate() {
  GetObject().GetOrAdd<PointerEvents>()->endDrag.Add({this, &DrumScroll::OnEndDrag});
  GetObject().GetOrAdd<WheelSteps>()->stepped.Add({this, [this](int steps) {
    num = std::clamp(num + steps, 1, max);
    Default();
  }});
}

// A drum is braked much harder than a list, and `num` is at all times the number nearest to its middle.
void DrumScroll::OnUpdate() {
  constexpr float speedLeftAfterASecond = .02f, restingSpeed = 80;
  if (!isScroll) return;
  Ref<ScrollView> view = Get<ScrollView>();
  view->velocity.y *= std::pow(speedLeftAfterASecond, Clock::unscaledDelta);
  num = NumberAt(view->Position().y, size, max);
  if (std::abs(view->velocity.y) > restingSpeed || Pointer::Held()) return;
  SetNum();
  isScroll = false;
}

int DrumScroll::SetNum() {
  const float place = Get<ScrollView>()->Position().y;
  if (place >= 0) {
    num = NumberAt(place, size, max);
    Default();
  } else {
    num = max;
    Get<ScrollView>()->SetPosition({0, .001f});
  }
  return num;
}

void DrumScroll::Default() { Get<ScrollView>()->SetPosition({0, 1 - size * float(num - 1)}); }
