#include "engine/draw/window_icon.h"

#include <SDL.h>

#include "engine/data/files.h"
#include "engine/draw/gpu.h"
#include "engine/draw/pixels.h"
#include "engine/draw/scene_drawer.h"

namespace engine {
void SetWindowIcon(const std::string& file) {
  constexpr int kSide = 64;
  const auto svg = ReadFile(file);
  if (!svg || !Screen::Window()) return;
  Pixels icon = PlanSvg(*svg, {kSide, kSide}, file.substr(0, file.rfind('/')))();
  if (icon.rgba.empty()) return;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(icon.rgba.data(), kSide, kSide, 32, kSide * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(Screen::Window(), surface);
  SDL_FreeSurface(surface);
}
}  // namespace engine
