#include "app/curve.h"

namespace utility::Curve {
namespace {
template <class P>
P Quadratic(P a, P c, P b, float t) {
  float u = 1 - t;
  return a * (u * u) + c * (2 * t * u) + b * (t * t);
}

template <class P>
P Cubic(P a, P c1, P c2, P b, float t) {
  float u = 1 - t;
  return a * (u * u * u) + c1 * (3 * t * u * u) + c2 * (3 * t * t * u) + b * (t * t * t);
}
}  // namespace

Vec2 Bezier2(Vec2 start, Vec2 control, Vec2 end, float t) { return Quadratic(start, control, end, t); }

Vec3 Bezier2(Vec3 start, Vec3 control, Vec3 end, float t) { return Quadratic(start, control, end, t); }

Vec2 Bezier3(Vec2 start, Vec2 control1, Vec2 control2, Vec2 end, float t) {
  return Cubic(start, control1, control2, end, t);
}

Vec3 Bezier3(Vec3 start, Vec3 control1, Vec3 control2, Vec3 end, float t) {
  return Cubic(start, control1, control2, end, t);
}
}  // namespace utility::Curve
