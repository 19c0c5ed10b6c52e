#include "engine/motion.h"

namespace engine {
REGISTER(FloorBox, Component)
REGISTER(FloorMesh, Component)
REGISTER(Obstacle, Component)
REGISTER(Walker, Component)

namespace Floor {
std::vector<FloorHit> Under(Vec2, LayerMask) { return {}; }
FloorHit Along(Vec2, Vec2, float, LayerMask) { return {}; }
PathStatus FindPath(Vec2, Vec2, float, Path&) { return PathStatus::invalid; }
}
void Walker::SetPath(Path) {}
void Walker::ClearPath() {}
Vec2 Walker::Velocity() const { return {}; }
float Walker::Remaining() const { return 0; }
}  // namespace engine
