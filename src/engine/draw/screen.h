#pragma once
// The window, or the hidden surface that stands in for it.
#include "engine/core.h"

namespace engine {
namespace Screen {
bool Open(Vec2i size, bool hidden);                          // hidden: no window, no GL context before the first picture
Vec2i Size();
void Resize(Vec2i);                                          // glyphs and pictures are drawn anew, on demand
bool Save(const std::string& png);                           // draws the present state once, also when hidden
}
}  // namespace engine
