#pragma once
#include "app/panel_base.h"
#include "app/template_queue.h"
#include "decks/deck_edit_manager.h"
#include "decks/screen/deck_card_info_ui.h"

// What both deck screens share: the six decks as pages of an endless row, and the name, power and special attack of
// the one in view. The position of the row grows by 0.2 with each page and has no end on either side.
class DeckEditBasePanel : public AppFw::PanelBase {
 public:
  FIELDS(MaskGo, DeckNumberText, DeckNameText, DeckScrollRect, CardTemplateGo, CardChangeTemplateGo, SDTemplate,
         SpecialAttackNameText, SpecialAttackOutlineText, TotalPowerText, PagesTransform, CardWidth, CardStartOffset,
         CardScale, TurnBtn, infoBtn)

  Ref<ScrollView> DeckScrollRect;
  int CurrentDeckIndex = 0;  // the deck whose texts are shown
  bool CanShowPopup = true;  // false while a battle is being started
  bool onInfoBtn = false;    // the help pages are open

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;
  void DoUpdate() override;

  // Makes the thirty slots, once.
  void InitializeCardQueue();

  // After Show: builds the pages, and opens on the deck UICommonUtility::DeckEditIndex.
  void Initialize();

  // The deck in view.
  int getDeckIndexByScrollRect() const;

  // While that popup is open the screen is covered and its figures are hidden.
  Task openMaskGo(Ref<Object> popup);

  void ShowHideSdCard(bool active);

  void OnLeftArrowBtnClicked();
  void OnRightArrowBtnClicked();

  // Turns all slots: cards or figures.
  void OnChangeDeckInfoBtnClicked();

  void OnSpecialAttackSettingBtnClicked();
  void OnLinkBonusBtnClicked();
  virtual void OnDeckScrollViewChanged();

 protected:
  using Operation = DeckEditManager::DeckEditOperation;

  void OnDisable() override;
  void OnDestroy() override;

  // Writes the texts of the deck in view.
  virtual void initializeDeckInfo();

  virtual void onReceiveDeckEditCallback(Operation operation, DeckData& deck);

  DeckData& deckInView() const;

  bool canStartedBattle = false;  // all decks are drawn

 private:
  static int getDeckIndexByScrollRect(float position);

  // Where that deck rests, by the shortest way over the seam.
  float getDeckScrollPosition(int deck) const;

  float position() const;
  void setPosition(float position);
  Task delayInitialize();
  void addPage();

  // Gives the pages the size of their view, which changes with the window.
  void fitPages();

  Task postLoadCardData();
  void fillSlot(int deck, int slot, int currentDeck);
  Task loadOnDeckChanged(int deck);
  void removeDecks();

  // Puts each page at that one of its places in the endless row which is nearest to the view.
  void placePages();

  void DeckScrollView();
  void turnTo(int deck);
  void startMove(float destination);
  Task moveDeckScrollRect(float destination);
  void changeDeckInfo();
  void showSpecialAttack(const DeckData& deck);
  void showPower(const DeckData& deck);
  void onInfoBtnClicked();
  std::vector<Ref<DeckCardInfoUI>> slots() const;

  Ref<Object> MaskGo;
  Ref<Text> DeckNumberText, DeckNameText, TotalPowerText;
  Ref<Text> SpecialAttackNameText, SpecialAttackOutlineText;     // each may be absent
  Ref<Object> CardTemplateGo, CardChangeTemplateGo, SDTemplate;  // a slot, and its two sides
  Ref<Object> PagesTransform;                                    // a dot for each deck
  float CardWidth = 230, CardStartOffset = 0;                    // from slot to slot; before the first
  Vec3 CardScale{1, 1, 1};                                       // less where the screen is too low for it
  Ref<Object> TurnBtn;                                           // says what the other sides of the cards show
  Ref<Button> infoBtn;                                           // may be absent

  std::vector<Ref<Object>> deckGoList;
  Vec2 pageSize;
  std::optional<TemplateQueue> cardTemplateQueue;  // ends with the panel, also with one that was never shown
  DeckCardInfoUI::CardTypeView currentTypeView = DeckCardInfoUI::CardTypeView::CARD;
  float currentScrollPosition = 0;  // where the row rests, or is going to
  bool isScroll = false;            // it has left that place
  bool isScrollByArrow = false;
  TaskHandle moveScrollRectCoroutine, building_;
};
