#pragma once
#include "home/menu/menu_info.h"
#include "scout/scout_data.h"
#include "ui/popup_ui_base.h"
#include "ui/tap_outside.h"

class ErrorPopupPanel;

// A popup of the scout screens that shows one of its pages at a time. Its parent has the animator; its child "Black"
// is the dark around the page, all others hold pages.
class ScoutPopupHost : public PopupUIBase {
 public:
  FIELDS()
  void PopUpInAnimation();
  void PopUpOutAnimation();

  Ref<Button> PopupBlack() { return Get<Button>("Black"); }

  // Only the way out: the page hides the popup when that is over.
  void ClosePopUp() { PopUpOutAnimation(); }

 protected:
  // Comes in with that page alone.
  void ShowPage(Ref<Object> page);

  bool IsOpen() { return GetObject().Active(); }

 private:
  Task ReportEnd(Ref<Animator>);
};

// What the pages of such a popup share: the ways to leave them, and the way to draw from them.
class ScoutPage : public Component {
 public:
  FIELDS(RestrictionObj, errorPopupPanel)

  // Its button, the dark around it, the back key.
  virtual void OnCancelBtnClicked();

  // From a scout screen to a page of the shop, whose way back leads to the scouts.
  static void GoToShop(MenuInfo::Shop);

 protected:
  static constexpr float kCloseSeconds = .2f;

  void OnEnable() override;
  void OnDisable() override;

  // First thing at each opening.
  void Remember(Shared<ScoutData>, Shared<GachaInfo>);

  // Draws with the remembered option, once, unless the scout has ended; then the popup closes.
  void Draw(ScoutData::Choice = {});

  // The page and the popup with it.
  void Close();

  void ReleaseBackKey();
  Ref<ScoutPopupHost> Host();

  Shared<ScoutData> scoutData;
  Shared<GachaInfo> gachaInfo;
  bool CanCancelBtn = true;  // false while it closes

 private:
  Task CloseSoon();
  Task DrawAgain(ScoutData::Choice);

  Ref<Object> RestrictionObj;  // covers the page while its draw is on its way; may be none
  Ref<ErrorPopupPanel> errorPopupPanel;
  bool confirmed_ = false;
  TapOutside tapOutside_;
};
