#pragma once
#include "app/engine.h"

// One of the engine's curves, between two values.
class TweenGen {
 public:
  using EaseType = Ease;

  explicit TweenGen(EaseType type) : type_(type) {}

  // value: 0 gives the start, 1 the end.
  float Easing(float start, float end, float value) const { return start + (end - start) * Eased(type_, value); }

  float Easing(float value) const { return Easing(0, 1, value); }

  float ReverseEasing(float value) const { return Easing(1, 0, value); }

  // Between two angles in degrees, the shorter way round.
  static float clerp(float start, float end, float value) {
    float way = end - start;
    if (way < -180) way += 360;
    if (way > 180) way -= 360;
    return start + way * value;
  }

 private:
  EaseType type_;
};
