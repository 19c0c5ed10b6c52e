#include "battle/sim/field/battle_camera.h"

#include "battle/sim/battle_manager.h"

namespace {
constexpr Vec3 kMiddle{147.5f, 20, -150};

// What holds the camera during a shake stands at the origin, so its local place is its place without the shake.
Task Glide(Ref<Camera> camera, Vec3 position, std::optional<float> size, float moveTime) {
  const Vec3 startPosition = camera->GetObject().LocalPosition();
  const float startSize = camera->size;
  for (float elapsed = 0; camera;) {
    elapsed += Clock::delta;
    const float ratio = elapsed < moveTime ? elapsed / moveTime : 1;
    camera->GetObject().SetLocalPosition(Lerp(startPosition, position, ratio));
    if (size) camera->size = Lerp(startSize, *size, ratio);
    if (ratio == 1) co_return;
    co_await NextFrame();
  }
}
}  // namespace

void BattleCamera::MoveCameraToFocusMiddleTwoCamp() {
  const Ref<WaveBattle> wave = BattleManager::instance()->WaveBattle;
  if (!wave || wave->EnemyAliveNum < 1 || !wave->EnemyBattleUnitList.front()->UnitGo) return;
  MoveTo(kMiddle, .01f);
}

void BattleCamera::MoveTo(Vec3 position, float moveTime) { start(position, {}, moveTime); }

void BattleCamera::MoveToAndZoom(Vec3 position, float size, float moveTime) { start(position, size, moveTime); }

void BattleCamera::start(Vec3 position, std::optional<float> size, float moveTime) {
  Stop();
  if (const Ref<Camera> camera = Camera::Main())
    move_ = BattleManager::instance()->StartTask(Glide(camera, position, size, moveTime));
}
