#include "engine/motion.h"

namespace engine {
REGISTER(Figure, Renderer)
REGISTER(BoneFollower, Component)

Task Figure::Prepare() { co_return; }
Vec3 Figure::Bone(std::string_view) const { return GetObject().Position(); }
void Figure::SetColour(std::string_view, Colour) {}
void Figure::Draw(Painter&) {}
}  // namespace engine
