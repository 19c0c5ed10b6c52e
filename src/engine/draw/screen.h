#pragma once
// The window, or the hidden surface that stands in for it.
#include "engine/core.h"

namespace engine {
namespace Screen {
// hidden: no window, no GL context before the first picture.
bool Open(Vec2i size, bool hidden);

Vec2i Size();

// Glyphs and pictures are drawn anew, on demand.
void Resize(Vec2i);

// Draws the present state once, also when hidden.
bool Save(const std::string& png);
}  // namespace Screen
}  // namespace engine
