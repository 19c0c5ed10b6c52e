#include "ui/ui_behavior.h"

REGISTER(UIBehavior::Offset, void)
REGISTER(UIBehavior, Component)

void UIBehavior::SetBasePosition(const Rect& rect) {
  const Vec2 low = rect.pos - Vec2{rect.size.x * rect.at.pivot.x, rect.size.y * rect.at.pivot.y};
  const Vec2 high = low + rect.size;
  basePosition = rect.pos;
  baseOffset = {.left = low.x, .right = high.x, .top = high.y, .bottom = low.y};
  baseAncherMin = rect.at.min;
  baseAncherMax = rect.at.max;
  basePivot = rect.at.pivot;
  baseRotation = {};
}
