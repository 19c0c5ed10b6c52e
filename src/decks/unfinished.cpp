// Stand-ins for what lists and helpers ask the deck screens, until these are written.
#include "battle/stage/stage_data_manager.h"
#include "decks/change_card_popup_ui.h"
#include "decks/deck_select_panel.h"
#include "decks/link_data_manager.h"
#include "net/models.h"
#include "ui/ui_common_utility.h"

TableDataSortingOrder ChangeCardPopupUI::GetSortingOrder() { return TableDataSortingOrder::DESCEND; }

REGISTER(DeckEditScene, AppFw::SceneBase)

Task DeckEditScene::DoAwake() { co_return; }

void DeckEditScene::OnEditDeckBtnClicked() {}

REGISTER(DeckEditBasePanel, AppFw::PanelBase)

Task DeckEditBasePanel::DoAwake() { co_return; }

Task DeckEditBasePanel::OnBusiness() { co_return; }

void DeckEditBasePanel::InitializeCardQueue() {}

REGISTER(DeckSelectPanel, DeckEditBasePanel)

void DeckSelectPanel::Initialize(std::int64_t questID, std::int64_t) {
  auto& stages = StageDataManager::instance();
  if (const auto* quest = stages.GetQuest(questID)) stages.QuestCost = quest->cost;
}
