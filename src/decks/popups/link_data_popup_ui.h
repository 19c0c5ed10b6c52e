#pragma once
#include "decks/popups/deck_edit_condition_popup_base.h"
class ListItemContent;
struct LinkDataInst;

// A link in the list. Until the player has won with it, only its name is told.
class LinkDataInfoUI : public DeckEditConditionPopupBase<LinkDataInst> {
 public:
  FIELDS(MaskGo)

  void Initialize(const DeckData& deck, const LinkDataInst& link) override;
  bool IsSet() const override;
  std::string GetName() const override;
  std::string GetInfo() const override;

 protected:
  std::string getHeroOrCardString() const override;
  Colour getMemberTextColor() const override;
  bool isVisible() const override;
  int getCardNum() const override;
  void initializeCard(Ref<Object> icon, int index) override;

 private:
  Ref<Object> MaskGo;
};

// Popup LinkData: all links of heroes, those that hold for the deck first.
class LinkDataPopupUI : public Component {
 public:
  FIELDS(LinkDataScrollRect)

  void Initialize(const DeckData& deck);
  void OnCancelBtnClicked();

 protected:
  void OnDisable() override;

 private:
  void OnVisibleListItem(Ref<ListItemContent> item, Callback<void()> complete);

  Ref<ScrollView> LinkDataScrollRect;
  const DeckData* deckData = nullptr;
  std::vector<LinkDataInst*> linkDataList;
};
