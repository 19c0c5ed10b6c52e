#include "scenario/stage/shake.h"

#include <cmath>

#include "app/game_const.h"

REGISTER(AdvEngine::Shake, Component)

namespace AdvEngine {
namespace {
constexpr float kRebound = -.8f;  // each swing, of the one before
constexpr float kAtRest = .01f;
}  // namespace

void Shake::Initialize(Ref<Object> target, float x, float y, float z, Ref<Object> still, float shakeSpeed) {
  m_gameObject = target;
  m_position = {x, y, z};
  m_still = still;
  m_shakeSpeed = shakeSpeed;
}

void Shake::ShakeH(float shakeH) {
  m_isEnd = false;
  StartTask(Swing(&Vec3::y, shakeH));
}

void Shake::ShakeW(float shakeW) {
  m_isEnd = false;
  StartTask(Swing(&Vec3::x, shakeW));
}

void Shake::ShakeWH(float shakeH, float shakeW) {
  ShakeH(shakeH);
  ShakeW(shakeW);
}

Task Shake::Swing(float Vec3::* axis, float amplitude) {
  for (float offset = amplitude; std::abs(offset) > kAtRest && m_gameObject && !m_isEnd;) {
    offset *= kRebound;
    if (std::abs(offset) < kAtRest) offset = 0;
    Vec3 position = m_gameObject->LocalPosition();
    position.*axis = m_position.*axis + offset;
    Place(position);
    co_await RealSeconds(Common::Global::m_fs * m_shakeSpeed);
  }
  Rest();
  Destroy(GetObject());
}

void Shake::Place(Vec3 position) {
  if (m_gameObject) m_gameObject->SetLocalPosition(position);
  movedStill = m_still && (movedStill || m_still->Active());
  if (movedStill) m_still->SetLocalPosition(position);
}

void Shake::Rest() {
  if (!std::exchange(m_isEnd, true)) Place(m_position);
}

// Also a shake that is cut short leaves nothing askew.
void Shake::OnDestroy() { Rest(); }
}  // namespace AdvEngine
