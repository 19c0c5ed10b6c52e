#pragma once
#include "app/panel_base.h"

// In the room: go on with a battle that was broken off after a paid continue, or give it up.
// Template: "Battle/ResumeBattle".
class ResumeBattleUI : public AppFw::PanelBase {
 public:
  FIELDS()
  Task DoAwake() override;
  Task OnBusiness() override;
  Task HookOnShow() override;
  Task HookOnHide() override;

  void OnOkBtnClicked();

  // The saved battle is gone, whatever the server answers.
  void OnCancelBtnClicked();

 private:
  Task play(std::string state);
};
