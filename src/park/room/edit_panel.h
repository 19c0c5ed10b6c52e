#pragma once
#include "app/panel_base.h"

// What lies over the room while it is edited, on "EditCanvas".
class EditPanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(EditMode, TOP, PURCHASE, INSTALLATION, DECOSELECT, MAX)
  FIELDS()
  Task DoAwake() override;
  Task OnBusiness() override;

  // Shows that child of the panel's second child.
  void SetMode(EditMode);

  void OnMyHeloSelectBtnClicked();
};

// Holds the stock room, and the question whether to go on with a battle.
class DecorationPanel : public AppFw::PanelBase {
 public:
  FIELDS()
  static constexpr int kStock = 0;  // the stock room with what the player owns
  Task DoAwake() override;
  Task OnBusiness() override;
  void OnClickStockRoomBtn(int type);
  void ShowResumeBattleUI();
};
