#pragma once
// The flat floor: x and z of the world.
#include "engine/draw/mesh.h"

namespace engine {
// Boxes are given in the space of their object, whose rotation and scale count: what matters is the shadow on the floor
// and the highest point.
class FloorBox : public Component {
 public:
  FIELDS(centre, size, trigger, entered, stayed, exited)
  Vec3 centre, size{1, 1, 1};
  bool trigger = false;
  Event<void(Ref<FloorBox> other)> entered, stayed, exited;  // at fixed steps, when one of the two is a trigger
 protected:
  void OnCreate() override;
};

// Triangles on the floor; a hit tells which one.
class FloorMesh : public Component {
 public:
  FIELDS(mesh)
  Shared<Mesh> mesh;

 protected:
  void OnCreate() override;
};

// Keeps walkers off while enabled.
class Obstacle : public Component {
 public:
  FIELDS(centre, size)
  Vec3 centre, size{1, 1, 1};

 protected:
  void OnCreate() override;
};

// "-7 -4, 7 -4, 7 4, -7 4": x and z of each corner.
struct Outline {
  std::vector<Vec2> corners;
  static bool Parse(std::string_view, Outline&);
  std::string Print() const;
};

// Where walkers may go, counted from its object; several add up.
class WalkArea : public Component {
 public:
  FIELDS(outline)
  Outline outline;

 protected:
  void OnCreate() override;
};

// Of a FloorMesh.
struct FloorHit {
  Ref<Object> object;
  int triangle = -1;
};

using Path = std::vector<Vec2>;
enum class PathStatus { complete, partial, invalid };

// Sees the colliders of all loaded scenes.
namespace Floor {
// Top first.
std::vector<FloorHit> Under(Vec2 at, LayerMask = {});

// The nearest.
FloorHit Along(Vec2 from, Vec2 direction, float length, LayerMask = {});

PathStatus FindPath(Vec2 from, Vec2 to, float radius, Path& out);
}  // namespace Floor
}  // namespace engine
