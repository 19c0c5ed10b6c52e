// Cameras: what they see, and the way between world, screen and park floor.
#include <algorithm>
#include <cmath>
#include "engine/draw/scene_drawer.h"

REGISTER(engine::Camera, engine::Component)

namespace engine {
namespace {
float HalfAngleTangent(const Camera& c) { return std::tan(c.fieldOfView * float(M_PI) / 360); }

Vec2i PixelsOf(const Camera& c) {
  Vec2i size = c.target ? c.target->size : Screen::Size();
  return {std::max(1, size.x), std::max(1, size.y)};
}
}  // namespace

Vec2 Camera::PixelSize() const { return PixelsOf(*this); }

float Camera::Aspect() const {
  Vec2 size = PixelSize();
  return size.x / size.y;
}

Vec3 Camera::ToScreen(Vec3 point) const {
  const Pose pose = GetObject().World();
  const Vec3 seen = pose.rotation.Inverse()(point - pose.position);
  const Vec2 pixels = PixelSize();
  const float half = perspective ? HalfAngleTangent(*this) * seen.z : size;
  const float scale = half ? pixels.y / 2 / half : 0;
  return {pixels.x / 2 + seen.x * scale, pixels.y / 2 + seen.y * scale, seen.z};
}

Vec3 Camera::ToWorld(Vec3 screen) const {
  const Pose pose = GetObject().World();
  const Vec2 pixels = PixelSize();
  const float unit = (perspective ? HalfAngleTangent(*this) * screen.z : size) / (pixels.y / 2);
  return pose.position +
         pose.rotation(Vec3{(screen.x - pixels.x / 2) * unit, (screen.y - pixels.y / 2) * unit, screen.z});
}

Vec2 Camera::ToFloor(Vec2 screen) const {
  const Vec3 from = ToWorld({screen.x, screen.y, 0}), direction = ToWorld({screen.x, screen.y, 1}) - from;
  // A camera that looks along the floor never meets it.
  const float steps = std::fabs(direction.y) > 1e-6f ? -from.y / direction.y : 0;
  return {from.x + direction.x * steps, from.z + direction.z * steps};
}

Ref<Camera> Camera::Main() {
  for (const char* tag : {"MainCamera", "UI_MainCamera"})
    for (auto& object : AllTagged(tag))
      if (auto camera = object->Get<Camera>(); camera && camera->Running()) return camera;
  return {};
}

View ViewOf(const Camera& c) {
  const Pose pose = c.GetObject().World();
  const Vec2i pixels = PixelsOf(c);
  const float aspect = float(pixels.x) / float(pixels.y), half = c.perspective ? HalfAngleTangent(c) : c.size;
  const Vec3 right = pose.rotation({1, 0, 0}), up = pose.rotation({0, 1, 0}), ahead = pose.rotation({0, 0, 1});
  auto dot = [](Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
  View view{{}, pixels};
  float* m = view.matrix.m;
  auto row = [m](int i, Vec3 v, float last) {
    m[i] = v.x;
    m[4 + i] = v.y;
    m[8 + i] = v.z;
    m[12 + i] = last;
  };
  const float kx = 1 / std::max(1e-6f, half * aspect), ky = 1 / std::max(1e-6f, half);
  row(0, right * kx, -dot(right, pose.position) * kx);
  row(1, up * ky, -dot(up, pose.position) * ky);
  row(2, {0, 0, 0}, 0);  // no depth: the drawing order decides
  if (c.perspective)
    row(3, ahead, -dot(ahead, pose.position));
  else
    row(3, {0, 0, 0}, 1);
  return view;
}

Vec3 View::ToPixels(Vec3 p) const {
  const float* m = matrix.m;
  const float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15], part = w ? 1 / w : 0;
  const float x = (m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12]) * part,
              y = (m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13]) * part;
  return {(x + 1) / 2 * float(size.x), (y + 1) / 2 * float(size.y), w};
}
}  // namespace engine
