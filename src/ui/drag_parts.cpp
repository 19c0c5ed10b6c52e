#include "ui/drag_parts.h"

#include <cstdlib>

REGISTER(DragParts, Component)

void DragParts::OnStart() {
  const std::string& name = GetObject().name;
  if (auto x = name.rfind('x'); x != std::string::npos && x > name.rfind('_') + 1)
    rows_ = float(std::atof(name.c_str() + x + 1));
  GetObject().GetOrAdd<PointerEvents>()->drag.Add({this, &DragParts::OnDrag});
}

void DragParts::OnDrag(const PointerEvent& event) {
  const Vec3 at = GetObject().LocalPosition();
  Ref<Rect> space = GetObject().Parent()->Get<Rect>();  // cells are counted in units of the canvas, not in pixels
  const Vec2 before = event.at - event.delta;
  pending_ = pending_ + space->ToLocal({event.at.x, event.at.y, 0}) - space->ToLocal({before.x, before.y, 0});
  Vec2 move;
  if (pending_.x > gridW) {
    pending_.x -= gridW;
    move.x = gridW;
  }
  if (pending_.x < -gridW) {
    pending_.x += gridW;
    move.x = -gridW;
  }
  if (pending_.y > gridH) {
    pending_.y -= gridH;
    move = {-addGridW, gridH};  // a row further is also a step sideways
  }
  if (pending_.y < -gridH) {
    pending_.y += gridH;
    move = {addGridW, -gridH};
  }
  if (at.y + move.y > 0 || at.y + move.y < -(7 - rows_) * gridH) {
    pending_ = {};
    return;
  }
  GetObject().SetLocalPosition(at + Vec3{move.x, move.y, 0});
}
