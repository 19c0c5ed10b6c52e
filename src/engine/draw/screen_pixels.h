#pragma once
// For tools that look at the screen.
#include "engine/core.h"

namespace engine {
// Draws the present state once: four bytes a pixel, the top row first. Empty when there is no way to draw.
// tops: these trees alone instead of all scenes.
std::vector<std::uint8_t> ScreenPixels(const std::vector<Ref<Object>>& tops = {});
}  // namespace engine
