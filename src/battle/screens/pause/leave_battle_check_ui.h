#pragma once
#include "app/engine.h"

// Asks whether to retreat, and shows what would be left behind. The popup "LeaveBattle".
class LeaveBattleCheckUI : public Component {
 public:
  FIELDS(MiracleText, GoldText, SiliverText, CopperText, DetailText, OkBtn, CancelBtn)

  // Ends the battle as a defeat.
  void OnOkBtnClicked();

  // The popup's level closes it.
  void OnCancelBtnClicked();

 protected:
  void OnEnable() override;

 private:
  void setAnswered(bool answered);

  Ref<Text> MiracleText, GoldText, SiliverText, CopperText, DetailText;
  Ref<Button> OkBtn, CancelBtn;
  bool isClick = false;
};
