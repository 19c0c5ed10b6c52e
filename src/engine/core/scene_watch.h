#pragma once
// For the parts of the engine that tidy up between scenes.
#include "engine/core/scene.h"

namespace engine {
// Notices another active scene by asking. Unlike a listener it lasts beyond Loop::Reset.
class SceneWatch {
 public:
  // Since the last call.
  bool Changed() {
    if (scene_ == Scenes::Active()) return false;
    scene_ = Scenes::Active();
    return true;
  }

 private:
  std::string scene_;
};
}  // namespace engine
