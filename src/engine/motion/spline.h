#pragma once
// The smooth curve of clips, effects and Curve: flat at peaks, through the middle elsewhere.
#include <algorithm>
#include <cmath>

namespace engine {
// The steepness at a key between a segment that rises by `before` a second and one that rises by `after`.
inline float SplineSlope(float before, float after) {
  if (before * after <= 0) return 0;

  // Steeper would swing past the keys.
  float middle = (before + after) / 2, limit = 3 * std::min(std::abs(before), std::abs(after));

  return std::clamp(middle, -limit, limit);
}

// From a to b in `length` seconds, leaving and arriving with the given slopes; u: 0 to 1.
inline float SplineAt(float a, float slopeA, float b, float slopeB, float length, float u) {
  float u2 = u * u, u3 = u2 * u;
  return (2 * u3 - 3 * u2 + 1) * a + (u3 - 2 * u2 + u) * length * slopeA + (3 * u2 - 2 * u3) * b +
         (u3 - u2) * length * slopeB;
}
}  // namespace engine
