#include "home/menu/menu_top_parts.h"

#include "app/scenes.h"
#include "app/task_manager.h"
#include "assets/popup_cache.h"
#include "home/menu/popup_option.h"
#include "home/shell/header_controller.h"
#include "home/web/support_popups.h"
#include "ui/pop_up_manager.h"

REGISTER(MenuTopPopupPanel, PopupUIBase, OpenOptionPanel, OpenSupport, OpenBackToTitleGo, OpenHelp, CacheClear)
REGISTER(MenuTopHeaderUI, Component, OpenMenuTop, OpenShop, OnReturnBtnClicked)

namespace {
using Type = PopUpManager::PopUpType;

Task Execute() {
  co_await NextFrame();
  PopUpManager::SwitchPopUp<PopupCacheExecution>(Type::CacheExecution)->Initialize();
}

Task Announce() {
  co_await NextFrame();
  PopUpManager::SwitchPopUp<PopupCacheClearCompletion>(Type::CacheClear, {},
                                                       {anyone, [] { TaskManager::StartCoroutine(Execute()); }});
  PopUpManager::RemoveOutSideButton();
}
}  // namespace

void MenuTopPopupPanel::OpenOptionPanel() { PopUpManager::OpenPopUp<PopupOption>(Type::Option)->Initialize(); }

void MenuTopPopupPanel::OpenSupport() { PopUpManager::OpenPopUp<PopUpSupportIndex>(Type::SupportIndex)->Initialize(); }

void MenuTopPopupPanel::OpenBackToTitleGo() {
  Show();
  BackToTitlePanel->Parent()->SetActive(true);
}

void MenuTopPopupPanel::OpenHelp() {
  Show();
  HelpPanel->Parent()->SetActive(true);
}

void MenuTopPopupPanel::CacheClear() {
  PopUpManager::OpenPopUp(Type::CacheClearCheck, {}, {anyone, [] { TaskManager::StartCoroutine(Announce()); }});
}

void MenuTopHeaderUI::Show(bool shop, const char* title, const char* hint) {
  MenuBaseGo->SetActive(!shop);
  ShopBaseGo->SetActive(shop);
  MainText->text = title;
  SubText->text = hint;
}

void MenuTopHeaderUI::OpenMenuTop() { Show(false, "メニュー", "確認する内容のボタンをタップしてください"); }

void MenuTopHeaderUI::OpenShop() {
  HeaderController::instance()->AddButtonEvent({this, &MenuTopHeaderUI::OnReturnBtnClicked});
  Show(true, "ショップ", "購入する商品を選択していください");
}

void MenuTopHeaderUI::OnReturnBtnClicked() {
  if (MenuBaseGo->Active()) return AppSceneManager::ChangeScene<MyRoomScene>();
  if (ShopBaseGo->Active()) MenuTopScene->GetObject().GetBelow<MenuPanel>(WithHidden)->Show();
}
