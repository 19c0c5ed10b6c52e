#include "cards/sort/hero_card_sort_filter_data.h"

#include <algorithm>

#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"

REGISTER(HeroCardData, void)

using namespace Utility::SortAndFilter;

namespace HeroCardSortFilterData {
namespace {
constexpr int kFirstHero = 201;
constexpr int kHeroIdsOfATeam = 100;

// "All", the buttons that it covers, and last those that it leaves out.
template <class FilterType>
KeyValues ButtonsOf() {
  const int all = int(FilterType::ALL);
  KeyValues values{all};
  for (const bool covered : {true, false})
    for (const FilterType member : AllOf<FilterType>())
      if (member != FilterType::ALL && ((int(member) & all) != 0) == covered) values.push_back(int(member));
  return values;
}

std::vector<int> AllIn(const std::vector<KeyValues>& groups) {
  std::vector<int> all;
  for (const KeyValues& group : groups) all.push_back(group.front());
  return all;
}

struct Choice {
  std::vector<HeroCardData> rows;
  std::vector<int> filter = AllIn(cardFilterList());
  std::vector<int> names = AllIn(heroNameFilterList());
  std::string sortKey = defaultSortKey;
  Callback<void()> ok;
};

Lasting<Choice> choice;

// One condition for each chosen bit: the field is `first` for bit 0, one more for the next.
void AddConditions(Conditions& conditions, Key key, const KeyValues& group, int chosen, int first) {
  for (int bit = 0; bit < std::ssize(group) - 1; ++bit)
    if (chosen & (1 << bit)) conditions.push_back({key.row, key.name, {true, "", double(first + bit)}});
}

std::vector<HeroCardData> AllRows() {
  std::vector<HeroCardData> rows;
  for (DB::UserCard* own : OwnRows<DB::UserCard>()) {
    DB::Card* card = CardDataManager::instance().GetCard(own->card_id);
    DB::Unit* hero = card ? TableManager<DB::Unit>::Get(card->unit_id) : nullptr;
    if (hero) rows.push_back({card, own, hero, UserCardUtility::IsUserCardBloom(own->id, card->id)});
  }
  return rows;
}

std::vector<HeroCardData> Filtered(std::vector<HeroCardData> rows) {
  for (std::size_t group = 0; group < cardFilterList().size(); ++group) {
    Conditions conditions;
    AddConditions(conditions, filterKeys[group], cardFilterList()[group], Filter()[group], 1);
    rows = GetFilterList(rows, FilterClassCompare<HeroCardData>, conditions);
  }
  Conditions heroes;
  for (std::size_t team = 0; team < heroNameFilterList().size(); ++team)
    AddConditions(heroes, {"unit_id", "card"}, heroNameFilterList()[team], NameFilter()[team],
                  kFirstHero + kHeroIdsOfATeam * int(team));
  return GetFilterList(rows, FilterClassCompare<HeroCardData>, heroes);
}

void Sort() {
  for (const Key& key : sortKeys)
    if (sortKey() == key.name) GetSortList(choice->rows, key.row, key.name, *heroCardSortType);
}
}  // namespace

const std::vector<KeyValues>& cardFilterList() {
  static const std::vector<KeyValues> groups = {ButtonsOf<RarityFilterType>(), ButtonsOf<ElementFilterType>(),
                                                ButtonsOf<LineFilterType>(), ButtonsOf<TeamFilterType>()};
  return groups;
}

const std::vector<KeyValues>& heroNameFilterList() {
  static const std::vector<KeyValues> groups = {ButtonsOf<PelmoraFilterType>(),  ButtonsOf<ZorFilterType>(),
                                                ButtonsOf<VizadozuFilterType>(), ButtonsOf<QuenvarFilterType>(),
                                                ButtonsOf<DolvineFilterType>(),  ButtonsOf<MarrowinFilterType>(),
                                                ButtonsOf<DistressFilterType>()};
  return groups;
}

std::vector<int>& Filter() { return choice->filter; }

std::vector<int>& NameFilter() { return choice->names; }

bool IsFiltered() { return Filter() != AllIn(cardFilterList()) || NameFilter() != AllIn(heroNameFilterList()); }

int AfterTap(int chosen, const KeyValues& group, int button) {
  const int all = group.front();
  const int value = group.at(std::size_t(button));
  chosen &= all;
  chosen = chosen == all ? chosen & value : chosen ^ value;
  return button == 0 || chosen == 0 ? all : chosen;
}

std::string& sortKey() { return choice->sortKey; }

void SetData(Callback<void()> ok) {
  if (ok) choice->ok = ok;
  choice->rows = Filtered(AllRows());
  Sort();
}

Callback<void()> OkAction() { return choice->ok; }

const std::vector<HeroCardData>& HeroCardDataFilter() { return choice->rows; }

void SortChangeButton() {
  *heroCardSortType = *heroCardSortType == SortType::Downer ? SortType::Upper : SortType::Downer;
  Sort();
  OkAction()();
}
}  // namespace HeroCardSortFilterData
