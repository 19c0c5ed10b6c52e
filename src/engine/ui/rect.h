#pragma once
// The size and place of an object inside its parent.
#include <array>

#include "engine/core.h"

namespace engine {
// Parts of the parent, from its bottom left.
struct Anchors {
  Vec2 min{.5f, .5f}, max{.5f, .5f}, pivot{.5f, .5f};
  bool operator==(const Anchors&) const = default;

  // "center" "top-left" "fill" "fill-top", or six numbers.
  static bool Parse(std::string_view, Anchors&);

  std::string Print() const;
};

// Gives its object a size.
class Rect : public Component, public Placed {
 public:
  FIELDS(at, pos, size)

  Anchors at;
  Vec2 pos;   // of the pivot, from the anchors
  Vec2 size;  // added to the distance of the anchors

  // Worked out when asked, like the next three.
  Vec2 Size() const;

  // In the world: bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> Corners() const;

  // From the pivot, as the local positions of its children; ignores z.
  Vec2 ToLocal(Vec3 screen) const;

  Vec3 ToScreen(Vec2 local) const;

  // Places what Row, Column, Grid and Fitter below decide.
  void LayoutNow();

 private:
  friend struct UiTree;
  Vec2 Place() const override;
  void SetPlace(Vec2) override;

  // What the anchors refer to.
  void Above(Vec2& size, Vec2& pivot) const;
};
}  // namespace engine
