#pragma once
#include "engine/core.h"

// Lets so many frames pass, sixty to the second.
inline void StepFrames(int frames = 1) {
  for (int i = 0; i < frames; ++i) engine::Loop::Step(1 / 60.0);
}
