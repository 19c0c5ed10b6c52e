#include <algorithm>

#include "app/engine.h"

// For a rectangle that stretches with the window's height: where it would be lower than `height`, it keeps that many
// units and is drawn smaller instead.
class ShrinkToFit : public Component {
 public:
  FIELDS(height)
  float height = 480;  // between header and footer at 16:9

 protected:
  void OnLateUpdate() override {
    Ref<Rect> rect = Get<Rect>();
    const float room = rect->Size().y - added_;
    const float missing = std::max(0.f, height - room);
    if (room <= 0 || std::abs(missing - added_) < .5f) return;
    rect->size.y += missing - std::exchange(added_, missing);
    const float scale = room / (room + missing);
    GetObject().SetLocalScale({scale, scale, 1});
  }

 private:
  float added_ = 0;  // to the rectangle's own height
};

REGISTER(ShrinkToFit, Component)
