// Stand-ins for what other screens open, until missions and results are written.
#include "rewards/missions/mission_panel.h"
#include "rewards/receive_prize_util.h"

REGISTER(MissionPanel, AppFw::PanelBase)

Task MissionPanel::DoAwake() { co_return; }

Task MissionPanel::OnBusiness() { co_return; }

void MissionPanel::ChangeInitializeTabId(MissionInfo::Tab) {}

REGISTER(ReceivesResultSinglePopup, Component)

void ReceivesResultSinglePopup::Open(Type, const Utility::BaseItemData&, bool, bool, int) {}
REGISTER(ReceivesResultMultipleEventPopup, Component)

void ReceivesResultMultipleEventPopup::MaxLimitBreakReword(std::vector<Utility::BaseItemData>) {}
