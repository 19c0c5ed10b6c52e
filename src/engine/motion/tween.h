#pragma once
// Values that change over time.
#include "engine/core.h"

namespace engine {
ENUM(Ease, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic, easeInQuart, easeOutQuart,
     easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine, easeOutSine, easeInOutSine, easeInExpo,
     easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc, linear, spring, easeInBounce, easeOutBounce,
     easeInOutBounce, easeInBack, easeOutBack, easeInOutBack, easeInElastic, easeOutElastic, easeInOutElastic, punch)
float Eased(Ease, float v);
Task Tween(float from, float to, float seconds, Ease, Callback<void(float)> step, Callback<void()> done = {},
           Timing = Timing::Game);

// Fades out, ends exactly at rest.
Task ShakeObject(Ref<Object>, Vec2 amount, float seconds);

// Half the time each way, leg after each.
Task PushAndBack(Ref<Object>, Vec2 by, float seconds, Callback<void()> leg = {});

// A field: "0 0, .5 1, 1 0", time and value of each key.
class Curve {
 public:
  struct Key {
    float time, value;
  };

  std::vector<Key> keys;

  // Smooth; clamped at both ends.
  float At(float t) const;

  void Move(int key, float time, float value);
  static bool Parse(std::string_view, Curve&);
  std::string Print() const;
};
}  // namespace engine
