#pragma once
#include "engine/core.h"

namespace engine {
// Pixels on the graphics card.
class Texture : public Counted {
 public:
  std::string name;  // "" when it has none
  Vec2i size;

  // The first row is the top one; colours not multiplied by their opacity.
  void Set(Vec2i size, const void* rgba);

  // A target by name.
  static Shared<Texture> Find(std::string_view);

  Texture();
  Texture(const Texture&) = delete;
  ~Texture() override;

 protected:
  friend struct Gpu;
  std::uint32_t handle_ = 0, serial_, version_ = 0;  // serial: never used twice; version: grows when the pixels change

  // fromBottom: its first row is the bottom one, as in all that is drawn into.
  bool fromBottom_ = false, opaque_ = false, repeats_ = false;

  std::vector<std::uint8_t> waiting_;  // premultiplied pixels that are not on the graphics card yet
};

// A texture that a camera draws into.
class Target : public Texture {
 public:
  // Pixels are made at the first draw.
  explicit Target(Vec2i size);

  ~Target() override;

  // "Photo 640x360": the same text is the same target while somebody holds it.
  static Shared<Target> Find(std::string_view);
};
}  // namespace engine
