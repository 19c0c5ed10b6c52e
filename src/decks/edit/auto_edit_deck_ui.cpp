#include "decks/edit/auto_edit_deck_ui.h"

#include <algorithm>

#include "decks/deck_edit_manager.h"
#include "decks/deck_parts.h"
#include "ui/ui_common_utility.h"

REGISTER(AutoEditDeckUI, Component, OnAllTeamBtnClicked, OnAllPropertyBtnClicked, OnOkBtnClicked, OnCancelBtnClicked)

using UICommonUtility::ShowHideButton;

namespace {
constexpr std::size_t kFirstPropertyBit = 7;
}

void AutoEditDeckUI::OnCreate() {
  for (const Ref<Object>& toggle : ConditionToggleList)
    toggle->Get<Button>()->clicked.Add({this, [this, toggle] { OnConditionBtnClicked(toggle); }});
  for (const Ref<Object>& toggle : FilterToggleList)
    if (toggle) toggle->Get<Button>()->clicked.Add({this, [this, toggle] { OnTeamOrPropertyBtnClicked(toggle); }});
}

void AutoEditDeckUI::Initialize(DeckData& deck) {
  deckData = &deck;
  const DeckEditManager& decks = DeckEditManager::instance();
  OnConditionBtnClicked(ConditionToggleList.at(std::size_t(decks.CardConditionSetting)));
  cardFilter = std::uint32_t(decks.CardFilterSetting);
  updateFilter();
  StartTask(DeckParts::RestAtTop(ScrollRect));
  outSideButton->clicked.Set({this, &AutoEditDeckUI::OnCancelBtnClicked});
}

void AutoEditDeckUI::updateFilter() {
  for (const std::uint32_t group : {ALL_TEAM_FLAG, ALL_PROPERTY_FLAG})
    if ((cardFilter & group) == 0) cardFilter |= group;
  const bool allTeams = (cardFilter & ALL_TEAM_FLAG) == ALL_TEAM_FLAG;
  const bool allProperties = (cardFilter & ALL_PROPERTY_FLAG) == ALL_PROPERTY_FLAG;
  ShowHideButton(TeamAllGo, allTeams);
  ShowHideButton(PropertyAllGo, allProperties);
  for (std::size_t i = 0; i < FilterToggleList.size(); ++i) {
    const std::uint32_t bit = 1u << i;
    const bool inAll = i < kFirstPropertyBit ? allTeams : allProperties;
    if (FilterToggleList[i]) ShowHideButton(FilterToggleList[i], (cardFilter & bit) && !inAll);
  }
}

void AutoEditDeckUI::OnConditionBtnClicked(Ref<Object> toggle) {
  for (const Ref<Object>& other : ConditionToggleList) ShowHideButton(other, other == toggle);
}

void AutoEditDeckUI::OnTeamOrPropertyBtnClicked(Ref<Object> toggle) {
  const auto index = std::size_t(std::ranges::find(FilterToggleList, toggle) - FilterToggleList.begin());
  if (index == FilterToggleList.size()) return;
  const std::uint32_t bit = 1u << index;
  const std::uint32_t group = index < kFirstPropertyBit ? ALL_TEAM_FLAG : ALL_PROPERTY_FLAG;
  const std::uint32_t otherGroup = (ALL_TEAM_FLAG | ALL_PROPERTY_FLAG) & ~group;
  cardFilter = (cardFilter & group) == group ? bit | (cardFilter & otherGroup) : cardFilter ^ bit;
  updateFilter();
}

void AutoEditDeckUI::OnAllTeamBtnClicked() {
  cardFilter |= ALL_TEAM_FLAG;
  updateFilter();
}

void AutoEditDeckUI::OnAllPropertyBtnClicked() {
  cardFilter |= ALL_PROPERTY_FLAG;
  updateFilter();
}

void AutoEditDeckUI::OnOkBtnClicked() {
  DeckEditManager& decks = DeckEditManager::instance();
  const auto chosen = std::ranges::find_if(ConditionToggleList, UICommonUtility::IsButtonOn);
  if (chosen != ConditionToggleList.end())
    decks.CardConditionSetting = CardCondition(chosen - ConditionToggleList.begin());
  decks.CardFilterSetting = CardFilter(cardFilter);
  decks.AutoEditDeck(deckData->DeckIndex);
  OnCancelBtnClicked();
}

void AutoEditDeckUI::OnCancelBtnClicked() { DeckParts::CloseFrameAround(GetObject()); }
