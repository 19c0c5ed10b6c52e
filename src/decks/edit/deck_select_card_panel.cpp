#include "decks/edit/deck_select_card_panel.h"

#include <algorithm>

#include "app/template_queue.h"
#include "assets/audio_manager.h"
#include "decks/deck_edit_overlay.h"
#include "decks/edit/deck_edit_scene.h"
#include "ui/ui_common_utility.h"

REGISTER(SelectDeckCardInfoUI, DeckCardInfoBaseUI)
REGISTER(DeckSelectCardPanel, AppFw::PanelBase, OnRemoveCardClicked, OnSortingOrderBtnClicked,
         OnDeckEditFinishBtnClicked)

namespace {
constexpr int kColumns = 6;
constexpr float kGap = 30;
}  // namespace

// ---- a cell ---------------------------------------------------------------------------------------------------------
void SelectDeckCardInfoUI::Initialize(Ref<DeckSelectCardPanel> panel, std::int64_t userCard, int slot,
                                      Ref<Object> cardTemplate) {
  Initialize(userCard, cardTemplate);
  deckSelectCardPanel = panel;
  slotIndex = slot;
  InitializeCardAppearance();
}

void SelectDeckCardInfoUI::InitializeCardAppearance() {
  SetUpGo->SetActive(slotIndex == IN_LIST
                         ? std::ranges::count(deckSelectCardPanel->EditedDeckCardIdList, userCardID) > 0
                         : slotIndex == deckSelectCardPanel->SelectedSlotIndex);
}

void SelectDeckCardInfoUI::OnPointerClick(const PointerEvent&) {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0007_Choose");
  if (slotIndex == IN_LIST)
    deckSelectCardPanel->OnCardSelectChanged(userCardID);
  else
    deckSelectCardPanel->OnDeckSlotSelectChanged(slotIndex);
}

// ---- building -------------------------------------------------------------------------------------------------------
Task DeckSelectCardPanel::DoAwake() {
  cells();
  co_return;
}

Task DeckSelectCardPanel::OnBusiness() { co_await NextFrame(); }

void DeckSelectCardPanel::OnDestroy() {
  if (templateQueue) Destroy(templateQueue);
}

TemplateQueue& DeckSelectCardPanel::cells() {
  if (!templateQueue) templateQueue = new TemplateQueue(CardTemplate, DeckData::MAX_CARD_NUM);
  return *templateQueue;
}

void DeckSelectCardPanel::Initialize(DeckData& deck, int slot) {
  selectedDeck = &deck;
  SelectedSlotIndex = slot;
  EditedDeckCardIdList = deck.CardIDList;
  initializeDeckUI();
  initializeCardListUI();
}

void DeckSelectCardPanel::addCell(Ref<Object> parent, float x, std::int64_t userCard, int slot) {
  const Ref<Object> cell = cells().DequeueGo();
  cell->SetParent(parent, Keep::Nothing);
  cell->SetLocalPosition({x, 0, 0});
  cell->Get<SelectDeckCardInfoUI>()->Initialize(this, userCard, slot, CardChangeTemplateGo);
}

void DeckSelectCardPanel::initializeDeckUI() {
  DeckNameText->text = selectedDeck->DeckName;
  PowerText->text = std::to_string(int(selectedDeck->GetTotalStrength()));
  UICommonUtility::EnqueueAllChilds(cells(), DeckRootGo);
  const float width = CardTemplate->Get<Rect>()->size.x;
  for (int slot = 0; slot < DeckData::MAX_CARD_NUM; ++slot)
    addCell(DeckRootGo, width * float(slot), EditedDeckCardIdList[std::size_t(slot)], slot);
}

void DeckSelectCardPanel::initializeCardListUI() {
  Object& content = CardScrollect->content->GetObject();
  for (const auto& cell : content.AllBelow<SelectDeckCardInfoUI>(WithHidden)) cells().EnqueueGo(cell->GetObject());
  for (const Ref<Object>& row : content.Children()) DestroyNow(row);
  SortingOrderText->text = sortingOrder == CardSortingOrder::ASCEND ? "昇順 ▲" : "降順 ▼";

  const Vec2 card = CardTemplate->Get<Rect>()->size;
  const float rowWidth = card.x * kColumns + kGap * (kColumns - 1);
  const auto xOf = [&](int column) { return (card.x + kGap) * float(column + 1) - (card.x + rowWidth) / 2; };
  const auto newRow = [&] {
    const Ref<Object> row = Object::Create("Row", content);
    row->Add<Rect>()->size = {rowWidth, card.y};
    return row;
  };
  Ref<Object> row = newRow();
  Copy(CardRemoveTemplate, row, Keep::Nothing)->SetLocalPosition({xOf(0), 0, 0});
  for (const std::int64_t userCard :
       CardDataManager::instance().GetUserCardList(CardCondition::ID, CardFilter::ALL, sortingOrder)) {
    if (row->ChildCount() == kColumns) row = newRow();
    addCell(row, xOf(row->ChildCount()), userCard, SelectDeckCardInfoUI::IN_LIST);
  }
}

// ---- touches --------------------------------------------------------------------------------------------------------
void DeckSelectCardPanel::OnDeckSlotSelectChanged(int slot) {
  SelectedSlotIndex = slot;
  refreshMarks();
}

void DeckSelectCardPanel::OnCardSelectChanged(std::int64_t userCard) {
  if (std::ranges::count(EditedDeckCardIdList, userCard) == 0) fillSelectedSlot(userCard);
}

void DeckSelectCardPanel::OnRemoveCardClicked() { fillSelectedSlot(0); }

void DeckSelectCardPanel::fillSelectedSlot(std::int64_t userCard) {
  EditedDeckCardIdList[std::size_t(SelectedSlotIndex)] = userCard;
  const auto cell = DeckRootGo->Child(SelectedSlotIndex)->Get<SelectDeckCardInfoUI>();
  cell->Initialize(this, userCard, SelectedSlotIndex, CardChangeTemplateGo);
  refreshMarks();
}

void DeckSelectCardPanel::refreshMarks() {
  for (const auto& cell : GetObject().AllBelow<SelectDeckCardInfoUI>()) cell->InitializeCardAppearance();
}

void DeckSelectCardPanel::OnSortingOrderBtnClicked() {
  sortingOrder = sortingOrder == CardSortingOrder::ASCEND ? CardSortingOrder::DESCEND : CardSortingOrder::ASCEND;
  initializeCardListUI();
}

void DeckSelectCardPanel::OnDeckEditFinishBtnClicked() {
  if (!DeckData::IsLegal(EditedDeckCardIdList, true)) return;
  *UICommonUtility::DeckEditIndex = DeckEditScene->DeckEditPanel->CurrentDeckIndex = selectedDeck->DeckIndex;
  DeckEditScene->OnEditDeckBtnClicked();
}
