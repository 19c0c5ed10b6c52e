// Stand-ins, so that everything links while the home shell is being written.
#include "home/menu_info.h"
#include "home/menu_panel.h"
#include "home/name_error.h"
#include "home/user_profile.h"
#include "home/web_view_manager.h"
#include "scout/scout_data.h"

REGISTER(MenuInfo, ResettableScriptableObject)
void MenuInfo::Init() { *this = {}; }
void MenuInfo::SetMenu(Menu m) { menu = m; }
void MenuInfo::SetShop(Shop s) { shop = s; }
void MenuInfo::SetReturnBtn(ReturnBtn b) { returnBtn = b; }

REGISTER(WebViewManager, Component)
void WebViewManager::OpenWebView(std::string, Ref<Rect>) {}
void WebViewManager::Close() {}

REGISTER(UserPolicy, Component)
void UserPolicy::Initialize(Callback<void()> agreed) { agreed(); }
