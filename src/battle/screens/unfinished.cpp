// Stand-ins for what the battle tells its HUD, until that is written.
#include "battle/screens/battle_ui_panel.h"
#include "battle/screens/hud/battle_unit_hp_bar.h"

REGISTER(BattleUIPanel, AppFw::PanelBase)
REGISTER(BattleUnitHpBar, Component)

Task BattleUIPanel::DoAwake() { co_return; }

Task BattleUIPanel::OnBusiness() { co_return; }

void BattleUIPanel::PreInitialize() {}

void BattleUIPanel::AfterInitialize() {}

void BattleUnitHpBar::Initialze(Ref<BattleUnit>) {}

void BattleUnitHpBar::OnHPChanged(int, int) {}

void BattleUnitHpBar::ResetHP() {}
