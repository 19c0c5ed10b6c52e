#pragma once
// Faces and glyphs. For the source files of engine/draw only.
#include <string>
#include "engine/draw/pictures.h"

namespace engine::Fonts {
// A number for it.
std::uint16_t Face(const std::string& file, int index);

// Pixels; from its place on the line to the left edge and to the top edge.
struct Glyph {
  Spot spot;
  Vec2i size;
  int left = 0, top = 0;
};

// stroke: pixels by which it is widened.
const Glyph& Find(std::uint16_t face, std::uint32_t glyph, float pixels, float stroke);
}  // namespace engine::Fonts
