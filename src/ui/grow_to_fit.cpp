#include <algorithm>

#include "app/engine.h"

// Scales its object up or down to the room that its parent has, whatever shape the window takes.
class GrowToFit : public Component {
 public:
  FIELDS(largest)
  float largest = 1.25f;

 protected:
  void OnLateUpdate() override {
    const Vec2 room = Get<Rect>("..")->Size();
    const Vec2 own = Get<Rect>()->Size();
    const float scale = std::min({room.x / own.x, room.y / own.y, largest});
    GetObject().SetLocalScale({scale, scale, 1});
  }
};

REGISTER(GrowToFit, Component)
