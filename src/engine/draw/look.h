#pragma once
// What a material makes of a drawing. For the source files of engine/draw only.
#include "engine/draw/batch.h"

namespace engine {
struct Look {
  Colour colour;
  float grey = 0, sepia = 0, light = 0, angle = 0;
  bool seen = true;

  // Wipe.
  Texture* ruleTexture = nullptr;
  const Picture* rulePicture = nullptr;
  float range = 1;

  // Everything but its place.
  Vertex Point(float glow = 0) const;
};

// Texts take no part in the grey-out: their callers darken the colour themselves.
Look LookOf(const Material*, Colour, bool text = false);
}  // namespace engine
