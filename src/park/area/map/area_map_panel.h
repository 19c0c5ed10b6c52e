#pragma once
#include "app/panel_base.h"

// The map of the park.
class AreaMapPanel : public AppFw::PanelBase {
 public:
  FIELDS()
  Task DoAwake() override;
  Task OnBusiness() override;
  bool isTutorial = false;
  int tutorialWave = 0;
};
