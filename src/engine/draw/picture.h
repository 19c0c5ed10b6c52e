#pragma once
// Shipped and downloaded pictures.
#include "engine/draw/texture.h"

namespace engine {
struct Border {
  float top = 0, right = 0, bottom = 0, left = 0;
};

// Every shipped or downloaded picture; Image shows it.
class Picture : public Counted {
 public:
  std::string name;  // "icons/gem", "box:btn.sky", an asset's path
  Vec2 size;         // in canvas units, known before any pixel exists
  Border border;     // stretched in nine pieces when set
  Vec2 pivot{.5f, .5f};

  // Has the pixels made ahead, on another thread; else they are made at the first draw.
  void Prepare();

  // .svg, .png or .webp, any letter case; none when missing.
  static Shared<Picture> Find(std::string_view path);

  static Shared<Picture> From(Shared<Texture>, Vec2 pivot = {.5f, .5f});

  // PNG or WebP; none when damaged.
  static Shared<Picture> Decode(std::string_view bytes);

  Picture();
  Picture(const Picture&) = delete;
  ~Picture() override;

 private:
  friend struct Pictures;

  // Where its pixels come from, and where they are.
  struct Source;
  Source* source_;
};
}  // namespace engine
