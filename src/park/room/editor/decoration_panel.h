#pragma once
#include "app/panel_base.h"

// Holds the stock room, and the question whether to go on with a battle.
class DecorationPanel : public AppFw::PanelBase {
 public:
  FIELDS(outSideButton)
  Ref<Button> outSideButton;  // behind the stock room, and shown with it

  Task DoAwake() override;
  Task OnBusiness() override;

  // A StockRoom::Type. SHOP leads to the menu's shop; any other value than STOCK opens the stock room as a shop.
  void OnClickStockRoomBtn(int type);

  void ShowResumeBattleUI();

 private:
  Task OpenStockRoom(int type);

  Ref<Object> StockRoomPanle;
};
