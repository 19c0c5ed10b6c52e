#pragma once
#include "app/engine.h"

// For calls from markup.
class AnimController : public Component {
 public:
  FIELDS()
  void Play(std::string state);
};

namespace Utility::AnimationPlayer {
// The first clip whose name contains it.
void PlayAnimation(Ref<Animator>, const std::string& part);
}  // namespace Utility::AnimationPlayer
