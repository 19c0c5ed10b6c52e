// Stand-ins for what banners and web pages look for above them, until the scout screen is written.
#include "scout/scout_top_panel.h"

REGISTER(ScoutTopPanel, AppFw::PanelBase)

Task ScoutTopPanel::DoAwake() { co_await NextFrame(); }

Task ScoutTopPanel::OnBusiness() { co_await NextFrame(); }

void ScoutTopPanel::OnBannerCreated(int, Ref<Object>) {}

void ScoutTopPanel::OnSelectBanner(Ref<ScoutBannerUI>) {}
REGISTER(ScoutBannerUI, Component)
REGISTER(ScoutTopPopupPanel, PopupUIBase)

void ScoutTopPopupPanel::ClosePopUp() { OnCloseBtnClicked(); }
