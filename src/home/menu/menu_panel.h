#pragma once
#include "app/panel_base.h"
#include "home/menu/menu_info.h"
#include "shop/screen/shop_panel.h"

// The menu tab: menu, shop and account transfer, a page each. MenuInfo says which one opens and where the way back
// leads.
class MenuTopScene : public AppFw::SceneBase {
 public:
  FIELDS(MenuBaseGo, ShopBaseGo, DataMigrationGo)
  Task DoAwake() override;
  void DoStart() override;
  void OpenMenuTop();
  void OpenShop();
  void OpenDataMigration();
  void OnReturnBtnClicked();

  // Switches all three pages off.
  void HideGameObjects();

 private:
  void Open(Ref<Object> page, const char* title, const char* subTitle, const char* layout);
  Ref<Object> MenuBaseGo, ShopBaseGo, DataMigrationGo;
  MenuInfo::ReturnBtn returnBtn = MenuInfo::ReturnBtn::NONE;
};

// The page of the menu tab, with a button for each place.
class MenuPanel : public AppFw::PanelBase {
 public:
  FIELDS(MenuScene, ShopPanel, dataMigrationGo, menuAnimation)
  Task DoAwake() override;
  Task OnBusiness() override;

  // Opens what MenuInfo asks for.
  void InitMenu();

  void ChangeMenu(MenuInfo::Menu);
  void OnShopBtnClicked();
  void SpecialShopGotoBtn();
  void OnMyProfileBtnClicked();
  void OnItemListBtnClicked();
  void OnAlbumBtnClicked();
  void OnOptionBtnClicked();
  void OnHelpBtnClicked();
  void OnFriendBtnClicked();
  void OnSupportBtnClicked();
  void OnTitleBtnClicked();
  void OnTakeOverBtnClicked();
  void OnCacheClearBtnClicked();

 private:
  // The buttons go first.
  void Leave(Callback<void()> then);

  void LeaveFor(const std::string& scene);
  void OpenShop(MenuInfo::Shop);
  Ref<MenuTopScene> MenuScene;
  Ref<::ShopPanel> ShopPanel;
  Ref<Object> dataMigrationGo;  // the page whose panel is DataMigrationSettings
  Ref<Animator> menuAnimation;
};
