#include "ui/sort_and_filter.h"

#include <algorithm>

#include "cards/card_status.h"
#include "cards/hero_card_sort_filter_data.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "rewards/preset_box_sort_and_filter.h"

// ---- rows of the data store -----------------------------------------------------------------------------------------
void DBRecordSortAndFilter::addFilterGroup(int firstBit, int lastBit) {
  auto& group = filterGroup.emplace_back();
  for (int bit = firstBit; bit <= lastBit; ++bit) group.push_back(std::int64_t(std::uint64_t(1) << bit));
}
bool DBRecordSortAndFilter::Filter(const DB::Record& row, std::int64_t bits) const {
  return std::all_of(filterGroup.begin(), filterGroup.end(), [&](auto& group) {
    return std::any_of(group.begin(), group.end(), [&](std::int64_t bit) { return (bits & bit) != 0 && filter(row, bit); });
  });
}
bool DBRecordSortAndFilter::filter(const DB::Record&, std::int64_t) const { return true; }

namespace {
// The sorters are shared and keep what was last set on them.
UserCardSortAndFilter& CardSorter() {
  static UserCardSortAndFilter sorter(HeroCardSortType::LV);
  return sorter;
}
PresetBoxSortAndFilter& PresentSorter() {
  static PresetBoxSortAndFilter sorter;
  return sorter;
}

template <class T> std::vector<T*> SortTableData(const DBRecordSortAndFilter& sorter, TableDataSortingOrder order, std::int64_t bits) {
  std::vector<T*> rows;
  for (T& row : TableManager<T>::GetData())
    if (sorter.Filter(row, bits)) rows.push_back(&row);
  const int sign = order == TableDataSortingOrder::DESCEND ? -1 : 1;
  std::stable_sort(rows.begin(), rows.end(), [&](T* a, T* b) { return sign * sorter.Compare(*a, *b) < 0; });
  return rows;
}
}  // namespace

std::vector<DB::UserCard*> SortUtility::GetUserCardList(HeroCardSortType type, TableDataSortingOrder order, std::int64_t filter) {
  CardSorter().SetSortType(type);
  return SortTableData<DB::UserCard>(CardSorter(), order, filter);
}
std::vector<DB::UserPresentBox*> SortUtility::GetPresentBoxList(int presentType, TableDataSortingOrder order, std::int64_t filter) {
  PresentSorter().SePresentType(PresentDataManager::PresentType(presentType));
  return SortTableData<DB::UserPresentBox>(PresentSorter(), order, filter);
}

// ---- lists of any records -------------------------------------------------------------------------------------------
namespace Utility::SortAndFilter {
namespace {
const void* At(const void* record, const Field& field) { return static_cast<const char*>(record) + field.offset; }
template <class T> int Order(const T& a, const T& b) { return a < b ? -1 : b < a ? 1 : 0; }

int SortCompare(const Field& field, const void* a, const void* b, SortType direction) {
  if (direction == SortType::Downer) std::swap(a, b);
  a = At(a, field);
  b = At(b, field);
  switch (field.value->kind) {
    case Kind::Bool: case Kind::Int: case Kind::Enum: return Order(IntValue(*field.value, a), IntValue(*field.value, b));
    case Kind::Text: return CompareJapanese(*static_cast<const std::string*>(a), *static_cast<const std::string*>(b));
    case Kind::Value: return field.value == &valueType<DateTime> ? Order(static_cast<const DateTime*>(a)->ticks, static_cast<const DateTime*>(b)->ticks) : 0;
    default: return 0;
  }
}

// The record behind a field that is a record itself or points to one; null when it is empty.
struct Inner {
  const TypeInfo* type = nullptr;
  const void* record = nullptr;
};
Inner InnerOf(const TypeInfo& type, const void* row, std::string_view key) {
  const Field* field = type.FindField(key);
  if (!field) return {};
  if (field->value->kind == Kind::Record) return {&field->value->type(), At(row, *field)};
  if (field->value->kind == Kind::Pointer) return {&field->value->type(), *static_cast<const void* const*>(At(row, *field))};
  return {};
}

bool Equals(const TypeInfo& type, const void* row, std::string_view key, const Argument& wanted) {
  const Field* field = type.FindField(key);
  if (!field) return false;
  if (field->value->kind == Kind::Text) return *static_cast<const std::string*>(At(row, *field)) == wanted.text;
  return field->value->kind == Kind::Int && IntValue(*field->value, At(row, *field)) == std::int64_t(NumberOf(wanted));
}

int ByHero(const HeroCardData& a, const HeroCardData& b) {
  if (int order = a.unit && b.unit ? Order(a.unit->id, b.unit->id) : 0) return order;
  return a.card && b.card ? Order(a.card->id, b.card->id) : 0;
}
}  // namespace

void SortAny(const TypeInfo& type, std::vector<void*>& rows, std::string_view key, SortType direction) {
  const Field* field = type.FindField(key);
  if (!field) return Log::Error("cannot sort " + type.name + " by " + std::string(key));
  std::stable_sort(rows.begin(), rows.end(), [&](void* a, void* b) { return SortCompare(*field, a, b, direction) < 0; });
}

bool FilterAny(const TypeInfo& type, const void* row, const FilterKeyCompare& condition) {
  if (condition.ckey.empty()) return Equals(type, row, condition.key, condition.compare);
  const Inner inner = InnerOf(type, row, condition.key);
  return inner.record && Equals(*inner.type, inner.record, condition.ckey, condition.compare);
}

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
  auto middle = std::stable_partition(rows.begin(), rows.end(), [&](const HeroCardData& row) { return ckey == "bloom" || InnerOf(type, &row, key).record; });
  std::stable_sort(rows.begin(), middle, [&](const HeroCardData& a, const HeroCardData& b) {
    if (byValue) {
      if (int order = Order(value(a), value(b))) return directed(order) < 0;
      return directed(Order(a.card->id, b.card->id)) < 0;
    }
    int order = 0;
    if (ckey == "bloom") order = directed(Order(a.bloom, b.bloom));
    else if (ckey == "yomi_l") order = directed(CompareJapanese(yomi(a), yomi(b)));
    else if (const Inner left = InnerOf(type, &a, key), right = InnerOf(type, &b, key); const Field* field = left.type->FindField(ckey))
      order = SortCompare(*field, left.record, right.record, direction);
    return (order ? order : ByHero(a, b)) < 0;
  });
}
}  // namespace Utility::SortAndFilter
