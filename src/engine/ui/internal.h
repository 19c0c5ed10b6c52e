#pragma once
// For the source files of engine/ui only.
#include "engine/core/internal.h"
#include "engine/draw/batch.h"
#include "engine/ui.h"

namespace engine {
struct Frame2 { Vec2 size, pivot{.5f, .5f}; };               // what the anchors of a child refer to

// Reaches into the tree for those who walk all of it each frame: layout, drawing, pointer.
struct UiTree {
  static const std::vector<Object*>& ChildrenOf(const Object& o) { return o.children_; }
  static Object* ParentOf(const Object& o) { return o.parent_; }
  static bool Shown(const Object& o) { return o.active_ && !o.dying_; }
  static Rect* RectOf(const Object& o) { return static_cast<Rect*>(o.rect_); }
  static Canvas* CanvasOn(const Object&);                    // the canvas component of this very object
  static Canvas* RootCanvas(const Object&);                  // the topmost canvas above an object, itself included

  // From the parent's rectangle to that of a child, without asking the whole chain above.
  static Frame2 FrameOf(const Rect& r, const Frame2& above) {
    const Vec2 span = r.at.max - r.at.min;
    return {{above.size.x * span.x + r.size.x, above.size.y * span.y + r.size.y}, r.at.pivot};
  }
  static Frame2 FrameOn(const Object&);                      // the same by asking; of a canvas without a rectangle: its view
  static Pose LocalOf(const Object& o, const Rect* r, const Frame2& above);      // its local pose
  static Pose PoseOf(const Object& o, const Rect* r, const Frame2& above);       // the same with the Motion block

  static void Draw(Graphic& g, Painter& p, const Box& box) { g.Draw(p, box); }
  static void Layout(Object& top);                           // runs the groups at and below an object
};

// What a component is to those walks.
enum class Role : unsigned char { Other, Graphic, Renderer, Mask, Clip, Group, Layout };
Role RoleOf(const Component&);
struct Corner2 { Vec2 low, high; };
Corner2 OnScreen(const Rect&);                               // lower left and upper right corner, in screen points
bool IsUpright(const Component&);                            // a slider or bar that is higher than wide
}  // namespace engine
