#pragma once
#include "ui/popup_ui_base.h"
struct DeckData;

// Holds the small dialogs of the deck editor, and shows one at a time. The back key cancels it.
class DeckEditPopupPanel : public PopupUIBase {
 public:
  FIELDS(DeckReNameGo, AutoEditDeckGo, ShowDeckGo, SortieDeckGo, ChangeCardGo, CardDetailPrefab)

  void OpenDeckReNameGo(DeckData& deck);
  void OpenAutoEditDeckGo(DeckData& deck);
  void OpenShowDeckGo(DeckData& deck);
  void OpenSortieDeckGo(DeckData& deck);
  void OpenChangeCardGo(DeckData& deck, int slot);

  // Over whatever else is open; nothing while such a view exists.
  void OpenCardDetailGo(std::int64_t userCard, Callback<void()> onClose = {});

  // Lets it go out with its dialog.
  void OnCloseBtnClicked() override;

 private:
  void open(Ref<Object> dialog, Callback<void()> cancel);

  template <class Dialog>
  void openFor(Ref<Object> dialog, DeckData& deck);

  Task closeWithChangeCardGo();
  Task waitForCardDetailGoDestoryed(Callback<void()> onClose);

  Ref<Object> DeckReNameGo, AutoEditDeckGo, ShowDeckGo, SortieDeckGo;
  Ref<Object> ChangeCardGo;      // a panel of its own, above this one
  Ref<Object> CardDetailPrefab;  // none: the usual popup of a card's details
  Ref<Object> cardDetailGo;
  Callback<void()> cancel_;  // its entry of the back key
  TaskHandle closing_;
};
