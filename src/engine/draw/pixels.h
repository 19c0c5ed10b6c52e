#pragma once
// Pictures made by code: figures, boxes, drawings. For engine source files only.
#include <functional>
#include <memory>
#include "engine/draw.h"

namespace engine {
// Premultiplied RGBA, the first row is the top one.
struct Pixels {
  Vec2i size;
  std::vector<std::uint8_t> rgba;
  std::string damage = {};  // why there are none
};

// Holds all that it needs and touches nothing else, not even the log: any thread may run it.
using PixelWork = std::function<Pixels()>;

// Draws a picture whenever its pixels are needed: at the first draw, and anew after a change of scale.
class PixelSource {
 public:
  virtual ~PixelSource() = default;

  // scale: pixels per canvas unit; empty pixels draw nothing.
  virtual PixelWork Plan(float scale) = 0;
};

Shared<Picture> MakePicture(std::string name, Vec2 size, Vec2 pivot, std::unique_ptr<PixelSource>);

// The screen's pixels per canvas unit, which pictures are made for.
float PictureScale();

// Stretched over size; folder: for parts from other files.
PixelWork PlanSvg(std::string svg, Vec2i size, const std::string& folder = {});
}  // namespace engine
