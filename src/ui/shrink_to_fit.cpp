#include <algorithm>

#include "app/engine.h"

// For a rectangle that stretches with the window's height: where it would be lower than `height`, it keeps that many
// units and is drawn smaller instead. With `wide` it is made wider by as much, so that one which stretches in width too
// still fills the window.
class ShrinkToFit : public Component {
 public:
  FIELDS(height, wide)
  float height = 480;  // between header and footer at 16:9
  bool wide = false;

 protected:
  void OnLateUpdate() override {
    Ref<Rect> rect = Get<Rect>();
    const float room = rect->Size().y - added_;
    const float missing = std::max(0.f, height - room);
    const float scale = room / (room + missing);
    const float width = rect->Size().x - widened_;
    const float wider = wide ? width / scale - width : 0;
    if (room <= 0 || (std::abs(missing - added_) < .5f && std::abs(wider - widened_) < .5f)) return;
    rect->size.y += missing - std::exchange(added_, missing);
    rect->size.x += wider - std::exchange(widened_, wider);
    GetObject().SetLocalScale({scale, scale, 1});
  }

 private:
  float added_ = 0, widened_ = 0;  // to the rectangle's own height and width
};

REGISTER(ShrinkToFit, Component)
