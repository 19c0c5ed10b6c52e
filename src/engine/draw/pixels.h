#pragma once
// Pictures made by code: figures, boxes, drawings. For engine source files only.
#include "engine/draw.h"
#include <memory>

namespace engine {
struct Pixels {                                              // premultiplied RGBA, the first row is the top one
  Vec2i size;
  std::vector<std::uint8_t> rgba;
};
class PixelSource {                                          // draws a picture whenever its pixels are needed: at the first draw, and anew after a change of scale
 public:
  virtual ~PixelSource() = default;
  virtual Pixels Make(float scale) = 0;                      // scale: pixels per canvas unit; empty pixels draw nothing
};
Shared<Picture> MakePicture(std::string name, Vec2 size, Vec2 pivot, std::unique_ptr<PixelSource>);
float PictureScale();                                        // the screen's pixels per canvas unit, which pictures are made for
Pixels DrawSvg(const std::string& svg, Vec2i size, const std::string& folder = {});      // stretched over size; folder: for parts from other files
}  // namespace engine
