#pragma once
// Triangles in space.
#include "engine/core.h"

namespace engine {
class Mesh : public Counted {                                // shared by MeshRenderer and FloorMesh
 public:
  std::vector<Vec3> points; std::vector<Vec2> uv; std::vector<std::uint16_t> triangles;   // three points each
};
}  // namespace engine
