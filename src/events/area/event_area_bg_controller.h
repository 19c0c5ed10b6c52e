#pragma once
#include "app/engine.h"

namespace EventArea {
// On the scenery of an event: gives it its camera, and its part for the day or the night.
class EventAreaBgController : public Component {
 public:
  FIELDS()

  // A second call only changes the camera.
  void Initialize(std::int64_t eventId, Ref<Camera> camera);

 private:
  void PlacePart(Ref<TemplateAsset> part, bool isNoon);
  void TurnWheel(bool isNoon);

  Ref<Object> _backCanvasTransform, _frontCanvasTransform;
  Ref<Object> _timeStatusTransform;  // the part, once it has come
  Ref<Animator> _ferrisWheelAnimator;
};
}  // namespace EventArea
