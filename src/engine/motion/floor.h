#pragma once
// The flat floor: x and z of the world.
#include "engine/draw/mesh.h"

namespace engine {
// Boxes are given in the space of their object, whose rotation and scale count: what matters is the shadow on the floor and the highest point.
class FloorBox : public Component {
 public:
  FIELDS(centre, size, trigger, entered, stayed, exited)
  Vec3 centre, size{1, 1, 1}; bool trigger = false;
  Event<void(Ref<FloorBox> other)> entered, stayed, exited;  // at fixed steps, when one of the two is a trigger
 protected:
  void OnCreate() override;
};
class FloorMesh : public Component {
 public:
  FIELDS(mesh)
  Shared<Mesh> mesh;
 protected:
  void OnCreate() override;
};
class Obstacle : public Component {                          // keeps walkers off while enabled
 public:
  FIELDS(centre, size)
  Vec3 centre, size{1, 1, 1};
 protected:
  void OnCreate() override;
};
struct Outline {                                             // "-7 -4, 7 -4, 7 4, -7 4": x and z of each corner
  std::vector<Vec2> corners;
  static bool Parse(std::string_view, Outline&);
  std::string Print() const;
};
class WalkArea : public Component {                          // where walkers may go, counted from its object; several add up
 public:
  FIELDS(outline)
  Outline outline;
 protected:
  void OnCreate() override;
};
struct FloorHit { Ref<Object> object; int triangle = -1; };  // of a FloorMesh
using Path = std::vector<Vec2>;
enum class PathStatus { complete, partial, invalid };
namespace Floor {                                            // sees the colliders of all loaded scenes
std::vector<FloorHit> Under(Vec2 at, LayerMask = {});        // top first
FloorHit Along(Vec2 from, Vec2 direction, float length, LayerMask = {});       // the nearest
PathStatus FindPath(Vec2 from, Vec2 to, float radius, Path& out);
}
}  // namespace engine
