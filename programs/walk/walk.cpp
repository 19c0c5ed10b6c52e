#include "walk.h"

#include <fmt/format.h>
#include <SDL_image.h>
#include <cstdio>
#include <memory>

#include "engine/draw/screen_pixels.h"

namespace {
using Pixels = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Pixels NewPixels(int width, int height) {
  return {SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface};
}

void Announce(const std::string& file) {
  std::puts(file.c_str());
  std::fflush(stdout);
}
}  // namespace

Walk::Walk(Begin begin, std::string prefix) : Visit(begin), prefix_(std::move(prefix)) {}

std::string Walk::NextFile(const std::string& name) {
  return fmt::format("{}-{:02}-{}.png", prefix_, ++pictures_, name);
}

void Walk::Save(const std::string& name) {
  if (insteadOfPicture) return insteadOfPicture();
  const std::string file = NextFile(name);
  if (!Screen::Save(file)) throw Stuck("cannot write " + file);
  Announce(file);
}

void Walk::Strip(const std::string& name, int moments, double secondsBetween) {
  if (insteadOfPicture) {
    for (int i = 1; i < moments; ++i) Wait(secondsBetween);
    return insteadOfPicture();
  }
  constexpr int kColumns = 3;
  const std::string file = NextFile(name);
  const Vec2i cell{Screen::Size().x / 2, Screen::Size().y / 2};
  const Pixels strip = NewPixels(cell.x * kColumns, cell.y * ((moments + kColumns - 1) / kColumns));
  for (int i = 0; i < moments; ++i) {
    if (i > 0) Wait(secondsBetween);
    std::vector<std::uint8_t> rgba = ScreenPixels();
    const Pixels moment{SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), Screen::Size().x, Screen::Size().y, 32,
                                                           Screen::Size().x * 4, SDL_PIXELFORMAT_RGBA32),
                        SDL_FreeSurface};
    const SDL_Rect place{i % kColumns * cell.x, i / kColumns * cell.y, cell.x, cell.y};
    if (rgba.empty() || SDL_SoftStretchLinear(moment.get(), nullptr, strip.get(), &place) != 0)
      throw Stuck("cannot draw " + file);
  }
  if (IMG_SavePNG(strip.get(), file.c_str()) != 0) throw Stuck("cannot write " + file);
  Announce(file);
}

void Walk::Arrive(const std::string& scene) {
  WaitForScene(scene);
  Save(scene);
}

void Walk::Open(const std::string& button, const std::string& name) {
  Tap(button);
  Wait(1.2);
  Save(name);
}

void Walk::Look(const std::string& button, const std::string& name, const std::string& closeButton) {
  Open(button, name);
  if (closeButton.empty()) {
    Back();
  } else {
    Tap(closeButton);
  }
  Wait(.7);
}

Chapter::Chapter(const char* name, Begin begin, void (*play)(Walk&), const char* expected)
    : name(name), expected(expected), begin(begin), play(play) {
  All().push_back(this);
}

std::vector<const Chapter*>& Chapter::All() {
  static std::vector<const Chapter*> all;
  return all;
}
