// Stand-ins for what the hero scene and the growth popups call, until the hero road is written.
#include "heroes/hero_road_panel.h"

REGISTER(HeroRoadPanel, AppFw::PanelBase)
REGISTER(HeroCardPanel, AppFw::PanelBase)
REGISTER(HeroRoadStatusPopupUI, Component)
REGISTER(HeroRoadCostUI, Component)

Task HeroRoadPanel::DoAwake() { co_return; }

Task HeroRoadPanel::OnBusiness() { co_return; }

void HeroRoadPanel::Initialize(std::int64_t) {}

Task HeroCardPanel::DoAwake() { co_return; }

Task HeroCardPanel::OnBusiness() { co_return; }

void HeroRoadCostUI::callback_LvUp() {}

void HeroRoadCostUI::callback_LimitBreak() {}
