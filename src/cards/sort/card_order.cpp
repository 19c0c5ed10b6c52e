// The order of cards in lists.
#include <algorithm>

#include "cards/card_status.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/sort_and_filter.h"

std::vector<DB::UserCard*> SortUtility::GetUserCardList(HeroCardSortType type, TableDataSortingOrder order,
                                                        std::int64_t filter) {
  return SortTableData<DB::UserCard>(UserCardSortAndFilter(type), order, filter);
}

namespace Utility::SortAndFilter {
namespace {
int ByHero(const HeroCardData& a, const HeroCardData& b) {
  if (int order = a.unit && b.unit ? Order(a.unit->id, b.unit->id) : 0) return order;
  return a.card && b.card ? Order(a.card->id, b.card->id) : 0;
}
}  // namespace

void GetSortList(std::vector<HeroCardData>& rows, std::string_view key, std::string_view ckey, SortType direction) {
  const TypeInfo& type = TypeOf<HeroCardData>();
  const bool byValue = ckey == "ATK" || ckey == "DEF" || ckey == "HP";
  auto value = [&](const HeroCardData& row) {
    const CardStatusData status = CardStatus::GetStatus(row.card, CardStatus::GetNowLv(row.userCard));
    return ckey == "ATK" ? status.atk : ckey == "DEF" ? status.def : status.hp;
  };
  auto yomi = [](const HeroCardData& row) { return row.unit->yomi_l + row.unit->yomi_f; };
  auto directed = [&](int order) { return direction == SortType::Upper ? order : -order; };

  // Cards without what the list is sorted by come last.
  auto middle = std::stable_partition(rows.begin(), rows.end(), [&](const HeroCardData& row) {
    return ckey == "bloom" || InnerOf(type, &row, key).record;
  });
  std::stable_sort(rows.begin(), middle, [&](const HeroCardData& a, const HeroCardData& b) {
    if (byValue) {
      if (int order = Order(value(a), value(b))) return directed(order) < 0;
      return directed(Order(a.card->id, b.card->id)) < 0;
    }
    int order = 0;
    if (ckey == "bloom")
      order = directed(Order(a.bloom, b.bloom));
    else if (ckey == "yomi_l")
      order = directed(CompareJapanese(yomi(a), yomi(b)));
    else if (const Inner left = InnerOf(type, &a, key), right = InnerOf(type, &b, key);
             const Field* field = left.type->FindField(ckey))
      order = SortCompare(*field, left.record, right.record, direction);
    return (order ? order : ByHero(a, b)) < 0;
  });
}
}  // namespace Utility::SortAndFilter
