#pragma once
#include "app/panel_base.h"
#include "scenario/player/adv_panel_base.h"

// The panel of the scenario scene: it knows no commands beyond those of every panel.
class AdvPanel : public AdvEngine::AdvPanelBase {
 public:
  FIELDS()

  bool OtherCommand(bool isLoop, const AdvEngine::ScenarioCommand&) override { return isLoop; }

  void DeleteObj() override {}
};

// Plays the scenario that AdvInfo names. The loading screen stays until it can begin.
class AdvScene : public AppFw::SceneBase {
 public:
  FIELDS(advPanel)
  Task DoAwake() override;

  // Starts the panel on what AdvInfo says now.
  void Reload();

  Ref<AdvPanel> advPanel;
};

// Holds the scene's panel, and a window with sliders for the scenario's three volumes.
class AdvRootPanel : public AppFw::PanelBase {
 public:
  FIELDS(m_menu)
  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;
  void DoUpdate() override;

  Ref<AdvPanel> m_advPanel;
  bool m_menu = false;  // the window is shown

 private:
  // A slider, the label below it, and the volume that it moves.
  struct Knob {
    Ref<Slider> slider;
    Ref<Text> label;
    float* volume;
  };

  Ref<Object> m_menuWindow;
  std::vector<Knob> knobs;
};
