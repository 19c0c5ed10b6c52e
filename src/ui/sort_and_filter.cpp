#include "ui/sort_and_filter.h"

#include <algorithm>

// ---- rows of the data store -----------------------------------------------------------------------------------------
void DBRecordSortAndFilter::addFilterGroup(int firstBit, int lastBit) {
  auto& group = filterGroup.emplace_back();
  for (int bit = firstBit; bit <= lastBit; ++bit) group.push_back(std::int64_t(std::uint64_t(1) << bit));
}

bool DBRecordSortAndFilter::Filter(const DB::Record& row, std::int64_t bits) const {
  return std::all_of(filterGroup.begin(), filterGroup.end(), [&](auto& group) {
    return std::any_of(group.begin(), group.end(),
                       [&](std::int64_t bit) { return (bits & bit) != 0 && filter(row, bit); });
  });
}

bool DBRecordSortAndFilter::filter(const DB::Record&, std::int64_t) const { return true; }

int DBRecordSortAndFilter::Compare(const DB::Record& a, const DB::Record& b) const {
  const Field* id = recordType_ ? recordType_->FindField("id") : nullptr;
  if (!id) return 0;
  const auto text = [id](const DB::Record& row) {
    return PrintValue(*id->value, reinterpret_cast<const char*>(&row) + id->offset);
  };
  return CompareJapanese(text(a), text(b));
}

// ---- lists of any records -------------------------------------------------------------------------------------------
namespace Utility::SortAndFilter {
namespace {
const void* At(const void* record, const Field& field) { return static_cast<const char*>(record) + field.offset; }

bool Equals(const Field& field, const void* row, const Argument& wanted) {
  if (field.value->kind == Kind::Text) return *static_cast<const std::string*>(At(row, field)) == wanted.text;
  return field.value->kind == Kind::Int && IntValue(*field.value, At(row, field)) == std::int64_t(NumberOf(wanted));
}
}  // namespace

int SortCompare(const Field& field, const void* a, const void* b, SortType direction) {
  if (direction == SortType::Downer) std::swap(a, b);
  a = At(a, field);
  b = At(b, field);
  switch (field.value->kind) {
    case Kind::Bool:
    case Kind::Int:
    case Kind::Enum: return Order(IntValue(*field.value, a), IntValue(*field.value, b));
    case Kind::Text: return CompareJapanese(*static_cast<const std::string*>(a), *static_cast<const std::string*>(b));
    case Kind::Value:
      return field.value == &valueType<DateTime>
                 ? Order(static_cast<const DateTime*>(a)->ticks, static_cast<const DateTime*>(b)->ticks)
                 : 0;
    default: return 0;
  }
}

Inner InnerOf(const TypeInfo& type, const void* row, std::string_view key) {
  const Field* field = type.FindField(key);
  if (!field) return {};
  if (field->value->kind == Kind::Record) return {&field->value->type(), At(row, *field)};
  if (field->value->kind == Kind::Pointer)
    return {&field->value->type(), *static_cast<const void* const*>(At(row, *field))};
  return {};
}

void SortAny(const TypeInfo& type, std::vector<void*>& rows, std::string_view key, SortType direction) {
  const Field* field = type.FindField(key);
  if (!field) return Log::Error("cannot sort " + type.name + " by " + std::string(key));
  std::stable_sort(rows.begin(), rows.end(),
                   [&](void* a, void* b) { return SortCompare(*field, a, b, direction) < 0; });
}

bool FilterAny(const TypeInfo& type, const void* row, const Conditions& conditions) {
  return std::ranges::any_of(conditions, [&](const FilterKeyCompare& condition) {
    const Field* field = type.FindField(condition.key);
    return field && Equals(*field, row, condition.compare);
  });
}

bool FilterClassAny(const TypeInfo& type, const void* row, const Conditions& conditions) {
  for (const FilterKeyCompare& condition : conditions) {
    const Inner inner = InnerOf(type, row, condition.key);
    const Field* field = inner.record ? inner.type->FindField(condition.ckey) : nullptr;
    if (!field) return false;
    if (Equals(*field, inner.record, condition.compare)) return true;
  }
  return false;
}
}  // namespace Utility::SortAndFilter
