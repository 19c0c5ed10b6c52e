#include "decks/edit/deck_dialogs.h"

#include <fmt/format.h>

#include "decks/deck_edit_manager.h"
#include "decks/deck_parts.h"
#include "net/api_manager.h"
#include "net/records/replies.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(DeckReNameUI, Component, OnDeckNameTextChanged, OnOkBtnClicked, OnCancelBtnClicked)
REGISTER(DeckMarkPopupUI, Component, OnOkBtnClicked, OnCancelBtnClicked)
REGISTER(ShowDeckPopupUI, DeckMarkPopupUI)
REGISTER(SortieDeckPopupUI, DeckMarkPopupUI)

// ---- the name -------------------------------------------------------------------------------------------------------
void DeckReNameUI::Initialize(DeckData& deck) {
  deckData = &deck;
  DeckNameText->text = deck.DeckName;
  DeckNameText->Refresh();
  OnDeckNameTextChanged();
  outSideButton->clicked.Set({this, &DeckReNameUI::OnCancelBtnClicked});
}

void DeckReNameUI::OnDeckNameTextChanged() { UICommonUtility::ShowHideButton(OkBtnGo, !DeckNameText->text.empty()); }

Task DeckReNameUI::OnOkBtnClicked() {
  const std::string name = DeckNameText->text;
  if (name.empty() || std::exchange(isSending, true)) co_return;
  const Finally sent([this] { isSending = false; });
  Answer<std::optional<API::DeckUpdateName>> answer;
  co_await APIManager::Get<API::DeckUpdateName>("deck/update_name", answer, {},
                                                {{"name", name}, {"no", deckData->DeckIndex + 1}});
  if (!answer.Given()) co_return;
  const std::optional<API::DeckUpdateName> reply = co_await answer;
  OnCancelBtnClicked();
  if (reply && reply->ng_word == 1)
    PopUpManager::OpenPopUp(PopUpManager::PopUpType::NameError);
  else
    DeckEditManager::instance().onUpdateDeckNameSuccessful(*deckData, name);
}

void DeckReNameUI::OnCancelBtnClicked() { DeckParts::CloseFrameAround(GetObject()); }

// ---- the marks ------------------------------------------------------------------------------------------------------
void DeckMarkPopupUI::Initialize(DeckData& deck) {
  deckData = &deck;
  ask(fmt::format("<color=#00a0e9>[{}]</color>", deck.DeckName));
  outSideButton->clicked.Set({this, &DeckMarkPopupUI::OnCancelBtnClicked});
}

void DeckMarkPopupUI::OnOkBtnClicked() {
  mark(deckData->DeckIndex);
  OnCancelBtnClicked();
}

void DeckMarkPopupUI::OnCancelBtnClicked() { DeckParts::CloseFrameAround(GetObject()); }

void ShowDeckPopupUI::ask(const std::string& deckName) {
  ShowDeckText->text = deckName + "を\nショーデッキに設定しますか？";
}

void ShowDeckPopupUI::mark(int deck) { DeckEditManager::instance().SetShowDeck(deck); }

void SortieDeckPopupUI::ask(const std::string& deckName) {
  SortieDeckText->text = deckName + "を\n出撃デッキに設定しますか？";
}

void SortieDeckPopupUI::mark(int deck) { DeckEditManager::instance().SetSortieDeck(deck); }
