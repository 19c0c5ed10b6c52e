#pragma once
// The frame that the scene drawer makes and the screen shows. For the source files of engine/draw and its tests only.
#include "engine/draw/gpu.h"

namespace engine {
struct FrameWish {
  const std::vector<Ref<Object>>* tops = nullptr;  // these trees alone; none: all scenes
  bool exact = false;                              // also what lies behind a full blur as it is now
  bool window = false;  // straight on the window, which still holds the last frame; else into FramePicture
  bool anew = false;    // whatever it held is lost
  // Without a graphics card drawing less often saves most of the work.
  bool patient = false;  // movements of less than a pixel may wait for a while
  int idle = 0;          // nobody touches anything: what only moves about may leave out so many frames
};

// False: nothing has changed.
bool DrawFrame(const FrameWish& = {});

// frames: drawn so far; pixels: drawn anew; layers: of all that lies above each other.
struct FrameCost {
  int draws = 0, items = 0, frames = 0;
  long pixels = 0, layers = 0;
};

FrameCost LastFrame();
Texture& FramePicture();
Surface& FrameSurface();

// One unit is one pixel, from the bottom left.
View FlatView(Vec2i size);

// Window and context, when there are none yet.
bool MakeContext();
}  // namespace engine
