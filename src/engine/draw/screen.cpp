// The window, its context, and when a frame is drawn.
#include <EGL/egl.h>
#include <SDL.h>
#include <SDL_image.h>
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include "engine/core/library.h"
#include "engine/core/rest.h"
#include "engine/data/files.h"
#include "engine/draw/frame.h"
#include "engine/draw/pictures.h"
#include "engine/draw/scene_drawer.h"
#include "engine/draw/screen_hold.h"
#include "engine/draw/screen_pixels.h"

namespace engine {
namespace {
struct {
  Vec2i size{1280, 720};
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  bool shown = false, failed = false, focused = true, minimized = false;
  bool stale = true;              // the window shows nothing of ours yet, or lost it
  bool keeps = false;             // its pixels outlive the exchange of buffers
  Uint64 drawn = 0, touched = 0;  // when
} screen;

Lasting<bool> held;

const Vec2i smallestWindow{640, 360};  // the smallest letters can just be read

bool StartVideo() {
  if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a tap comes once, as a touch
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");  // lets us ask for windows that keep their pixels
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  // Spares the search for a display and its complaints.
  if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    Log::Error(std::string("no way to draw: ") + SDL_GetError());
    return false;
  }
  SDL_StopTextInput();  // on by default: the first keys would go to an input method
  return true;
}

void UseSize(Vec2i size) {
  if (size == screen.size || size.x <= 0 || size.y <= 0) return;
  screen.size = size;
  screen.stale = true;
  if (Gpu::Exists()) Atlas::Drop();  // glyphs and pictures are made for the new scale
}

Vec2i Drawable() {
  Vec2i size = screen.size;
  if (screen.window) SDL_GL_GetDrawableSize(screen.window, &size.x, &size.y);
  return size;
}

// The screens are laid out for shapes from 4:3 to 20:9. A window outside of them gets bars.
void FitToWindow() {
  const Vec2i window = Drawable();
  UseSize({std::min(window.x, window.y * 20 / 9), std::min(window.y, window.x * 3 / 4)});
  screen.stale = true;
}
}  // namespace

bool MakeContext() {
  if (screen.context) return true;
  if (screen.failed || !StartVideo()) {
    screen.failed = true;
    return false;
  }
  setenv("LP_NUM_THREADS", "4", 0);  // the software rasteriser: more only wait for each other
  // The driver writes its cache of shaders through mapped memory: on a full disk that would end the program.
  constexpr std::uintmax_t roomForShaders = 8 << 20;
  std::error_code missing;  // there was not even room for the folder
  const auto space = std::filesystem::space(Paths::Data(), missing);
  if (missing || space.available < roomForShaders) setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
  const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                       (screen.shown ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
  screen.window =
      SDL_CreateWindow("Funfair", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, screen.size.x, screen.size.y, flags);
  screen.context = screen.window ? SDL_GL_CreateContext(screen.window) : nullptr;
  if (!screen.context) {
    Log::Error(std::string("no way to draw: ") + SDL_GetError());
    screen.failed = true;
    return false;
  }
  if (screen.shown) SDL_SetWindowMinimumSize(screen.window, smallestWindow.x, smallestWindow.y);
  SDL_GL_SetSwapInterval(0);
  // Without a graphics card copying a whole window costs more than drawing a small change.
  if (EGLSurface surface = eglGetCurrentSurface(EGL_DRAW); surface != EGL_NO_SURFACE) {
    EGLint behaviour = 0;
    eglSurfaceAttrib(eglGetCurrentDisplay(), surface, EGL_SWAP_BEHAVIOR, EGL_BUFFER_PRESERVED);
    screen.keeps = eglQuerySurface(eglGetCurrentDisplay(), surface, EGL_SWAP_BEHAVIOR, &behaviour) &&
                   behaviour == EGL_BUFFER_PRESERVED;
  }
  return true;
}

bool Gpu::Exists() { return screen.context; }

bool Gpu::Ready() { return MakeContext(); }

// A window may come back without the focus, so both events tell the same.
static void RestWhileAway() {
  const bool away = screen.shown && (screen.minimized || !screen.focused);
  if (away == Loop::Resting()) return;
  Loop::Rest(away);
  Loop::paused(away);
  Loop::focused(!away);
}

namespace Screen {
bool Open(Vec2i size, bool hidden) {
  // Who plays by steps sees no request to quit, which SDL would make of Ctrl+C: there the signal ends the program.
  if (hidden) SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  if (!hidden && !StartVideo()) return false;
  const std::string_view driver = hidden ? "" : SDL_GetCurrentVideoDriver();
  screen.shown = !hidden && driver != "offscreen" && driver != "dummy";
  // SDL makes a window that nobody sees where the display cannot be opened. Who asks for one gets it: as good as
  // hidden.
  const char* wanted = std::getenv("SDL_VIDEODRIVER");
  if (!hidden && !screen.shown && (!wanted || !*wanted)) return false;
  if (screen.shown && screen.window) SDL_ShowWindow(screen.window);
  Resize(size);
  if (!screen.shown) return true;
  if (!MakeContext()) return false;
  FitToWindow();
  return true;
}

Vec2i Size() { return screen.size; }

void Resize(Vec2i size) {
  if (!screen.shown || !screen.window) return UseSize(size);
  SDL_SetWindowSize(screen.window, size.x, size.y);
  FitToWindow();
}

bool Save(const std::string& png) { return SavePicture(png, {}); }

void Hold(bool on) { *held = on; }

bool IsHeld() { return *held; }

SDL_Window* Window() { return screen.window; }

Vec2 FromWindow(Vec2 points) {
  if (!screen.window || !screen.shown) return {points.x, float(screen.size.y) - points.y};
  Vec2i window;
  SDL_GetWindowSize(screen.window, &window.x, &window.y);
  const Vec2i pixels = Drawable();
  const Vec2i bar{(pixels.x - screen.size.x) / 2, (pixels.y - screen.size.y) / 2};
  return {points.x * float(pixels.x) / float(std::max(1, window.x)) - float(bar.x),
          float(pixels.y - bar.y) - points.y * float(pixels.y) / float(std::max(1, window.y))};
}

void OnEvent(const SDL_Event& event) {
  auto focus = [](bool on) {
    screen.focused = on;
    RestWhileAway();
  };
  auto rest = [](bool on) {
    screen.minimized = on;
    RestWhileAway();
  };
  switch (event.type) {
    case SDL_QUIT: Loop::Quit(); break;
    case SDL_APP_WILLENTERBACKGROUND: rest(true); break;
    case SDL_APP_DIDENTERFOREGROUND: rest(false); break;
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          if (screen.shown) FitToWindow();
          break;
        case SDL_WINDOWEVENT_EXPOSED: screen.stale = true; break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: focus(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST: focus(false); break;
        case SDL_WINDOWEVENT_MINIMIZED: rest(true); break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
          screen.stale = true;
          rest(false);
          break;
        default: break;
      }
      break;
    default: break;
  }
}
}  // namespace Screen

std::vector<std::uint8_t> ScreenPixels(const std::vector<Ref<Object>>& tops) {
  if (!Gpu::Ready()) return {};
  DrawFrame({.tops = tops.empty() ? nullptr : &tops, .exact = true});
  Texture& picture = FramePicture();
  std::vector<std::uint8_t> rgba;
  FrameSurface().Read(picture, rgba);
  const int row = picture.size.x * 4;
  // It comes with the bottom row first.
  for (int y = 0; y < picture.size.y / 2; ++y)
    std::swap_ranges(rgba.begin() + y * row, rgba.begin() + (y + 1) * row,
                     rgba.begin() + (picture.size.y - 1 - y) * row);
  return rgba;
}

bool SavePicture(const std::string& png, const std::vector<Ref<Object>>& tops) {
  std::vector<std::uint8_t> rgba = ScreenPixels(tops);
  if (rgba.empty()) return false;
  const Vec2i size = FramePicture().size;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), size.x, size.y, 32, size.x * 4, SDL_PIXELFORMAT_RGBA32);
  const bool good = surface && OpenLibraries({"SDL2_image"}) && IMG_SavePNG(surface, png.c_str()) == 0;
  SDL_FreeSurface(surface);
  if (!good) Log::Error(png + ": " + SDL_GetError());
  return good;
}

namespace {
void Draw() {
  if (!screen.shown || screen.minimized || !screen.context) return;
  if (*held && !screen.stale) return;
  const Uint64 now = SDL_GetTicks64();
  // Nobody plays: a frame a second is enough.
  if (!screen.focused && !screen.stale && now - screen.drawn < 1000) return;
  screen.drawn = now;
  if (Pointer::Held() || Pointer::Released() || !(Pointer::Delta() == Vec2())) screen.touched = now;
  const bool inWindow = screen.keeps && Drawable() == screen.size;
  const Uint64 rest = now - screen.touched;
  const bool changed = DrawFrame({.window = inWindow,
                                  .anew = screen.stale,
                                  .patient = !screen.stale,
                                  .idle = rest > 5000   ? 2
                                          : rest > 2000 ? 1
                                                        : 0});
  if (!changed) return;
  screen.stale = false;
  if (!inWindow) Surface::Present(FramePicture(), Drawable());
  SDL_GL_SwapWindow(screen.window);
}

const Loop::Hook draw(Phase::Draw, &Draw);
}  // namespace
}  // namespace engine
