#pragma once
#include "cards/widgets/deck_card_info_base_ui.h"
class DeckEditBasePanel;
struct DeckData;

// One slot of a deck. It has two sides: the card, and its hero as a small figure in the slot's costume.
class DeckCardInfoUI : public DeckCardInfoBaseUI {
 public:
  MEMBER_ENUM(CardTypeView, CARD, SD_CARD)
  FIELDS(MaskGo, PropertySpriteList, PropertyBgSpriteList, SDPositionOffset, ChangeCardGo, ChangeCostumeBtnGo)
  static constexpr int NO_DECK = -1;  // in place of the deck shown, while the screen is being built

  using DeckCardInfoBaseUI::Initialize;

  // Shows its card side. In a deck of master cards, `userCard` is the card's id without its leading 1.
  void Initialize(DeckData& deck, std::int64_t userCard, int slot, Ref<Object> cardTemplate, Ref<Object> sdTemplate,
                  float figureScale, int currentDeck);

  // Turns to that side.
  void ChangeDeckInfo(CardTypeView view, int currentDeck);

  // Hides the figure while a popup lies over the screen.
  void ShowHideSdCharacter(bool active);

  // The row has moved to that deck.
  void ShowHideSdCharacter(int currentDeck);

  // After a change of costumes.
  void UpdateSDCharacter(int currentDeck);

  // Its deck is the one shown, or next to it.
  bool isNear(int currentDeck) const;

  void OnClothBtnClicked();

  // None until it has been loaded.
  Ref<Object> SdGo;

 protected:
  void OnCreate() override;
  void initializeCardUI(Ref<Object> card) override;
  void initializeCardInfo(const Rows<DB::Card>*, const Rows<DB::UserCard>*, const Rows<DB::Unit>*) override;
  void onPressCard() override;
  void OnPointerClick(const PointerEvent&) override;

 private:
  Ref<DeckEditBasePanel> panel() const;
  void initializeSD(Ref<Object> sdTemplate);
  void initializeSDInfo();
  Task playCardChangeMoveAnimation();

  // Brings the figure in line with state_: loads it when it may soon be seen, loads it anew when it wears another
  // costume, hides it, and keeps those of far decks from being drawn.
  void followState();

  bool isFigureWanted() const;
  void removeSdCharacter();
  Task loadSdCharacter();
  void onSdCharacterLoaded(Ref<Object> figure);
  void showFigure();

  Ref<Object> MaskGo;                                 // lies over the screen while the card's details are open
  std::vector<Shared<Picture>> PropertySpriteList;    // behind plain cards: four elements of N, then of R
  std::vector<Shared<Picture>> PropertyBgSpriteList;  // behind figures, by element
  Vec3 SDPositionOffset{0, -80, 0};
  Ref<Object> ChangeCardGo;  // none: the card cannot be changed on this screen
  Ref<Object> ChangeCostumeBtnGo;

  Ref<Object> teamIconGo, cardFrmGo, rareGo, lvGo, labelGo;  // of a card template without a widget of its own
  Ref<Object> sdParentTransform;
  Ref<Image> SdCardBgImage;
  Ref<Object> SdNoCardGo, SdAccessoriesGo, SdTeamIconGo, SdAttrIconGo, SdCardFrmGo, SdLvGo;
  Ref<Animator> cardChangeMoveAnimator;  // layer 0 the card, layer 1 the figure's side

  DeckData* deckData = nullptr;
  int slotIndex = 0;
  float scale = 1;

  // What the screen has told the slot. All that its figure does follows from this.
  struct State {
    CardTypeView side = CardTypeView::CARD;
    int deckInView = NO_DECK;
    bool covered = false;  // by a popup
  };

  State state_;
  std::optional<std::int64_t> costume_;  // of the figure that is here or on its way
  TaskHandle loading_, turning_;
};
