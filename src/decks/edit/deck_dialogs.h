#pragma once
// The small dialogs of a DeckEditPopupPanel.
#include "app/engine.h"
struct DeckData;

// Asks for a deck's new name.
class DeckReNameUI : public Component {
 public:
  FIELDS(DeckNameText, OkBtnGo, outSideButton)

  void Initialize(DeckData& deck);
  void OnDeckNameTextChanged();
  Task OnOkBtnClicked();
  void OnCancelBtnClicked();

 private:
  Ref<InputField> DeckNameText;
  Ref<Object> OkBtnGo;
  Ref<Button> outSideButton;
  DeckData* deckData = nullptr;
  bool isSending = false;
};

// Asks whether a deck shall get one of the two marks.
class DeckMarkPopupUI : public Component {
 public:
  FIELDS(outSideButton)

  void Initialize(DeckData& deck);
  void OnOkBtnClicked();
  void OnCancelBtnClicked();

 protected:
  // deckName: in its colour.
  virtual void ask(const std::string& deckName) = 0;

  virtual void mark(int deck) = 0;

 private:
  Ref<Button> outSideButton;
  DeckData* deckData = nullptr;
};

// The deck for hero shows.
class ShowDeckPopupUI : public DeckMarkPopupUI {
 public:
  FIELDS(ShowDeckText)

 private:
  void ask(const std::string& deckName) override;
  void mark(int deck) override;

  Ref<Text> ShowDeckText;
};

// The deck for sorties.
class SortieDeckPopupUI : public DeckMarkPopupUI {
 public:
  FIELDS(SortieDeckText)

 private:
  void ask(const std::string& deckName) override;
  void mark(int deck) override;

  Ref<Text> SortieDeckText;
};
