#include "home/menu/menu_panel.h"

#include "app/app_scene_manager.h"
#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "assets/my_room_audio.h"
#include "assets/popup_cache.h"
#include "home/menu/popup_option.h"
#include "home/shell/header_controller.h"
#include "home/web/support_popups.h"
#include "net/api_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "shop/purchaser.h"
#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(MenuTopScene, AppFw::SceneBase)
REGISTER(MenuPanel, AppFw::PanelBase, OnShopBtnClicked, SpecialShopGotoBtn, OnMyProfileBtnClicked, OnItemListBtnClicked,
         OnAlbumBtnClicked, OnOptionBtnClicked, OnHelpBtnClicked, OnFriendBtnClicked, OnSupportBtnClicked,
         OnTitleBtnClicked, OnTakeOverBtnClicked, OnCacheClearBtnClicked)

static MenuInfo& Info() { return SceneInfoManager::GetSceneInfo<MenuInfo>(); }

void FeatureHooks::OpenShop(const std::string& page) {
  Info().Init();
  Info().SetMenu(MenuInfo::Menu::Shop);
  Info().SetShop(page == "Bp"        ? MenuInfo::Shop::Item
                 : page == "Special" ? MenuInfo::Shop::Special
                                     : MenuInfo::Shop::Diamond);
  if (Scenes::Active() != ClassName<MenuTopScene>()) return AppSceneManager::ChangeScene<MenuTopScene>(false);
  if (auto panel = Find<MenuPanel>(WithHidden)) panel->OnShopBtnClicked();
  Info().Init();  // the tab shall show the menu again at the next tap
}

// ---- the scene ------------------------------------------------------------------------------------------------------
Task MenuTopScene::DoAwake() {
  HeaderController::SetUserInfoUI();
  returnBtn = Info().returnBtn;
  if (!OwnProfile()) co_await APIManager::Get("my_profile/get");
  co_await APIManager::Get("shop/get");
}

void MenuTopScene::DoStart() {
  HeaderController::instance()->AddButtonEvent({this, &MenuTopScene::OnReturnBtnClicked});
  MyRoomAudio::PlayMyRoomBgm();
  ShopDataManager::instance().ShopDictionaryAdd();
  Purchase::Purchaser::Instance()->EntryPurchase(Purchase::Purchaser::StoreProducts());
  GetObject().GetBelow<MenuPanel>(WithHidden)->InitMenu();
}

void MenuTopScene::HideGameObjects() {
  for (auto& page : {MenuBaseGo, ShopBaseGo, DataMigrationGo}) page->SetActive(false);
}

void MenuTopScene::Open(Ref<Object> page, const char* title, const char* subTitle, const char* layout) {
  HideGameObjects();
  page->SetActive(true);
  HeaderController::SetMainTiele(title);
  HeaderController::SetSubTiele(subTitle);
  StartTask(HeaderController::instance()->SetTitleUI(layout), "SetTitleUI");
}

void MenuTopScene::OpenMenuTop() {
  Open(MenuBaseGo, "メニュー", "確認する内容のボタンをタップしてください", "MenuTopScene");
}

void MenuTopScene::OpenShop() { Open(ShopBaseGo, "ショップ", "購入する商品を選択してください", "ShopScene"); }

void MenuTopScene::OpenDataMigration() {
  Open(DataMigrationGo, "データ引き継ぎ",
       "データ引き継ぎ方法を選択してください。引き継ぎコードは、他人に教えず大切に保管してください", "TakeOverScene");
}

void MenuTopScene::OnReturnBtnClicked() {
  switch (returnBtn) {
    case MenuInfo::ReturnBtn::NONE:
      if (MenuBaseGo->Active()) return AppSceneManager::ChangeScene<MyRoomScene>(false);
      return OpenMenuTop();
    case MenuInfo::ReturnBtn::MY_ROOM: return AppSceneManager::ChangeScene<MyRoomScene>(false);
    case MenuInfo::ReturnBtn::SCOUT: return AppSceneManager::ChangeScene<ScoutTopScene>(false);
    case MenuInfo::ReturnBtn::COMMON_AREA_SCENE: return AppSceneManager::ChangeScene<CommonAreaScene>(false);
  }
}

// ---- the page -------------------------------------------------------------------------------------------------------
Task MenuPanel::DoAwake() { co_await NextFrame(); }

Task MenuPanel::OnBusiness() { co_await NextFrame(); }

void MenuPanel::InitMenu() {
  ChangeMenu(Info().menu);
  Info().Init();  // it holds for one visit
}

void MenuPanel::ChangeMenu(MenuInfo::Menu menu) {
  if (menu == MenuInfo::Menu::Top) MenuScene->OpenMenuTop();
  if (menu == MenuInfo::Menu::Shop) OnShopBtnClicked();
}

void MenuPanel::Leave(Callback<void()> then) {
  menuAnimation->Play("Out", 0, 0);
  TaskManager::StartCoroutine(HeaderController::WaitAnimation(menuAnimation, then));
}

void MenuPanel::LeaveFor(const std::string& scene) {
  Leave({this, [this, scene] { MenuScene->ChangeScene(scene); }});
}

void MenuPanel::OnShopBtnClicked() {
  const MenuInfo::Shop page = Info().shop;                 // the record is empty again when the buttons have gone
  if (!GetObject().ActiveInTree()) return OpenShop(page);  // the header's button, over another page
  if (page == MenuInfo::Shop::Diamond) return Leave({this, [this, page] { OpenShop(page); }});
  menuAnimation->Play("Out", 0, 0);
  OpenShop(page);
}

void MenuPanel::OpenShop(MenuInfo::Shop page) {
  MenuScene->OpenShop();
  switch (page) {
    case MenuInfo::Shop::Diamond: ShopPanel->OnDiamondShopBtnClicked(); break;
    case MenuInfo::Shop::Item: ShopPanel->OnItemShopBtnClicked(); break;
    case MenuInfo::Shop::Decoration: ShopPanel->OnDecorationShopBtnClicked(); break;
    case MenuInfo::Shop::Trade: ShopPanel->OnTradeShopBtnClicked(); break;
    case MenuInfo::Shop::Special: ShopPanel->OnSpecialShopBtnClicked(); break;
  }
  ShopPanel->Show();
}

void MenuPanel::SpecialShopGotoBtn() {
  Info().SetShop(MenuInfo::Shop::Special);
  OnShopBtnClicked();
  Info().Init();
}

void MenuPanel::OnMyProfileBtnClicked() { LeaveFor(ClassName<MyProfileScene>()); }

void MenuPanel::OnItemListBtnClicked() { LeaveFor(ClassName<ItemListScene>()); }

void MenuPanel::OnAlbumBtnClicked() { LeaveFor(ClassName<AlbumScene>()); }

void MenuPanel::OnFriendBtnClicked() { MenuScene->ChangeScene(ClassName<FriendScene>()); }

void MenuPanel::OnOptionBtnClicked() {
  PopUpManager::OpenPopUp<PopupOption>(PopUpManager::PopUpType::Option)->Initialize();
}

void MenuPanel::OnHelpBtnClicked() { PopUpManager::OpenPopUp<HelpPanel>(PopUpManager::PopUpType::Help)->Open(); }

void MenuPanel::OnSupportBtnClicked() {
  PopUpManager::OpenPopUp<PopUpSupportIndex>(PopUpManager::PopUpType::SupportIndex)->Initialize();
}

void MenuPanel::OnTitleBtnClicked() { PopUpManager::OpenPopUp(PopUpManager::PopUpType::BackTitle); }

void MenuPanel::OnTakeOverBtnClicked() {
  MenuScene->OpenDataMigration();
  if (auto settings = dataMigrationGo->GetBelow<AppFw::PanelBase>(WithHidden)) settings->Show();
}

static Task ClearCache() {
  co_await NextFrame();
  PopUpManager::OpenPopUp<PopupCacheExecution>(PopUpManager::PopUpType::CacheExecution)->Initialize();
}

void MenuPanel::OnCacheClearBtnClicked() {
  PopUpManager::OpenPopUp(PopUpManager::PopUpType::CacheClearCheck, {},
                          {anyone, [] { TaskManager::StartCoroutine(ClearCache()); }});
}
