#pragma once
// For tools and tests that want to know how the mixer is set.
#include "engine/media.h"

namespace engine::Sound {
// What SetCategoryVolume has set.
float CategoryVolume(Category category);
}  // namespace engine::Sound
