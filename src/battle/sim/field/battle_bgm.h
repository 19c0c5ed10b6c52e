#pragma once
#include "app/engine.h"

// The music of each wave. Waves count from 0.
class BattleBGM : public Entity {
 public:
  // Music that plays already goes on untouched.
  void PlayBGM(std::int64_t questID, int waveIndex);

  // The alarm of a wave that has a boss; it sounds with the warning.
  static void PlayBossBGM(std::int64_t questID, int waveIndex);

 private:
  std::string sheet, cue;  // what plays; empty before the first wave
};
