#pragma once
// What resources/styles.xml says about colours, fonts, boxes, texts and materials. For engine source files only.
#include "engine/draw.h"

namespace engine::Style {
// soft: stroke around each letter, as a part of its size.
struct Font {
  std::string family = "M PLUS 1";
  int weight = 400;
  float soft = 0;
};

struct TextLook {
  Colour colour;
  float outline = 0;
  Colour outlineColour;
  Vec2 shadow;
  Colour shadowColour;
};

// <box>: the rounded boxes of all screens.
struct Frame {
  std::string name, kind;  // "btn", "pink"
  float radius = 20, height = 0, border = 0, lip = 0, gloss = 0, line = 0, inset = 6, dash = 0, shadowX = 0,
        shadowY = 0, blur = 0, shadowOpacity = 0;

  // As "#rrggbb".
  std::string top = "#fff", bottom = "#fff", borderColour = "#fff", lipColour = "#000", lineColour = "#000",
              shadowColour = "#000";
};

// The body font for an unknown name, logged once.
const Font& FontOf(std::string_view name);

// "panel", "btn.pink"; none when missing.
const Frame* FrameOf(std::string_view name);

// Of a <Text> style; none when missing.
const TextLook* TextOf(std::string_view name);

// Each "@name" of the palette replaced by its "#rrggbb".
std::string Colours(std::string_view text);
}  // namespace engine::Style
