#pragma once
// For tools and tests that want to know how the mixer is set and what it plays.
#include "engine/media.h"

namespace engine::Sound {
// What SetCategoryVolume has set.
float CategoryVolume(Category category);

// A playback that has not been told to stop.
struct Sounding {
  std::string cue;
  Category category;
  bool loop;
  float seconds;   // since its start
  float loudness;  // that it has or is fading to, before the volume of its category
};

// Oldest first.
std::vector<Sounding> NowPlaying();
}  // namespace engine::Sound
