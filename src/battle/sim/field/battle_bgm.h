#pragma once
#include "app/engine.h"

// The music of each wave.
class BattleBGM : public Entity {
 public:
  void PlayBGM(std::int64_t questID, int waveIndex);
  void PlayBossBGM(std::int64_t questID, int waveIndex);
};
