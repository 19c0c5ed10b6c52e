#pragma once
// For the mixer and its tests only.
#include <algorithm>
#include <cmath>
#include <span>

namespace engine::Sound {
// Turns the whole mix down for a moment where its sum would clip, as in a battle with all volumes up.
class Limiter {
 public:
  // One block of stereo samples.
  void Apply(std::span<float> block) {
    float peak = kCeiling;
    for (const float sample : block) peak = std::max(peak, std::fabs(sample));
    const float allowed = kCeiling / peak;
    for (float& sample : block) {
      gain_ = gain_ > allowed ? std::max(allowed, gain_ - kAttack) : std::min(allowed, gain_ + kRelease);
      sample = std::clamp(sample * gain_, -1.f, 1.f);
    }
  }

 private:
  static constexpr float kCeiling = .95f;
  // Change of the gain with each sample: down by half in half a millisecond, and up again in a quarter of a second.
  static constexpr float kAttack = .01f, kRelease = .00002f;
  float gain_ = 1;
};
}  // namespace engine::Sound
