// The atlas: small pictures and glyphs share large pages, so that a screen needs few draw calls.
#include <algorithm>
#include <cstring>
#include "engine/draw/pictures.h"
#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

namespace engine::Atlas {
namespace {
struct Page {
  int side;
  Shared<Texture> texture = new Texture;
  stbrp_context packer;
  std::vector<stbrp_node> nodes;

  // used: of a dropped page; none: a fresh one.
  Page(int s, Shared<Texture> used) : side(s), nodes(std::size_t(s)) {
    stbrp_init_target(&packer, side, side, nodes.data(), side);
    if (used) {
      texture = used;
      Gpu::Touch(*used);  // the same place will hold something else
    } else {
      Gpu::MakeBlank(*texture, {side, side}, false);
    }
  }
};

// In screens full of pixels: what a new scene may take over, and what no scene needs at one time.
constexpr int screensTakenOver = 6, screensAtMost = 32;

std::vector<std::unique_ptr<Page>> pages;
std::vector<Shared<Texture>> dropped;  // the frame being recorded still shows them

// Those of earlier frames. New pages take them over for a while: clearing fresh memory takes longer than drawing into
// it.
std::vector<Shared<Texture>> spare;
std::uint64_t spareUntil = 0;  // by Pictures::frame
constexpr int kSpareFrames = 300;

Shared<Texture> TakeSpare(int side) {
  const auto fitting = std::ranges::find_if(spare, [side](auto& texture) { return texture->size.x == side; });
  if (fitting == spare.end()) return {};
  Shared<Texture> texture = *fitting;
  spare.erase(fitting);
  return texture;
}

std::uint32_t generation = 1;
Spot white;

// A page takes all its memory at once, so it is small; where everything has more pixels, it has more too.
int PageSide() { return PictureScale() < 1.45f ? 1024 : 2048; }
}  // namespace

bool Suits(Vec2i size) {
  const int side = PageSide();
  return size.x <= side / 2 && size.y <= side / 2 && size.x * size.y <= side * side / 16;
}

Spot Add(Vec2i size, const std::uint8_t* pixels) {
  const int side = PageSide();
  if (size.x <= 0 || size.y <= 0 || size.x > side - 2 || size.y > side - 2) return {};
  stbrp_rect place{};
  place.w = size.x + 2;
  place.h = size.y + 2;
  if (pages.empty() || !stbrp_pack_rects(&pages.back()->packer, &place, 1)) {
    pages.push_back(std::make_unique<Page>(side, TakeSpare(side)));
    stbrp_pack_rects(&pages.back()->packer, &place, 1);
  }
  // The border repeats the edge: a picture drawn between pixels must not take in its neighbour.
  const std::size_t width = std::size_t(size.x), row = width + 2;
  static std::vector<std::uint8_t> framed;
  framed.resize(row * std::size_t(place.h) * 4);
  for (int y = 0; y < place.h; ++y) {
    const std::uint8_t* from = pixels + std::size_t(std::clamp(y - 1, 0, size.y - 1)) * width * 4;
    std::uint8_t* to = &framed[std::size_t(y) * row * 4];
    std::memcpy(to, from, 4);
    std::memcpy(to + 4, from, width * 4);
    std::memcpy(to + 4 + width * 4, from + (width - 1) * 4, 4);
  }
  Texture& texture = *pages.back()->texture;
  Gpu::UploadPart(texture, {place.x, place.y, place.w, place.h}, framed.data());
  const float unit = 1.f / float(pages.back()->side);
  return {&texture, float(place.x + 1) * unit, float(place.y + 1) * unit, float(place.x + 1 + size.x) * unit,
          float(place.y + 1 + size.y) * unit};
}

Spot White() {
  if (!white.texture) {
    const std::uint8_t pixels[16] = {255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255};
    white = Add({2, 2}, pixels);
    white.opaque = true;
    white.left = white.right = (white.left + white.right) / 2;
    white.top = white.bottom = (white.top + white.bottom) / 2;
  }
  return white;
}

std::uint32_t Generation() { return generation; }

void Drop() {
  for (auto& page : pages) dropped.push_back(page->texture);
  pages.clear();
  white = {};
  ++generation;
}

long PixelsHeld() {
  long sum = 0;
  for (auto& page : pages) sum += long(page->side) * page->side;
  return sum;
}

void BeginFrame(bool newScene) {
  if (PixelsHeld() > Screenfuls(newScene ? screensTakenOver : screensAtMost)) Drop();
  if (!dropped.empty()) spareUntil = Pictures::frame + kSpareFrames;
  std::ranges::move(dropped, std::back_inserter(spare));
  dropped.clear();
  if (Pictures::frame > spareUntil) spare.clear();
}
}  // namespace engine::Atlas
