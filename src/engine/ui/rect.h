#pragma once
// The size and place of an object inside its parent.
#include <array>

#include "engine/core.h"

namespace engine {
struct Anchors {                                             // parts of the parent, from its bottom left
  Vec2 min{.5f, .5f}, max{.5f, .5f}, pivot{.5f, .5f};
  bool operator==(const Anchors&) const = default;
  static bool Parse(std::string_view, Anchors&);             // "center" "top-left" "fill" "fill-top", or six numbers
  std::string Print() const;
};
class Rect : public Component, public Placed {               // gives its object a size
 public:
  FIELDS(at, pos, size)
  Anchors at; Vec2 pos, size;                                // pos: pivot from the anchors; size: added to the distance of the anchors
  Vec2 Size() const;                                         // worked out when asked, like the next three
  std::array<Vec3, 4> Corners() const;                       // in the world: bottom left, top left, top right, bottom right
  Vec2 ToLocal(Vec3 screen) const;                           // from the pivot, as the local positions of its children; ignores z
  Vec3 ToScreen(Vec2 local) const;
  void LayoutNow();                                          // places what Row, Column, Grid and Fitter below decide
 private:
  friend struct UiTree;
  Vec2 Place() const override; void SetPlace(Vec2) override;
  void Above(Vec2& size, Vec2& pivot) const;                 // what the anchors refer to
};
}  // namespace engine
