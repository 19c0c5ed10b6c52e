#pragma once
// Shipped and downloaded pictures.
#include "engine/draw/texture.h"

namespace engine {
struct Border { float top = 0, right = 0, bottom = 0, left = 0; };
class Picture : public Counted {                             // every shipped or downloaded picture; Image shows it
 public:
  std::string name;                                          // "icons/gem", "box:btn.sky", an asset's path
  Vec2 size;                                                 // in canvas units, known before any pixel exists
  Border border;                                             // stretched in nine pieces when set
  Vec2 pivot{.5f, .5f};
  void Prepare();                                            // make the pixels now; else at the first draw
  static Shared<Picture> Find(std::string_view path);        // .svg, .png or .webp, any letter case; none when missing
  static Shared<Picture> From(Shared<Texture>, Vec2 pivot = {.5f, .5f});
  static Shared<Picture> Decode(std::string_view bytes);     // PNG or WebP; none when damaged
  Picture();
  Picture(const Picture&) = delete;
  ~Picture() override;
 private:
  friend struct Pictures;
  struct Source; Source* source_;                            // where its pixels come from, and where they are
};
}  // namespace engine
