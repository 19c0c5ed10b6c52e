#include "cards/sort/hero_card_sort_and_filter_ui.h"

#include <fmt/format.h>
#include <bit>

#include "app/task_manager.h"
#include "app/texts.h"
#include "assets/my_room_audio.h"
#include "cards/sort/sort_popup_ui.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroCardSortAndFilterUI, Component, OnSortTabClicked, OnFilterTabClicked, OnOkBtnClicked, OnCancelBtnClicked,
         OnResetBtnClicked)

using UICommonUtility::ShowHideButton;

namespace {
using Sorter = UserCardSortAndFilter;

constexpr Sorter::Mask kEverything = ~Sorter::Mask(0);
constexpr int kTeams = 7, kFirstTeam = 2;

// The rows of the teams' heroes. The last team needs two.
constexpr float kFirstRowY = 168, kRowPitch = 77, kBottomInset = 82;

Sorter::Mask LowestBit(Sorter::Mask bits) { return bits & -bits; }

Sorter::Mask TeamBit(int index) { return LowestBit(Sorter::GetAllTeamFlag()) << index; }

std::string HeroGroupName(int index) { return fmt::format("BtnTeam{}", kFirstTeam + index); }

// 0 for an unknown one.
Sorter::Mask BitsOfGroup(const std::string& name) {
  if (name == "Rarity") return Sorter::GetAllRarityFlag();
  if (name == "Attr") return Sorter::GetAllElementFlag();
  if (name == "Convoy") return Sorter::GetAllConvoyFlag();
  if (name == "Team") return Sorter::GetAllTeamFlag();
  for (int team = 0; team < kTeams; ++team)
    if (Contains(name, HeroGroupName(team))) return Sorter::GetAllMemberFlagByTeam(TeamBit(team));
  return 0;
}

// The button whose name ends in "01" has the group's first bit; 0 when it has none of them.
Sorter::Mask BitOfButton(const std::string& name, Sorter::Mask group) {
  const std::vector<std::int64_t> number = NumbersIn(name.substr(name.size() - 2));
  const bool fits = !number.empty() && number[0] >= 1 && number[0] <= std::popcount(group);
  return fits ? LowestBit(group) << (number[0] - 1) : 0;
}

void MakeButton(Ref<Object> object, Callback<void()> tapped) {
  object->GetOrAdd<Button>()->clicked.Add(tapped);
  const Ref<SoundPlayer> sound = object->GetOrAdd<SoundPlayer>();
  sound->loadType = SoundPlayer::LoadType::ON_ROM;
  sound->SheetName = "Sound_OnROM";
  sound->CueName = "SE_00CMN_0009_Tab";
}
}  // namespace

void HeroCardSortAndFilterUI::Initialize(Callback<void(HeroCardSortType, std::int64_t)> chosen,
                                         Callback<void()> cancelled) {
  sortingResultListCallback = chosen;
  cancelCallback = cancelled;
  if (!sortingListGo) setUp();
  if (filterValue == 0) setFilterValue(kEverything);
  showTab(Status::SORT);
}

void HeroCardSortAndFilterUI::setUp() {
  sortingListGo = Child("SortingList");
  sortingTabGo = Child("Tab/SortingTabBtn");
  refineListGo = Child("RefineList");
  refineTabGo = Child("Tab/RefineTabBtn");
  for (const Ref<Object>& button : sortingListGo->Child(0)->Children()) {
    if (!NameHas(button, "Btn")) continue;
    MakeButton(button, {this, [this, type = HeroCardSortType(sortingBtnGo.size())] { onSortBtnClicked(type); }});
    sortingBtnGo.push_back(button);
  }
  for (const Ref<Object>& part : refineListGo->Children()) {
    if (NameHas(part, "Line")) continue;
    for (const Ref<Object>& group : NameHas(part, "Hero") ? part->Children() : std::vector{part})
      setUpFilterGroup(group);
  }
  onSortBtnClicked(HeroCardSortType::LV);
}

void HeroCardSortAndFilterUI::setUpFilterGroup(Ref<Object> object) {
  const Mask group = BitsOfGroup(object->name);
  for (const Ref<Object>& button : object->Children()) {
    if (!NameHas(button, "Btn")) continue;
    const bool isAll = NameHas(button, "All");
    const Mask value = isAll ? group : BitOfButton(button->name, group);
    if (value == 0) {
      Log::Debug(fmt::format("no filter for {} {}", object->name, button->name));
    } else if (isAll) {
      AllBtnDict[value] = button;
      MakeButton(button, {this, [this, group] { onAllBtnClicked(group); }});
    } else {
      NotAllBtnDict[value] = button;
      MakeButton(button, {this, [this, value, group] { onFilterBtnClicked(value, group); }});
    }
  }
}

// ---- tabs and answers -----------------------------------------------------------------------------------------------
void HeroCardSortAndFilterUI::OnSortTabClicked() { showTab(Status::SORT); }

void HeroCardSortAndFilterUI::OnFilterTabClicked() { showTab(Status::FILTER); }

void HeroCardSortAndFilterUI::showTab(Status tab) {
  const bool filter = tab == Status::FILTER;
  refineListGo->SetParent(filter ? SortScrollRect->content->GetObject() : GetObject(), Keep::Nothing);
  refineListGo->SetActive(filter);
  sortingListGo->SetActive(!filter);
  ShowHideButton(refineTabGo, filter);
  ShowHideButton(sortingTabGo, !filter);
  SortScrollRect->SetPosition({0, 1});
}

void HeroCardSortAndFilterUI::OnOkBtnClicked() {
  if (closing_.Running()) return;
  sortingResultListCallback(heroCardSortType, std::int64_t(filterValue));
  OnCancelBtnClicked();
}

void HeroCardSortAndFilterUI::OnCancelBtnClicked() {
  if (closing_.Running()) return;
  closing_ = TaskManager::StartCoroutine(PopupUIBase::HideContent(GetObject().GetAbove<SortPopupUI>(), GetObject()));
  cancelCallback();
}

void HeroCardSortAndFilterUI::OnResetBtnClicked() {
  if (sortingListGo->Active())
    onSortBtnClicked(HeroCardSortType::LV);
  else
    setFilterValue(kEverything);
}

// ---- choosing -------------------------------------------------------------------------------------------------------
void HeroCardSortAndFilterUI::onSortBtnClicked(HeroCardSortType type) {
  heroCardSortType = type;
  for (std::size_t i = 0; i < sortingBtnGo.size(); ++i) {
    ShowHideButton(sortingBtnGo[i], HeroCardSortType(i) == type);
    sortingBtnGo[i]->Get<Button>()->interactable = HeroCardSortType(i) != type;
  }
}

// That of the teams, or of one team's heroes, takes every hero of every team.
void HeroCardSortAndFilterUI::onAllBtnClicked(Mask group) {
  const bool ofHeroes = group >= Sorter::GetAllTeamFlag();
  setFilterValue(filterValue | group | (ofHeroes ? Sorter::GetAllHeroMemberFlag() : 0));
}

// Out of "all" a tap takes that one alone, and none is "all" again.
void HeroCardSortAndFilterUI::onFilterBtnClicked(Mask bit, Mask group) {
  Mask filter = (filterValue & group) == group ? filterValue & ~group : filterValue;
  filter ^= bit;
  if ((filter & group) == 0) filter |= group;
  if (bit & Sorter::GetAllHeroMemberFlag()) filter |= Sorter::GetTeamFlagByMember(bit);
  setFilterValue(filter);
}

void HeroCardSortAndFilterUI::setFilterValue(Mask filter) {
  filterValue = filter;
  Mask single = filter;
  for (const auto& [group, button] : AllBtnDict) {
    const bool whole = (filter & group) == group;
    ShowHideButton(button, whole);
    if (whole) single &= ~group;
  }
  for (const auto& [bit, button] : NotAllBtnDict) ShowHideButton(button, (single & bit) != 0);
  onHeroTeamCheckAndDelete();
}

void HeroCardSortAndFilterUI::onHeroTeamCheckAndDelete() {
  int shown = 0;
  for (int team = 0; team < kTeams; ++team) {
    const Ref<Object> row = HeroCard->Child(HeroGroupName(team));
    row->SetActive((filterValue & TeamBit(team)) != 0);
    if (!row->Active()) continue;
    const Vec3 place = row->LocalPosition();
    row->SetLocalPosition({place.x, kFirstRowY - kRowPitch * float(shown++), place.z});
  }
  const int extraRows = (filterValue & TeamBit(kTeams - 1)) ? 1 : 0;
  SortScrollRect->content->Get<Column>()->pad.bottom = kBottomInset + kRowPitch * float(extraRows - (kTeams - shown));
}
