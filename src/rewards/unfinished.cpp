// Stand-ins for what other screens open, until missions and results are written.
#include "rewards/login_bonus_manager.h"
#include "rewards/missions/mission_panel.h"

REGISTER(MissionPanel, AppFw::PanelBase)

Task MissionPanel::DoAwake() { co_return; }

Task MissionPanel::OnBusiness() { co_return; }

void MissionPanel::ChangeInitializeTabId(MissionInfo::Tab) {}

REGISTER(LoginBonusManager, Component)

void LoginBonusManager::SetLoginData(std::vector<std::int32_t>) {}

void LoginBonusManager::SetEndCallback(Callback<void()> ended) { After(1, ended); }
