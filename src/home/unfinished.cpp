// Stand-ins, so that everything links while the home shell is being written.
#include "home/menu_panel.h"
#include "home/name_error.h"
#include "home/user_profile.h"
#include "home/web_view_manager.h"
#include "scout/scout_data.h"



REGISTER(MenuPanel, AppFw::PanelBase)
Task MenuPanel::DoAwake() { co_return; }
Task MenuPanel::OnBusiness() { co_return; }
void MenuPanel::OnShopBtnClicked() {}
