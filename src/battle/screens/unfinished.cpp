// Stand-ins for what follows a battle, until that is written.
#include "battle/screens/battle_continue_ui.h"
#include "battle/screens/battle_result_panel.h"

REGISTER(BattleContinueUI, Component)
REGISTER(BattleResultPanel, AppFw::PanelBase)

void BattleContinueUI::Initialize(Callback<void()>, Callback<void()> onCancelBtnClickedCallback) {
  onCancelBtnClickedCallback();
}

Task BattleResultPanel::DoAwake() { co_return; }

Task BattleResultPanel::OnBusiness() { co_return; }
