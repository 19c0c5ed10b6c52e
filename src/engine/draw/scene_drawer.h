#pragma once
// The seam between cameras (draw/) and canvases (ui/). For engine source files only.
//
// draw/ decides what is drawn and in which order, and walks the world; ui/ walks the tree below each canvas:
//   1. ui/ sets drawCanvas once, from a static initialiser.
//   2. For each canvas drawn, drawCanvas gets the canvas and a painter whose view is that of the canvas's camera, or
//      the screen's own (the world is then in screen points). It sets the painter's world to the canvas object's pose
//      and walks down in tree order. It leaves out canvases with `ownOrder`: these come as entries of their own (their
//      painter is new; clips and masks above them are for ui/ to repeat).
//   3. At the topmost object without a Rect below a canvas ui/ calls DrawFree, which draws all renderers from there
//      down, sorted. Where it meets an object with a Rect again it calls drawTree, which ui/ sets too: that object with
//      all below it, in tree order.
#include "engine/draw/batch.h"

union SDL_Event;
struct SDL_Window;

namespace engine {
// Set by ui/.
inline void (*drawCanvas)(Canvas&, Painter&) = nullptr;

// Set by ui/.
inline void (*drawTree)(Object&, Painter& parent) = nullptr;

// parent: the painter of the object above it.
void DrawFree(Object& top, Painter& parent);

// One thing in drawing order: a whole canvas, or a renderer of the world.
struct SceneEntry {
  Ref<Camera> camera;  // none: a canvas over all cameras

  // One of them.
  Ref<Canvas> canvas;
  Ref<Renderer> renderer;
};

// Back to front, screen only (no cameras with a target); for picking.
std::vector<SceneEntry> DrawingOrder();

// Those that draw to the screen, back to front.
std::vector<Ref<Camera>> CamerasInOrder();

// Draws these trees as they stand, whether their components are awake or not.
bool SavePicture(const std::string& png, const std::vector<Ref<Object>>& tops);

View ViewOf(const Camera&);

namespace Screen {
// ui/ reads the events and hands on all that are not pointer, keys or text: size, focus, closing.
void OnEvent(const SDL_Event&);

// Null before the first picture of a hidden screen.
SDL_Window* Window();

// SDL's points from the top left → pixels from the bottom left.
Vec2 FromWindow(Vec2 points);
}  // namespace Screen
}  // namespace engine
