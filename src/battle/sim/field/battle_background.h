#pragma once
#include <map>

#include "app/engine.h"
#include "battle/sim/quest/quest_data.h"

// The picture behind a wave, and what drifts over it.
class BattleBackground : public Entity {
 public:
  // A canvas with an image below it and the children "Effect" and "mask". Without one, nothing is shown.
  void Initialize(Ref<Object> bgGo);

  // Fetches and keeps the pictures of these waves, so that each is there the moment its wave begins.
  Task PreLoad(std::vector<WaveData> waves);

  // Nobody waits for the picture; until it comes, the old one stays. A wave without a background keeps the last one.
  void UpdateBackGround(std::int64_t questID, int waveIndex);

  // Dims it while heroes talk.
  void ShowHideMask(bool visible);

  // By x and y world units at most.
  void ShakeCamera(float x, float y, float time);

  Ref<Object> BgGo;

 private:
  // None: it cannot be loaded.
  TaskOf<Shared<Picture>> fetchPicture(int bgID);

  Task loadPicture(int bgID);
  void showEffects(int bgID);

  Ref<Image> bgImage;
  Ref<Object> effectsGo, maskGo;
  std::map<int, Shared<Picture>> pictures;  // by BgID
  int wantedBgID = 0;                       // a slow picture must not replace that of a later wave
};
