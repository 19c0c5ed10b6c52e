#pragma once
#include "app/scene_base.h"

// The park tab: the whole island from above. AreaMapPanel does the work.
class AreaMapScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;

  // The map has no sound of its own.
  void PlaySE() {}
};
