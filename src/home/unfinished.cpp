// Stand-ins, so that everything links while the home shell is being written.
#include "home/header_controller.h"
#include "home/menu_info.h"
#include "home/menu_panel.h"
#include "home/name_error.h"
#include "home/user_profile.h"
#include "home/web_view_manager.h"
#include "scout/scout_data.h"

REGISTER(HeaderController, Component)
void HeaderController::Create() {
  if (instance()) return;
  Ref<Object> o = Object::Create("Header");
  o->Persist();
  o->Add<HeaderController>();
}
void HeaderController::SetMainTiele(const std::string&) {}
std::string HeaderController::GetMainTiele() { return {}; }
void HeaderController::SetSubTiele(const std::string&) {}
std::string HeaderController::GetSubTiele() { return {}; }
void HeaderController::SetUserInfoUI(UserStatusType) {}
void HeaderController::SetUserStateVisible(UserStatusType, bool) {}
void HeaderController::SetKiseki(std::optional<std::string>, bool) {}
void HeaderController::ShowHeader() {}
void HeaderController::HideHeader() {}
void HeaderController::ShowFooter() {}
void HeaderController::HideFooter() {}
void HeaderController::DisplayUI(bool) {}
void HeaderController::SetFooterDontTouch(bool) {}
void HeaderController::AddButtonEvent(Callback<void()>, bool) {}
Task HeaderController::SetTitleUI(std::string) { co_return; }
void HeaderController::SetStoryPanelNewIcon() {}
void HeaderController::SetParkPanelNewIcon() {}
void HeaderController::OnclickShop(std::string) {}
void HeaderController::OnclickBpPopup(std::string) {}
void HeaderController::OnInfoBtn(int, Callback<void()>) {}
void HeaderController::SetParkRankAnimation(bool) {}
void HeaderController::LoadedMissionTabChange(int) {}

REGISTER(MenuInfo, ResettableScriptableObject)
void MenuInfo::Init() { *this = {}; }
void MenuInfo::SetMenu(Menu m) { menu = m; }
void MenuInfo::SetShop(Shop s) { shop = s; }
void MenuInfo::SetReturnBtn(ReturnBtn b) { returnBtn = b; }

REGISTER(WebViewManager, Component)
void WebViewManager::OpenWebView(std::string, Ref<Rect>) {}
void WebViewManager::Close() {}
