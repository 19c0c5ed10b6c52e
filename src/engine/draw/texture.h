#pragma once
// Pixels on the graphics card.
#include "engine/core.h"

namespace engine {
class Texture : public Counted {                             // pixels on the graphics card
 public:
  std::string name;                                          // "" when it has none
  Vec2i size;
  void Set(Vec2i size, const void* rgba);                    // the first row is the top one; colours not multiplied by their opacity
  static Shared<Texture> Find(std::string_view);             // a target by name
  Texture();
  Texture(const Texture&) = delete;
  ~Texture() override;
 protected:
  friend struct Gpu;
  std::uint32_t handle_ = 0, serial_, version_ = 0;          // serial: never used twice; version: grows when the pixels change
  bool fromBottom_ = false, opaque_ = false, repeats_ = false;       // fromBottom: its first row is the bottom one, as in all that is drawn into
  std::vector<std::uint8_t> waiting_;                        // premultiplied pixels that are not on the graphics card yet
};
class Target : public Texture {                              // a texture that a camera draws into
 public:
  explicit Target(Vec2i size);                               // pixels are made at the first draw
  ~Target() override;
  static Shared<Target> Find(std::string_view);              // "Photo 640x360": the same text is the same target while somebody holds it
};
}  // namespace engine
