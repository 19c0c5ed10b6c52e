#include "park/room/fade_color.h"

#include <algorithm>
#include <cmath>

REGISTER(Effect::FadeColor, Component)

namespace Effect {
// Runs from 0 to `length` and back, again and again.
static float PingPong(float value, float length) { return length - std::abs(std::fmod(value, 2 * length) - length); }

void FadeColor::Init() {
  render = Get<Renderer>();
  startColor = render->OwnMaterial().GetColour("_Color");
  if (isPlayOnStart) Play();
}

void FadeColor::Play() {
  if (!render) Init();
  StopTasks("_Play");
  StartTask(_Play(), "_Play");
}

void FadeColor::Stop() {
  if (!render) Init();
  StopTasks("_Play");
  Paint(startColor);
}

Task FadeColor::_Play() {
  for (float passed = 0; duration > 0 && (loopType != LoopType::NONE || passed < duration); passed += Clock::delta) {
    const float progress = loopType == LoopType::PINGPONG ? PingPong(passed / duration, duration) : passed / duration;
    Paint(Lerp(startColor, color, std::clamp(Eased(Ease::easeInSine, progress), 0.f, 1.f)));
    co_await NextFrame();
  }
  Paint(startColor);
}

void FadeColor::Paint(Colour colour) { render->OwnMaterial().Set("_Color", colour); }
}  // namespace Effect
