#pragma once
#include "decks/popups/deck_edit_condition_popup_base.h"
class ListItemContent;
class SpecialAttackPopupUI;
struct SpecialAttackData;

// A special attack in the list; dark when the deck lacks its members.
class SpecialAttackInfoUI : public DeckEditConditionPopupBase<SpecialAttackData> {
 public:
  FIELDS(ActiveNoConditionTextGo, LabelNoConditionTextGo, SelectingGo, BlackMaskGo)

  using DeckEditConditionPopupBase::Initialize;
  void Initialize(Ref<SpecialAttackPopupUI> popup, const DeckData& deck, const SpecialAttackData& attack, int index);

  void OnSelected();
  void OnUnSelected();

  bool IsSet() const override;
  std::string GetName() const override;
  std::string GetInfo() const override;

 protected:
  std::string getHeroOrCardString() const override;
  Colour getMemberTextColor() const override;
  bool isHeroOrCard() const override;
  bool isVisible() const override;
  int getCardNum() const override;
  void initializeCard(Ref<Object> icon, int index) override;

 private:
  Ref<Object> ActiveNoConditionTextGo, LabelNoConditionTextGo;  // caption and label when it names no members
  Ref<Object> SelectingGo, BlackMaskGo;
};

// Popup SpecialAttack: which one the deck carries, and how full the gauge is.
class SpecialAttackPopupUI : public Component {
 public:
  FIELDS(SpecialAttackInfoScrollRect, ChangeBtnGo, SpecialMoveMaxGo, SpecialMoveDefaultGo, SpecialMoveAnimator,
         SpecialMoveOnList, SpecialMoveGaugeImage)
  static constexpr int NONE_SELECTED = -1;

  // In the list.
  int SelectSpecialAttackIndex = NONE_SELECTED;

  void Initialize(DeckData& deck);
  void OnOkBtnClicked();

 protected:
  void OnDisable() override;

 private:
  void buildList();
  void showGauge();
  Task loopGauge();
  void OnVisibleListItem(Ref<ListItemContent> item, Callback<void()> complete);
  void onSelectSpecialAttack(int index, Ref<SpecialAttackInfoUI> row);
  void unSelectedUI();
  void updateChangeBtnGo();

  Ref<ScrollView> SpecialAttackInfoScrollRect;
  Ref<Object> ChangeBtnGo;
  Ref<Object> SpecialMoveMaxGo, SpecialMoveDefaultGo;  // the gauge is full; it is not
  Ref<Animator> SpecialMoveAnimator;
  std::vector<Ref<Object>> SpecialMoveOnList;  // more that only a full gauge shows
  Ref<Image> SpecialMoveGaugeImage;            // three quarters of it are the whole gauge

  DeckData* deckData = nullptr;
  std::vector<const SpecialAttackData*> specialAttackDataList;
};

// Tells, in a DeckEditPopupPanel, that a change of cards has cost the deck its special attack.
class SpecialAttackErrorPopupUI : public Component {
 public:
  FIELDS(ErrorMsgText)

  // specialAttack: the one that the deck has instead.
  static std::string Message(std::int64_t specialAttack);

  void Initialize(const DeckData& deck);
  void OnCloseBtnClicked();

 private:
  Ref<Text> ErrorMsgText;
};
