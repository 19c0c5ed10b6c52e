// The order of cards in lists.
#include <algorithm>

#include "cards/card_status.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "cards/sort/user_card_sort_and_filter.h"
#include "net/api_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/sort_and_filter.h"

std::vector<DB::UserCard*> SortUtility::GetUserCardList(HeroCardSortType type, TableDataSortingOrder order,
                                                        std::int64_t filter) {
  auto cards = SortTableData<DB::UserCard>(UserCardSortAndFilter(type), order, filter);
  std::erase_if(cards, [me = APIManager::UserId()](const DB::UserCard* card) { return card->user_id != me; });
  return cards;
}

namespace Utility::SortAndFilter {
namespace {
// A row with what it is sorted by, which is worked out once.
struct Ranked {
  HeroCardData row;
  std::int64_t number = 0;
  std::string text;
};

bool IsStat(std::string_view ckey) { return ckey == "HP" || ckey == "ATK" || ckey == "DEF"; }

// None: the row lacks the record that the list is sorted by.
std::optional<Ranked> Rank(const HeroCardData& row, std::string_view key, std::string_view ckey) {
  if (ckey == "bloom") return Ranked{row, row.bloom, {}};
  const Inner inner = InnerOf(TypeOf<HeroCardData>(), &row, key);
  if (!inner.record) return std::nullopt;
  if (ckey == "yomi_l") return Ranked{row, 0, row.unit->yomi_l + row.unit->yomi_f};
  if (IsStat(ckey)) {
    const CardStatusData status = CardStatus::GetStatus(row.card, CardStatus::GetNowLv(row.userCard));
    return Ranked{row, ckey == "HP" ? status.hp : ckey == "ATK" ? status.atk : status.def, {}};
  }
  const Field* field = inner.type->FindField(ckey);
  if (!field) return Ranked{row, 0, {}};
  const void* value = static_cast<const char*>(inner.record) + field->offset;
  if (field->value->kind == Kind::Int) return Ranked{row, IntValue(*field->value, value), {}};
  return Ranked{row, 0, PrintValue(*field->value, value)};
}
}  // namespace

void GetSortList(std::vector<HeroCardData>& rows, std::string_view key, std::string_view ckey, SortType direction) {
  std::vector<Ranked> ranked;
  std::vector<HeroCardData> last;
  for (const HeroCardData& row : rows) {
    if (auto rank = Rank(row, key, ckey))
      ranked.push_back(std::move(*rank));
    else
      last.push_back(row);
  }
  const auto tieBreak = IsStat(ckey) ? SortCardIdCompare<HeroCardData> : SortHeroIdCompare<HeroCardData>;
  std::ranges::sort(ranked, [&](const Ranked& a, const Ranked& b) {
    const int order = a.text == b.text ? Order(a.number, b.number) : CompareJapanese(a.text, b.text);
    if (order == 0) return tieBreak(a.row, b.row, direction) < 0;
    return direction == SortType::Upper ? order < 0 : order > 0;
  });
  rows.clear();
  for (const Ranked& rank : ranked) rows.push_back(rank.row);
  rows.insert(rows.end(), last.begin(), last.end());
}
}  // namespace Utility::SortAndFilter
