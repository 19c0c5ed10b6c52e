#pragma once
#include "app/engine.h"

// Moves the main camera of a battle.
class BattleCamera : public Entity {
 public:
  void MoveCameraToFocusMiddleTwoCamp();
  void MoveToAndZoom(Vec3 position, float size, float moveTime);
};
