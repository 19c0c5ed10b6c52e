#pragma once
// The frame that the scene drawer makes and the screen shows. For the source files of engine/draw and its tests only.
#include "engine/draw/gpu.h"

namespace engine {
bool DrawFrame(const std::vector<Ref<Object>>* tops = nullptr, bool exact = false);       // of all scenes, or of these trees alone; exact: also what lies behind a blur; false: nothing has changed
struct FrameCost { int draws = 0, items = 0; long pixels = 0, layers = 0; };       // pixels drawn anew; layers: all that lies on the screen, above each other
FrameCost LastFrame();
Texture& FramePicture();
Surface& FrameSurface();
View FlatView(Vec2i size);                                   // one unit is one pixel, from the bottom left
bool MakeContext();                                          // window and context, when there are none yet
bool HasContext();
}  // namespace engine
