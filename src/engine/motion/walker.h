#pragma once
// Who walks on the floor along a path.
#include "engine/motion/floor.h"

namespace engine {
// Moves its object along a path on the floor, round the other walkers.
class Walker : public Component {
 public:
  FIELDS(radius, speed, acceleration, stoppingDistance, priority, stopped)
  float radius = .4f, speed = 1, acceleration = 100, stoppingDistance = .1f;
  int priority = 50;
  bool stopped = false;
  void SetPath(Path);
  void ClearPath();
  Vec2 Velocity() const;

  // Of its path; 0 without one.
  float Remaining() const;

 protected:
  void OnCreate() override;

 private:
  friend class Crowd;
  Path path_;
  std::size_t next_ = 0;
  Vec2 velocity_, mark_;            // mark: where it was at the last look whether it gets on
  float through_ = 0, looked_ = 0;  // seconds: walking through others while above 0; since the last look at its way
};
}  // namespace engine
