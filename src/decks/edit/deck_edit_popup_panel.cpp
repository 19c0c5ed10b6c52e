#include "decks/edit/deck_edit_popup_panel.h"

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "cards/card_data_manager.h"
#include "cards/details/card_details_popup.h"
#include "decks/change_card_popup_ui.h"
#include "decks/edit/auto_edit_deck_ui.h"
#include "decks/edit/deck_dialogs.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"
#include "ui/showing.h"

REGISTER(DeckEditPopupPanel, PopupUIBase)

namespace {
constexpr int kDetailsOrder = 100;
}

void DeckEditPopupPanel::open(Ref<Object> dialog, Callback<void()> cancel) {
  closing_.Stop();
  GetObject().SetActive(false);  // one that is still on its way out comes in anew
  ShowOnly({DeckReNameGo, AutoEditDeckGo, ShowDeckGo, SortieDeckGo}, dialog);
  Show();
  canvasGroup->interactive = true;
  cancel_ = cancel;
  if (cancel_) UnityAndroid::StackEscapeCallback(cancel_);
}

template <class Dialog>
void DeckEditPopupPanel::openFor(Ref<Object> object, DeckData& deck) {
  const Ref<Dialog> dialog = object->Get<Dialog>();
  open(object, {dialog, &Dialog::OnCancelBtnClicked});
  dialog->Initialize(deck);
}

void DeckEditPopupPanel::OpenDeckReNameGo(DeckData& deck) { openFor<DeckReNameUI>(DeckReNameGo, deck); }

void DeckEditPopupPanel::OpenAutoEditDeckGo(DeckData& deck) { openFor<AutoEditDeckUI>(AutoEditDeckGo, deck); }

void DeckEditPopupPanel::OpenShowDeckGo(DeckData& deck) { openFor<DeckMarkPopupUI>(ShowDeckGo, deck); }

void DeckEditPopupPanel::OpenSortieDeckGo(DeckData& deck) { openFor<DeckMarkPopupUI>(SortieDeckGo, deck); }

void DeckEditPopupPanel::OpenChangeCardGo(DeckData& deck, int slot) {
  open({}, {});
  const Ref<ChangeCardPopupUI> popup = ChangeCardGo->Get<ChangeCardPopupUI>();
  popup->Initialize(deck, slot);
  UnityAndroid::StackEscapeCallback({popup, &ChangeCardPopupUI::OnCloseBtnClicked});
  StartTask(closeWithChangeCardGo());
}

Task DeckEditPopupPanel::closeWithChangeCardGo() {
  co_await Until([this] { return !ChangeCardGo->Active(); });
  GetObject().SetActive(false);
}

void DeckEditPopupPanel::OpenCardDetailGo(std::int64_t userCard, Callback<void()> onClose) {
  const DB::UserCard* own = CardDataManager::instance().GetUserCard(userCard);
  if (cardDetailGo || !own) return;
  const Ref<Object> pattern = CardDetailPrefab
                                  ? CardDetailPrefab
                                  : Templates::Get(PopUpManager::TemplatePath(PopUpManager::PopUpType::CardDetail));
  cardDetailGo = Copy(pattern, DeckReNameGo->Parent(), Keep::Nothing);
  const Ref<CardDetailsPopup> details = cardDetailGo->Get<CardDetailsPopup>();
  open({}, {details, &CardDetailsPopup::OnClickClose});
  Switch();
  cardDetailGo->SetActive(true);
  details->Initialize(own->card_id);
  TaskManager::StartCoroutine(waitForCardDetailGoDestoryed(onClose));
}

Task DeckEditPopupPanel::waitForCardDetailGoDestoryed(Callback<void()> onClose) {
  const Ref<Canvas> canvas = GetObject().GetBelow<Canvas>(WithHidden);
  const int order = std::exchange(canvas->order, kDetailsOrder);
  co_await Until([this] { return !cardDetailGo; });
  OnCloseBtnClicked();
  onClose();
  canvas->order = order;
}

void DeckEditPopupPanel::OnCloseBtnClicked() {
  if (!GetObject().Active() || closing_.Running()) return;
  if (cardDetailGo) return cardDetailGo->Get<CardDetailsPopup>()->OnClickClose();
  canvasGroup->interactive = false;  // no second tap on its buttons
  UnityAndroid::ReleaseEscapeCallback(std::exchange(cancel_, {}));
  closing_ = TaskManager::StartCoroutine(HookOnHide());
}
