#pragma once
// Faces and glyphs. For the source files of engine/draw only.
#include "engine/draw/pictures.h"
#include <string>

namespace engine::Fonts {
std::uint16_t Face(const std::string& file, int index);      // a number for it
struct Glyph { Spot spot; Vec2i size; int left = 0, top = 0; };          // pixels; from its place on the line to the left edge and to the top edge
const Glyph& Find(std::uint16_t face, std::uint32_t glyph, float pixels, float stroke);      // stroke: pixels by which it is widened
}
