#pragma once
// For the source files of engine/ui only.
#include "engine/core/internal.h"
#include "engine/ui.h"

namespace engine {
struct UiTree {                                              // reaches what the layout, the drawing and the pointer need of a tree
  static Canvas* CanvasOn(const Object&);                    // the canvas component of this very object
  static Canvas* RootCanvas(const Object&);                  // the topmost canvas above an object, itself included
  static Rect* RectOf(const Object&);
};
}  // namespace engine
