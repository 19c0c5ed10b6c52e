#include "cards/sort/hero_card_sort_filter.h"

#include "assets/audio_manager.h"
#include "cards/widgets/card_parts.h"
#include "ui/showing.h"

REGISTER(HeroCardSortFilter, Component, ChangeSort, ChangeTab)

using namespace HeroCardSortFilterData;
using CardParts::Show;

namespace {
constexpr int kHeading = 1;           // children of a team's row before its buttons
constexpr int kSecondRowHeight = 77;  // the eight of Distress need it

void Mark(Ref<Object> parent, int firstChild, const KeyValues& group, int chosen) {
  const bool all = chosen == group.front();
  for (int i = 0; i < std::ssize(group); ++i) {
    const bool marked = i == 0 ? all : !all && (chosen & group[std::size_t(i)]) != 0;
    Show(parent->Child(firstChild + i)->Child("On"), marked);
  }
}

void PlayTap() { AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0009_Tab"); }
}  // namespace

void HeroCardSortFilter::Initialized(Callback<void()> ok) {
  okAction = ok;
  ChangeTab(0);
  MarkSortKey(sortKey());
  okButton->clicked.Remove({this, &HeroCardSortFilter::OnOk});
  okButton->clicked.Add({this, &HeroCardSortFilter::OnOk});
  resetButton->clicked.Set({this, &HeroCardSortFilter::OnReset});
  if (!std::exchange(initButton, true)) MakeButtons();
  MarkAllGroups();
}

void HeroCardSortFilter::MakeButtons() {
  const auto bind = [this](Ref<Object> object, void (HeroCardSortFilter::*tapped)(int, int), int group, int button) {
    object->GetOrAdd<Button>()->clicked.Set({this, [=, this] { (this->*tapped)(group, button); }});
  };
  for (int group = 0; const KeyValues& buttons : cardFilterList()) {
    for (int i = 0; i < std::ssize(buttons); ++i)
      bind(filterParent.at(std::size_t(group))->Child(i), &HeroCardSortFilter::OnFilterButton, group, i);
    ++group;
  }
  for (int team = 0; const KeyValues& buttons : heroNameFilterList()) {
    for (int i = 0; i < std::ssize(buttons); ++i)
      bind(heroFilterParent.at(std::size_t(team))->Child(kHeading + i), &HeroCardSortFilter::OnHeroButton, team, i);
    ++team;
  }
}

void HeroCardSortFilter::ChangeTab(int type) {
  ShowOnly({sortList, filterList}, type);
  filterList->GetBelow<ScrollView>(WithHidden)->SetPosition({0, 1});
  for (int tab = 0; tab < tabObject->ChildCount(); ++tab) Show(tabObject->Child(tab)->Child(1), tab != type);
}

// ---- order ----------------------------------------------------------------------------------------------------------
void HeroCardSortFilter::ChangeSort(std::string key) {
  MarkSortKey(key);
  *changeSortKey = std::move(key);
}

void HeroCardSortFilter::MarkSortKey(const std::string& chosen) {
  for (int i = 0; const Key& key : sortKeys) {
    Ref<Object> button = sortListButton->Child(i++);
    button->SetActive(std::string_view(key.name) != "trust");
    Show(button->Child("On"), chosen == key.name);
    button->Get<Button>()->interactable = chosen != key.name;
  }
}

void HeroCardSortFilter::SetSortFilterButton() {
  const bool up = *Utility::SortAndFilter::heroCardSortType == Utility::SortAndFilter::SortType::Upper;
  if (sortButton) {
    Show(sortButton->Child(1), up);
    Show(sortButton->Child(2), !up);
  }
  Show(onFilterObject, false);
}

// ---- filter ---------------------------------------------------------------------------------------------------------
void HeroCardSortFilter::OnFilterButton(int group, int button) {
  int& chosen = Filter()[std::size_t(group)];
  chosen = AfterTap(chosen, cardFilterList()[std::size_t(group)], button);
  SetFilterButton(group);
  if (group == TEAM_GROUP) SetHeroNameEnable();
  PlayTap();
}

void HeroCardSortFilter::OnHeroButton(int team, int button) {
  int& chosen = NameFilter()[std::size_t(team)];
  chosen = AfterTap(chosen, heroNameFilterList()[std::size_t(team)], button);
  SetHeroNameButton(team);
  PlayTap();
}

void HeroCardSortFilter::SetFilterButton(int group) {
  const auto i = std::size_t(group);
  Mark(filterParent[i], 0, cardFilterList()[i], Filter()[i]);
}

void HeroCardSortFilter::SetHeroNameButton(int team) {
  const auto i = std::size_t(team);
  Mark(heroFilterParent[i], kHeading, heroNameFilterList()[i], NameFilter()[i]);
}

void HeroCardSortFilter::MarkAllGroups() {
  for (int group = 0; group < std::ssize(Filter()); ++group) SetFilterButton(group);
  for (int team = 0; team < std::ssize(NameFilter()); ++team) SetHeroNameButton(team);
  SetHeroNameEnable();
}

void HeroCardSortFilter::SetHeroNameEnable() {
  int height = HERO_FILTER_CONTENT_HEIGHT;
  for (std::size_t team = 0; team < heroFilterParent.size(); ++team) {
    const bool shown = (Filter()[TEAM_GROUP] & cardFilterList()[TEAM_GROUP][team + 1]) != 0;
    heroFilterParent[team]->SetActive(shown);
    if (!shown) continue;
    height += HERO_NAME_OFFSET;
    if (NameHas(heroFilterParent[team], "DistressHeroBtn")) height += kSecondRowHeight;
  }
  heroFilterContent->size.y = float(height);
}

// ---- leaving --------------------------------------------------------------------------------------------------------
void HeroCardSortFilter::OnOk() {
  sortKey() = *changeSortKey;
  SetData();
  okAction();
}

void HeroCardSortFilter::OnReset() {
  sortKey() = defaultSortKey;
  ChangeSort(defaultSortKey);
  for (std::size_t i = 0; i < Filter().size(); ++i) Filter()[i] = cardFilterList()[i].front();
  for (std::size_t i = 0; i < NameFilter().size(); ++i) NameFilter()[i] = heroNameFilterList()[i].front();
  MarkAllGroups();
}

const std::vector<HeroCardData>& HeroCardSortFilter::GetCardData() const { return HeroCardDataFilter(); }
