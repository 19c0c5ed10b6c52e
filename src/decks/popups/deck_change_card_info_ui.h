#pragma once
#include "cards/widgets/deck_card_info_base_ui.h"
class ChangeCardPopupUI;
class DeckEditPopupPanel;

// A card in the list of the ChangeCardPopupUI: marked when it is in the deck, dark when it cannot join, and labelled
// with what the list is sorted by.
class DeckChangeCardInfoUI : public CardSmallInfoUIBase {
 public:
  FIELDS(focusGo, removeIconGo, blackOutPrefab, DeckEditPopupPanel)

  using CardSmallInfoUIBase::Initialize;
  void Initialize(Ref<ChangeCardPopupUI> popup, std::int64_t userCard, Ref<Object> cardTemplate);

 protected:
  void initializeCardUI(Ref<Object> card) override;
  void destorySampleGo() override;
  void initializeCardInfo(const Rows<DB::Card>*, const Rows<DB::UserCard>*, const Rows<DB::Unit>*) override;
  void onPressCard() override;
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerClick(const PointerEvent&) override;

 private:
  void showSortValue(const DB::UserCard& own);

  Ref<Object> focusGo, removeIconGo;  // both mark the slot's own card
  Ref<Object> blackOutPrefab, blackOutGo;
  Ref<::DeckEditPopupPanel> DeckEditPopupPanel;  // shows the details; none: a popup does
  Ref<ChangeCardPopupUI> changeCardPopupUI;
  bool isShowCardDetail = false;  // this press has become a long one
};
