#pragma once
// Pictures made by code: figures, boxes, drawings. For engine source files only.
#include <memory>
#include "engine/draw.h"

namespace engine {
// Premultiplied RGBA, the first row is the top one.
struct Pixels {
  Vec2i size;
  std::vector<std::uint8_t> rgba;
};

// Draws a picture whenever its pixels are needed: at the first draw, and anew after a change of scale.
class PixelSource {
 public:
  virtual ~PixelSource() = default;

  // scale: pixels per canvas unit; empty pixels draw nothing.
  virtual Pixels Make(float scale) = 0;
};

Shared<Picture> MakePicture(std::string name, Vec2 size, Vec2 pivot, std::unique_ptr<PixelSource>);

// The screen's pixels per canvas unit, which pictures are made for.
float PictureScale();

// Stretched over size; folder: for parts from other files.
Pixels DrawSvg(const std::string& svg, Vec2i size, const std::string& folder = {});
}  // namespace engine
