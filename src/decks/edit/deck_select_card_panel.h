#pragma once
#include "app/panel_base.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/deck_card_info_base_ui.h"
#include "decks/deck_data.h"
class DeckEditScene;
class DeckSelectCardPanel;
class TemplateQueue;

// A slot or a card of the DeckSelectCardPanel.
class SelectDeckCardInfoUI : public DeckCardInfoBaseUI {
 public:
  FIELDS(SetUpGo)
  static constexpr int IN_LIST = -1;  // in place of a slot

  using DeckCardInfoBaseUI::Initialize;
  void Initialize(Ref<DeckSelectCardPanel> panel, std::int64_t userCard, int slot, Ref<Object> cardTemplate);

  // Marks the chosen slot, and the cards that are in a slot.
  void InitializeCardAppearance();

 protected:
  void OnPointerClick(const PointerEvent&) override;

 private:
  Ref<Object> SetUpGo;
  int slotIndex = IN_LIST;
  Ref<DeckSelectCardPanel> deckSelectCardPanel;
};

// A table on which to try cards in the five slots of a deck. It works on a copy: the deck itself never changes.
class DeckSelectCardPanel : public AppFw::PanelBase {
 public:
  FIELDS(DeckEditScene, DeckNameText, PowerText, DeckRootGo, CardTemplate, CardChangeTemplateGo, CardRemoveTemplate,
         SortingOrderText, CardScrollect)

  std::array<std::int64_t, DeckData::MAX_CARD_NUM> EditedDeckCardIdList{};
  int SelectedSlotIndex = 0;

  Task DoAwake() override;
  Task OnBusiness() override;

  // After Show.
  void Initialize(DeckData& deck, int slot);

  void OnDeckSlotSelectChanged(int slot);
  void OnCardSelectChanged(std::int64_t userCard);
  void OnRemoveCardClicked();
  void OnSortingOrderBtnClicked();

  // Back to the decks, when the copy would be a legal one.
  void OnDeckEditFinishBtnClicked();

 protected:
  void OnDestroy() override;

 private:
  void initializeDeckUI();
  void initializeCardListUI();
  void addCell(Ref<Object> parent, float x, std::int64_t userCard, int slot);
  void fillSelectedSlot(std::int64_t userCard);
  void refreshMarks();
  TemplateQueue& cells();

  Ref<::DeckEditScene> DeckEditScene;
  Ref<Text> DeckNameText, PowerText, SortingOrderText;
  Ref<Object> DeckRootGo;                          // holds the slots
  Ref<Object> CardTemplate, CardChangeTemplateGo;  // a cell, and the card in it
  Ref<Object> CardRemoveTemplate;                  // the first cell of the list: it empties the slot
  Ref<ScrollView> CardScrollect;

  Ref<TemplateQueue> templateQueue;
  DeckData* selectedDeck = nullptr;
  CardSortingOrder sortingOrder = CardSortingOrder::ASCEND;
};
