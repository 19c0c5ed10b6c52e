// Stand-ins for what other screens open, until missions and results are written.
#include "rewards/missions/mission_panel.h"

REGISTER(MissionPanel, AppFw::PanelBase)

Task MissionPanel::DoAwake() { co_return; }

Task MissionPanel::OnBusiness() { co_return; }

void MissionPanel::ChangeInitializeTabId(MissionInfo::Tab) {}
