#pragma once
#include "app/engine.h"

// One of the engine's curves, between two values.
class TweenGen {
 public:
  using EaseType = Ease;

  struct EasingFunction {
    EaseType type;

    // value: 0 gives the start, 1 the end.
    float operator()(float start, float end, float value) const { return start + (end - start) * Eased(type, value); }
  };

  static constexpr EasingFunction easeInQuad{Ease::easeInQuad}, easeOutQuad{Ease::easeOutQuad},
      easeInOutQuad{Ease::easeInOutQuad};
  static constexpr EasingFunction easeInCubic{Ease::easeInCubic}, easeOutCubic{Ease::easeOutCubic},
      easeInOutCubic{Ease::easeInOutCubic};
  static constexpr EasingFunction easeInQuart{Ease::easeInQuart}, easeOutQuart{Ease::easeOutQuart},
      easeInOutQuart{Ease::easeInOutQuart};
  static constexpr EasingFunction easeInQuint{Ease::easeInQuint}, easeOutQuint{Ease::easeOutQuint},
      easeInOutQuint{Ease::easeInOutQuint};
  static constexpr EasingFunction easeInSine{Ease::easeInSine}, easeOutSine{Ease::easeOutSine},
      easeInOutSine{Ease::easeInOutSine};
  static constexpr EasingFunction easeInExpo{Ease::easeInExpo}, easeOutExpo{Ease::easeOutExpo},
      easeInOutExpo{Ease::easeInOutExpo};
  static constexpr EasingFunction easeInCirc{Ease::easeInCirc}, easeOutCirc{Ease::easeOutCirc},
      easeInOutCirc{Ease::easeInOutCirc};
  static constexpr EasingFunction easeInBounce{Ease::easeInBounce}, easeOutBounce{Ease::easeOutBounce},
      easeInOutBounce{Ease::easeInOutBounce};
  static constexpr EasingFunction easeInBack{Ease::easeInBack}, easeOutBack{Ease::easeOutBack},
      easeInOutBack{Ease::easeInOutBack};
  static constexpr EasingFunction easeInElastic{Ease::easeInElastic}, easeOutElastic{Ease::easeOutElastic},
      easeInOutElastic{Ease::easeInOutElastic};
  static constexpr EasingFunction linear{Ease::linear}, spring{Ease::spring};

  // Swings about 0 and dies away.
  static float punch(float amplitude, float value) { return amplitude * Eased(Ease::punch, value); }

  static EasingFunction GetEasingFunction(EaseType type) { return {type}; }

  explicit TweenGen(EaseType type) : ease(GetEasingFunction(type)) {}

  float Easing(float start, float end, float value) const { return ease(start, end, value); }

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
  EasingFunction ease;
};
