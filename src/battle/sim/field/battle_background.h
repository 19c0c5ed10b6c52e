#pragma once
#include "app/engine.h"

// The picture behind a wave, and what drifts over it.
class BattleBackground : public Entity {
 public:
  void Initialize(Ref<Object> bgGo);
  void UpdateBackGround(std::int64_t questID, int waveIndex);
  void ShowHideMask(bool visible);
  void ShakeCamera(float x, float y, float time);
};
