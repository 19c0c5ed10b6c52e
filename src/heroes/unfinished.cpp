// Stand-ins for what the room, the hero tab and the growth popups call, until the heroes' screens are written.
#include "heroes/costume_change.h"
#include "heroes/hero_road_panel.h"

REGISTER(HeroProfileCostumeChangePopupUI, Component)

void HeroProfileCostumeChangePopupUI::OpenCostumeChangePopup(CostumeType, DB::Dress*, Ref<MyHeroSelect>,
                                                             Callback<void()>) {}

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
