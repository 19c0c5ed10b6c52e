#include "events/battle/event_battle_ui_panel.h"
#include "app/task_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "events/battle/event_battle_top_panel.h"
#include "home/shell/header_controller.h"
#include "scenario/mini_tutorial.h"

REGISTER(EventBattleUIPanel, AppFw::PanelBase)

namespace {
void ReportStory() { TaskManager::StartCoroutine(PrepareBattleScene::GetReadReword()); }
}  // namespace

void EventBattleUIPanel::Initialize(std::int64_t event) { eventID = event; }

Task EventBattleUIPanel::DoAwake() { co_await NextFrame(); }

Task EventBattleUIPanel::OnBusiness() { co_await NextFrame(); }

void EventBattleUIPanel::DoStart() { HeaderController::SetEventBaseVisible(true); }

void EventBattleUIPanel::ShowEventBattleTop() {
  // The scene reports a story that was just read only once the help has been seen. Until then it is done here.
  if (StageDataManager::instance().GetEventBattleFlow() == EventBattleFlow::OPENING)
    MiniTutorial::OpenOnce("BattleEventScene", MiniTutorial::MiniTutorialType::BattleEvent, [] { ReportStory(); });
  else if (Prefs().Integer("MiniTutorialBattleEventScene", -1) == -1)
    ReportStory();

  EventBattleTopPanel->Initialize(eventID);
  EventListPageUI->Hide();
  EventBattleTopPanel->Show();
}

void EventBattleUIPanel::ShowEventListPageUI(EventBattleFlow flow, ::EventListPageUI::EventPage page) {
  EventListPageUI->Initialize(eventID, flow, page, rankingData);
  EventBattleTopPanel->Hide();
  EventListPageUI->Show();
}

// The pages are switched off here and not by the frame, which would do it when this panel has come in: by then a quick
// reply may have shown the top.
void EventBattleUIPanel::OnDisable() {
  rankingData.clear();
  if (EventBattleTopPanel) EventBattleTopPanel->GetObject().SetActive(false);
  if (EventListPageUI) EventListPageUI->GetObject().SetActive(false);
}
