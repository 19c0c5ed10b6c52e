// The list of all cards: opening it, a new order, a new filter.
#include "bench.h"
#include "cards/sort/hero_card_sort_filter_data.h"

namespace {
void Choose(const char* sortKey, HeroCardSortFilterData::RarityFilterType rarity) {
  HeroCardSortFilterData::sortKey() = sortKey;
  HeroCardSortFilterData::Filter().front() = int(rarity);
  HeroCardSortFilterData::SetData();
  HeroCardSortFilterData::OkAction()();
}

void Time(Meter& meter) {
  using enum HeroCardSortFilterData::RarityFilterType;
  meter.Tap("Group/Hero");
  meter.WaitForScene("HeroScene");
  meter.Enter("LevelUpBtn", "CardLevelUpScene");
  meter.Frames(2);
  meter.Once("sort", {anyone, [] { Choose("ATK", ALL); }});
  meter.Once("filter", {anyone, [] { Choose("ATK", SSR); }});
  meter.Once("open", {anyone, [] { Choose("yomi_l", ALL); }});  // all rows and all cells anew
}

const TimedScene cards("cards", Begin::Advanced, Time);
}  // namespace
