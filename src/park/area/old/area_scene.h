#pragma once
#include "app/panel_base.h"

// The early area "Stage01", which only the developers' menu opens. Its stage builds itself: area_layers.h.
class AreaScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
};

// The way back from it.
class AreaPanel01 : public AppFw::PanelBase {
 public:
  FIELDS()
  Task DoAwake() override;
  Task OnBusiness() override;
  void ChangeSystemMenuScene();
};

// An area with a scene of its own. All six share CommonAreaScene.
class PelmoraAreaScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
};
