// Glyphs, drawn once for each size and stroke into the atlas.
#include "engine/draw/fonts.h"
#include <ft2build.h>
#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace engine::Fonts {
namespace {
struct Library {
  FT_Library free = nullptr;
  FT_Stroker stroker = nullptr;
  std::vector<FT_Face> faces;
  std::map<std::pair<std::string, int>, std::uint16_t> numbers;

  Library() {
    FT_Init_FreeType(&free);
    FT_Stroker_New(free, &stroker);
  }
};

Library& TheLibrary() {
  static auto* library = new Library;
  return *library;
}

struct Key {
  std::uint64_t glyph, size;  // face and glyph; quarters of a pixel and sixteenths of the stroke
  bool operator==(const Key&) const = default;
};

struct Hash {
  std::size_t operator()(const Key& k) const {
    return k.glyph * 0x9E3779B97F4A7C15ull ^ (k.size + (k.glyph >> 32)) * 0xC2B2AE3D27D4EB4Full;
  }
};

Glyph Draw(FT_Face face, std::uint32_t number, int quarters, int sixteenths) {
  Glyph out;
  FT_Glyph glyph = nullptr;
  if (!face || FT_Set_Char_Size(face, 0, quarters * 16, 72, 72) ||
      FT_Load_Glyph(face, number, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(face->glyph, &glyph))
    return out;
  Library& library = TheLibrary();
  if (sixteenths > 0 && glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
    FT_Stroker_Set(library.stroker, sixteenths * 4, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, library.stroker, 0, 1);
  }
  if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1) == 0) {
    auto* picture = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bitmap = picture->bitmap;
    if (bitmap.width > 0 && bitmap.rows > 0 && bitmap.pixel_mode == FT_PIXEL_MODE_GRAY) {
      // A clear rim of one pixel: a letter that leans, grows or lies between pixels fades there and is not cut off.
      const int width = int(bitmap.width) + 2, height = int(bitmap.rows) + 2;
      std::vector<std::uint8_t> pixels(std::size_t(width) * std::size_t(height) * 4);
      for (unsigned y = 0; y < bitmap.rows; ++y) {
        std::uint8_t* to = &pixels[(std::size_t(y + 1) * std::size_t(width) + 1) * 4];
        for (unsigned x = 0; x < bitmap.width; ++x, to += 4)
          to[0] = to[1] = to[2] = to[3] = bitmap.buffer[std::ptrdiff_t(y) * bitmap.pitch + std::ptrdiff_t(x)];
      }
      out = {Atlas::Add({width, height}, pixels.data()), {width, height}, picture->left - 1, picture->top + 1};
    }
  }
  FT_Done_Glyph(glyph);
  return out;
}
}  // namespace

std::uint16_t Face(const std::string& file, int index) {
  Library& library = TheLibrary();
  auto [it, fresh] = library.numbers.try_emplace({file, index}, std::uint16_t(library.faces.size()));
  if (fresh) {
    FT_Face face = nullptr;
    if (FT_New_Face(library.free, file.c_str(), index, &face)) {
      Log::Error("cannot read the font " + file);
      face = nullptr;
    }
    library.faces.push_back(face);
  }
  return it->second;
}

const Glyph& Find(std::uint16_t face, std::uint32_t glyph, float pixels, float stroke) {
  static std::unordered_map<Key, Glyph, Hash> drawn;
  static std::uint32_t generation = 0;
  if (generation != Atlas::Generation()) {
    drawn.clear();
    generation = Atlas::Generation();
  }
  const int quarters = std::clamp(int(std::lround(pixels * 4)), 4, 4000),
            sixteenths = std::clamp(int(std::lround(stroke * 16)), 0, 4000);
  auto [it, fresh] =
      drawn.try_emplace({std::uint64_t(face) << 32 | glyph, std::uint64_t(quarters) << 32 | std::uint64_t(sixteenths)});
  if (fresh) it->second = Draw(TheLibrary().faces[face], glyph, quarters, sixteenths);
  return it->second;
}
}  // namespace engine::Fonts
