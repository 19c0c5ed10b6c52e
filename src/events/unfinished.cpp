// Stand-ins for what other screens call, until events are written.
#include "events/event_battle_ui_panel.h"

REGISTER(EventBattleUIPanel, AppFw::PanelBase)

Task EventBattleUIPanel::DoAwake() { co_return; }

Task EventBattleUIPanel::OnBusiness() { co_return; }

void EventBattleUIPanel::Initialize(std::int64_t) {}

void EventBattleUIPanel::ShowEventBattleTop() {}

void EventBattleUIPanel::ShowEventListPageUI(EventBattleFlow, int) {}

REGISTER(EventInfo, Component)

void EventInfo::Initialize(const DB::Event&) {}

REGISTER(EventBattlePopupUI, Component)

void EventBattlePopupUI::Initialize(std::int64_t, std::int64_t, Callback<void()>) {}
