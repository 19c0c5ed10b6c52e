#pragma once
// For the source files of engine/ui only.
#include "engine/core/internal.h"
#include "engine/draw/batch.h"
#include "engine/ui.h"

namespace engine {
// What the anchors of a child refer to.
struct Frame2 {
  Vec2 size, pivot{.5f, .5f};
};

// Reaches into the tree for those who walk all of it each frame: layout, drawing, pointer.
struct UiTree {
  static const std::vector<Object*>& ChildrenOf(const Object& o) { return o.children_; }

  static Object* ParentOf(const Object& o) { return o.parent_; }

  static bool Shown(const Object& o) { return o.active_ && !o.dying_; }

  static Rect* RectOf(const Object& o) { return static_cast<Rect*>(o.rect_); }

  // The canvas component of this very object.
  static Canvas* CanvasOn(const Object&);

  // The topmost canvas above an object, itself included.
  static Canvas* RootCanvas(const Object&);

  // From the parent's rectangle to that of a child, without asking the whole chain above.
  static Frame2 FrameOf(const Rect& r, const Frame2& above) {
    const Vec2 span = r.at.max - r.at.min;
    return {{above.size.x * span.x + r.size.x, above.size.y * span.y + r.size.y}, r.at.pivot};
  }

  // The same by asking; of a canvas without a rectangle: its view.
  static Frame2 FrameOn(const Object&);

  // Its local pose.
  static Pose LocalOf(const Object& o, const Rect* r, const Frame2& above);

  // The same with the Motion block.
  static Pose PoseOf(const Object& o, const Rect* r, const Frame2& above);

  static void Draw(Graphic& g, Painter& p, const Box& box) { g.Draw(p, box); }

  // Runs the groups at and below an object.
  static void Layout(Object& top);
};

// What a component is to those walks.
enum class Role : unsigned char { Other, Graphic, Renderer, Mask, Clip, Group, Layout };
Role RoleOf(const Component&);

struct Corner2 {
  Vec2 low, high;
};

// Lower left and upper right corner, in screen points.
Corner2 OnScreen(const Rect&);

// A slider or bar that is higher than wide.
bool IsUpright(const Component&);
}  // namespace engine
