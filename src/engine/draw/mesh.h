#pragma once
// Triangles in space.
#include "engine/core.h"

namespace engine {
// Shared by MeshRenderer and FloorMesh.
class Mesh : public Counted {
 public:
  std::vector<Vec3> points;
  std::vector<Vec2> uv;
  std::vector<std::uint16_t> triangles;  // three points each
};
}  // namespace engine
