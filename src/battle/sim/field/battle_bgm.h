#pragma once
#include "app/engine.h"

// The music of each wave. Waves count from 0.
class BattleBGM : public Entity {
 public:
  // Music that plays already goes on untouched.
  void PlayBGM(std::int64_t questID, int waveIndex);

  // A jingle when the wave has a boss.
  void PlayBossBGM(std::int64_t questID, int waveIndex);

 private:
  std::string sheet, cue;  // what plays; empty before the first wave
};
