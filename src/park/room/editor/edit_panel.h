#pragma once
#include "app/panel_base.h"
class MyHeroSelect;
class MyRoomScene;
class WareHouseUI;

namespace Deco {
class DecorationData;
}

// What lies over the room while it is edited, on "EditCanvas".
class EditPanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(EditMode, TOP, PURCHASE, INSTALLATION, DECOSELECT, MAX)
  FIELDS(WareHousePanel, myRoomScene, infoBtn)
  Ref<WareHouseUI> WareHousePanel;  // may be absent

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  // The buttons for what MyRoomSceneStateManager says: nothing chosen, a piece chosen, or one being placed. buys: the
  // button that puts it down also pays for it.
  void ShowStep(bool buys = false);

  // Which child of the panel's second child is shown; MAX for none.
  EditMode Mode();

  // Names the chosen piece, and lets the button "くわしく" tell of it.
  void SetInfoTarget(Ref<Deco::DecorationData>);

  // Asks, then empties the room; wallpaper and floor stay.
  void OnAllStockBtnClicked();

  void OnBuyAndPutBtnClicked();
  void OnMyHeloSelectBtnClicked();

  // The choice of heroes has been closed.
  void CancelMyHeloSelect();

  // ---- for the piece that is moved over the map (MyRoomEditMoveState) ----
  void OnChangeToMyRoomBtnClicked();
  void OnDecorationInfoBtnClicked();
  void OnBackToWareHouseBtnClicked();

 private:
  void SetMode(EditMode);
  void AllStock();

  Ref<MyRoomScene> myRoomScene;
  Ref<MyHeroSelect> myHeroSelect;
  Ref<Button> infoBtn;  // the help
};
