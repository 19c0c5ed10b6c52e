#pragma once
// Canvases, and what acts on a whole branch of one.
#include "engine/draw.h"
#include "engine/ui/rect.h"

namespace engine {
// The root of a tree of rectangles; without a camera it lies over everything.
class Canvas : public Component {
 public:
  FIELDS(camera, order, ownOrder, sortingLayer, fixed, touch)
  Ref<Camera> camera;  // none: over all cameras, by order
  int order = 0;
  bool ownOrder = false;
  SortingLayer sortingLayer = SortingLayer::Default;
  bool fixed = false;  // stays where its object stands instead of following the camera
  bool touch = true;   // false for backgrounds: no hits, not counted by Pointer::OverUi

  // Pixels to one canvas unit.
  float Scale() const;

  // Size of the view in canvas units.
  Vec2 Units() const;

 protected:
  void OnCreate() override;

 private:
  friend class Rect;
  Pose Seat() const;
};

// Says how many units a canvas has, whatever the screen's pixels.
class CanvasScaler : public Component {
 public:
  FIELDS(reference, match)
  Vec2 reference{1280, 960};
  float match = 0;  // 0: the width is that of the reference, 1: the height
};

// Fades all that lies below it, and decides whether that takes touches.
class Group : public Component {
 public:
  FIELDS(opacity, interactive, catches)
  float opacity = 1;
  bool interactive = true, catches = true;
};

// Shows its children only where the picture is opaque.
class Mask : public Component {
 public:
  FIELDS(picture, hole)
  Shared<Picture> picture;
  bool hole = false;
};

// Shows its children only inside its rectangle.
class ClipRect : public Component {
 public:
  FIELDS()
};
}  // namespace engine
