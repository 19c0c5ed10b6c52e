#pragma once
#include "app/engine.h"
struct DeckData;

// Fills a deck by itself: the player says what counts, and which teams and elements may join.
class AutoEditDeckUI : public Component {
 public:
  FIELDS(ConditionToggleList, FilterToggleList, PropertyAllGo, TeamAllGo, ScrollRect, outSideButton)

  // Bits of CardFilter. No hero has the plain element.
  static constexpr std::uint32_t ALL_TEAM_FLAG = 127, ALL_PROPERTY_FLAG = 896;

  // Begins with what was chosen last.
  void Initialize(DeckData& deck);

  void OnConditionBtnClicked(Ref<Object> toggle);
  void OnTeamOrPropertyBtnClicked(Ref<Object> toggle);
  void OnAllTeamBtnClicked();
  void OnAllPropertyBtnClicked();
  void OnOkBtnClicked();
  void OnCancelBtnClicked();

 protected:
  void OnCreate() override;

 private:
  // In a group, none counts as all; then only its "all" looks chosen.
  void updateFilter();

  std::vector<Ref<Object>> ConditionToggleList;  // by CardCondition
  std::vector<Ref<Object>> FilterToggleList;     // by the bits of CardFilter; not every bit has one
  Ref<Object> PropertyAllGo, TeamAllGo;
  Ref<ScrollView> ScrollRect;
  Ref<Button> outSideButton;
  DeckData* deckData = nullptr;
  std::uint32_t cardFilter = 0;
};
