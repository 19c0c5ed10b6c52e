#pragma once
#include "app/panel_base.h"
#include "app/scene_info_manager.h"

// The scenes on the way from a tab to the present one.
struct HeaderInfo : ResettableScriptableObject {
  FIELDS(SceneList)
  std::vector<std::string> SceneList;
  void Init();
};

// Gives a screen a back button that leads through the scenes one after another.
class HeaderPanel : public AppFw::PanelBase {
 public:
  FIELDS(backButton)
  Task DoAwake() override;
  Task OnBusiness() override;

  // To that scene, if a way back may lead there; else home.
  void SceneChange(const std::string& name);

 private:
  void SetBackButtonEvent();
  void Back(bool home);
  Ref<Button> backButton;
};
