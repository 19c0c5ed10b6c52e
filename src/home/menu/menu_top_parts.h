#pragma once
#include "home/menu/menu_panel.h"
#include "ui/popup_ui_base.h"

// Two pieces for a menu that is laid out otherwise; the present one uses neither.

// Some buttons of the menu, with the way to the title and the help as parts of this panel.
class MenuTopPopupPanel : public PopupUIBase {
 public:
  FIELDS(BackToTitlePanel, HelpPanel)
  Ref<Object> BackToTitlePanel, HelpPanel;  // each lies below an object that is switched on to show it

  void OpenOptionPanel();
  void OpenSupport();
  void OpenBackToTitleGo();
  void OpenHelp();

  // Asks, tells what will happen, then clears.
  void CacheClear();
};

// A title strip of the menu's own.
class MenuTopHeaderUI : public Component {
 public:
  FIELDS(MenuTopScene, MenuBaseGo, ShopBaseGo, MainText, SubText)
  Ref<::MenuTopScene> MenuTopScene;
  Ref<Object> MenuBaseGo, ShopBaseGo;
  Ref<Text> MainText, SubText;

  void OpenMenuTop();
  void OpenShop();
  void OnReturnBtnClicked();

 private:
  void Show(bool shop, const char* title, const char* hint);
};
