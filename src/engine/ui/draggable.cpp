#include "engine/ui.h"

namespace engine {
// Lets its rectangle be dragged about on its canvas: a window of a tool.
class Draggable : public Component, public PointerTaker {
 public:
  FIELDS()

  bool Takes(PointerKind kind) const override { return kind == PointerKind::drag; }

  void Take(PointerKind, const PointerEvent& event) override {
    const Ref<Rect> rect = Get<Rect>();
    const Vec2 before = event.at - event.delta;
    rect->pos = rect->pos + (rect->ToLocal({event.at.x, event.at.y, 0}) - rect->ToLocal({before.x, before.y, 0}));
  }
};
REGISTER(Draggable, Component)
}  // namespace engine
