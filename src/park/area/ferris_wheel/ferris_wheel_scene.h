#pragma once
#include "app/scene_base.h"

// The ferris wheel, in which every hero has a gondola that grows with kiseki. FerrisWheelPanel does the work.
class FerrisWheelScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;

  // Fetches the player's gondolas.
  static Task UpdateData();

  // Pours kiseki into a hero's gondola, and shows nothing of it.
  static Task UpdateFerrisWheel(int unitID, float value);
};
