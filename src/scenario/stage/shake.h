#pragma once
#include "app/engine.h"

namespace AdvEngine {
// Swings a part of the stage to and fro, less and less, and removes its own object when that has come to rest.
class Shake : public Component {
 public:
  FIELDS()

  // x, y, z: where the target rests. The still picture swings along while it is shown. shakeSpeed: ticks for a swing.
  void Initialize(Ref<Object> target, float x, float y, float z, Ref<Object> still, float shakeSpeed);

  // Up and down, sideways, or both.
  void ShakeH(float shakeH);
  void ShakeW(float shakeW);
  void ShakeWH(float shakeH, float shakeW);

  bool m_isEnd = false;

 protected:
  void OnDestroy() override;

 private:
  Task Swing(float Vec3::* axis, float amplitude);
  void Place(Vec3 position);
  void Rest();

  Ref<Object> m_gameObject, m_still;
  Vec3 m_position;
  float m_shakeSpeed = 1;
  bool movedStill = false;
};
}  // namespace AdvEngine
