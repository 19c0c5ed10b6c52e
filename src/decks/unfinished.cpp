// Stand-ins for what lists and helpers ask the deck screens, until these are written.
#include "decks/change_card_popup_ui.h"
#include "decks/deck_select_panel.h"
#include "decks/link_data_manager.h"
#include "ui/ui_common_utility.h"

std::vector<LinkDataInst*> LinkDataManager::GetLinkDataList(const std::string&) { return {}; }

TableDataSortingOrder ChangeCardPopupUI::GetSortingOrder() { return TableDataSortingOrder::DESCEND; }

REGISTER(DeckEditScene, AppFw::SceneBase)

Task DeckEditScene::DoAwake() { co_return; }

void DeckEditScene::OnEditDeckBtnClicked() {}

BuffType LinkDataManager::GetBuffType(LinkData::BonusType type) {
  if (type == LinkData::BonusType::ATK) return BuffType::ATK;
  return type == LinkData::BonusType::DEF ? BuffType::DEF : BuffType::HP;
}
