#pragma once
// The mouse wheel. A plain ScrollView follows it by itself.
#include "engine/ui.h"

namespace engine {
// On what rests on whole pages or rows: each notch of the wheel over it is one step.
class WheelSteps : public Component {
 public:
  FIELDS(back, forth)

  // The arrows that a notch presses, where a tap would reach them.
  Ref<Button> back, forth;

  // For what has no arrows. Above 0 towards the end.
  Event<void(int steps)> stepped;
};
}  // namespace engine
