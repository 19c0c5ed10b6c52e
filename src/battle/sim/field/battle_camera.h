#pragma once
#include "app/engine.h"

// Moves the main camera of a battle. A new move ends the last one; shakes go on around it.
class BattleCamera : public Entity {
 public:
  // Between both sides, as long as there is an enemy.
  void MoveCameraToFocusMiddleTwoCamp();

  void MoveTo(Vec3 position, float moveTime);

  // size: half the height that it shows.
  void MoveToAndZoom(Vec3 position, float size, float moveTime);

  // Leaves the camera where it is now.
  void Stop() { move_.Stop(); }

 private:
  void start(Vec3 position, std::optional<float> size, float moveTime);

  TaskHandle move_;
};
