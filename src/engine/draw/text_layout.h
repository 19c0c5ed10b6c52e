#pragma once
// A text laid out in canvas units, and how it is drawn. The Text component and input fields stand on it. For engine
// source files only.
#include "engine/draw/batch.h"

namespace engine {
// All that decides where letters stand.
struct TextRequest {
  std::string_view text;
  bool markup = true;  // tags count
  std::string_view font = "body";
  float size = 24, spacing = 1;  // spacing: distance of lines, 1 is the font's own
  Align align = Align::center;
  float width = 0;      // wraps at it; 0: no wrapping, lines end only at line breaks
  bool typed = false;   // lines are filled to their ends, so that none jumps while a player writes
  bool carets = false;  // also work out where each character stands
};

struct Letter {
  std::uint32_t glyph;
  std::uint16_t face;
  bool ownColour;  // set by a tag
  float size;
  Vec2 at;  // on its line, from the top left of the text, y upwards (so below 0)
  Colour colour;
  int character;  // number of its first character, from 0
};

struct TextLayout {
  std::vector<Letter> letters;
  Vec2 size;                      // of all lines; width at least that of the widest
  int characters = 0, lines = 0;  // characters: UTF-16 units, tags 0, a line break 1
  float soft = 0;                 // of its font
  std::vector<Vec2> carets;       // bottom of the line before each character, and after the last one
  float lineHeight = 0;           // of the first line
};

TextLayout LayOut(const TextRequest&);

// None of this changes the layout.
struct TextPaint {
  Colour colour;
  float outline = 0;
  Colour outlineColour;
  Vec2 shadow;
  Colour shadowColour;
  int visible = INT_MAX;  // the first n characters
  Align align = Align::center;
  VAlign valign = VAlign::middle;
  bool shrink = false;  // drawn smaller where it is wider than its box
};

void Draw(Painter&, const TextLayout&, Box, const TextPaint&, const Material* = nullptr);
}  // namespace engine
