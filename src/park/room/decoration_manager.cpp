#include "park/room/decoration_manager.h"

#include <algorithm>

#include "net/own_rows.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "park/room/deco_decoration_data.h"

namespace {
using Main = DecorationMainType;
using Sub = DecorationSubType;
using Selector = DecorationManager::UserDecorationType;

constexpr int kFloorType = 1;

struct Category {
  Sub sub;
  std::optional<Main> main;
  const char* name;
  const char* model;
};

// A category's place here is its bit in a mask.
constexpr Category kCategories[] = {
    {Sub::NEW, {}, "NEW", "DecoM00001Floor"},
    {Sub::DESK, Main::FURNITURE, "机", "DecoM00001Floor"},
    {Sub::CHAIR, Main::FURNITURE, "椅子", "DecoM00002Floor"},
    {Sub::STORAGE, Main::FURNITURE, "収納", "DecoM00004Floor"},
    {Sub::LIGHT, Main::FURNITURE, "照明", "DecoM00009Floor"},
    {Sub::FURNITURE_OTHERS, Main::FURNITURE, "その他", "DecoM00011Floor"},
    {Sub::GOODS, Main::INTERIOR, "雑貨", "DecoM00013Floor"},
    {Sub::PLANT, Main::INTERIOR, "植物", "DecoM00012Floor"},
    {Sub::SCREEN, Main::INTERIOR, "衝立", "DecoM00010Floor"},
    {Sub::INTERIOR_OTHERS, Main::INTERIOR, "その他", "DecoM00013Floor"},
    {Sub::FLOOR, Main::THEME, "床", "DecoM00003Floor"},
    {Sub::PAPER, Main::THEME, "壁紙", "DecoM00014Wall"},
    {Sub::THEME_OTHERS, Main::THEME, "その他", "DecoM00014Wall"},
    {Sub::POSTER, Main::INTERIOR, "", "DecoM00001Floor"},
};

Category CategoryOf(Sub sub) {
  const auto* found = std::ranges::find(kCategories, sub, &Category::sub);
  return found != std::end(kCategories) ? *found : Category{sub, {}, "", "DecoM00001Floor"};
}

template <class Test>
std::uint64_t MaskOf(Test belongs) {
  std::uint64_t mask = 0;
  for (std::size_t bit = 0; bit < std::size(kCategories); ++bit)
    if (belongs(kCategories[bit])) mask |= std::uint64_t(1) << bit;
  return mask;
}

DecorationData RecordOf(const DB::Decoration& row) {
  return {.DecorationID = std::uint32_t(row.id),
          .DecorationName = row.name,
          .DecorationInfo = row.detail,
          .MainType = Main(row.l_category),
          .Type = Sub(row.m_category),
          .AmountLimit = row.amount_limit,
          .DecorationWidth = row.width,
          .DecorationHeight = row.height,
          .CanPlaceFloor = row.type == kFloorType,
          .PrefabName = CategoryOf(Sub(row.m_category)).model};
}

std::vector<DB::UserDecoration*> Owned(std::int64_t decoration, Selector which) {
  return OwnRows<DB::UserDecoration>([=](const DB::UserDecoration& row) {
    using State = Deco::DecorationData::EnumState;
    const State state = State(row.status);
    return row.decoration_id == decoration &&
           (which == Selector::ALL || (which == Selector::PLACE && state == State::PUTON) ||
            (which == Selector::NO_PLACE && state == State::STOCK));
  });
}
}  // namespace

std::string DecorationData::GetMainTypeString() const {
  constexpr const char* names[] = {"NEW", "家具", "インテリア", "テーマ", "その他"};
  return MainType >= Main::NEW && MainType <= Main::Others ? names[int(MainType) - int(Main::NEW)] : "";
}

std::string DecorationData::GetSubTypeString() const { return CategoryOf(Type).name; }

// Pieces that new master data have brought are added, so that the shop knows them without a restart.
const std::deque<DecorationData>& DecorationManager::Records() const {
  const auto table = TableManager<DB::Decoration>::GetData();
  if (std::ssize(DecorationDataDict) >= table.size()) return DecorationDataDict;
  for (const DB::Decoration& row : table)
    if (!std::ranges::count(DecorationDataDict, std::uint32_t(row.id), &DecorationData::DecorationID))
      DecorationDataDict.push_back(RecordOf(row));
  return DecorationDataDict;
}

const DecorationData* DecorationManager::GetDecorationData(std::int64_t decoration) const {
  const auto& records = Records();
  const auto found = std::ranges::find(records, decoration, &DecorationData::DecorationID);
  return found != records.end() ? &*found : nullptr;
}

std::vector<const DecorationData*> DecorationManager::GetDocrationListBySorting(ItemSortingOrder order,
                                                                                std::uint64_t mask) const {
  std::vector<const DecorationData*> list;
  for (const DecorationData& piece : Records())
    if (GetDeocorationTypeMask(std::vector{piece.Type}) & mask) list.push_back(&piece);
  if (order == ItemSortingOrder::ASCEND) std::ranges::sort(list, std::less(), &DecorationData::DecorationID);
  if (order == ItemSortingOrder::DESCEND) std::ranges::sort(list, std::greater(), &DecorationData::DecorationID);
  return list;
}

std::uint64_t DecorationManager::GetDeocorationTypeMask(const std::vector<Sub>& subs) {
  return MaskOf([&subs](const Category& category) { return std::ranges::count(subs, category.sub) > 0; });
}

std::uint64_t DecorationManager::GetDeocorationTypeMask(Main main) {
  return MaskOf([main](const Category& category) { return category.main == main; });
}

int DecorationManager::GetOwnedItemNum(std::int64_t decoration) const {
  return int(Owned(decoration, Selector::ALL).size());
}

int DecorationManager::GetOwnedNoInstallationItemNum(std::int64_t decoration) const {
  return int(Owned(decoration, Selector::NO_PLACE).size());
}

std::int64_t DecorationManager::GetUserDecorationID(std::int64_t decoration, Selector which) const {
  const auto owned = Owned(decoration, which);
  return owned.empty() ? 0 : owned.front()->id;
}

DB::UserDecoration* DecorationManager::GetUserDecoration(std::int64_t owned) const {
  return TableManager<DB::UserDecoration>::Get(owned);
}

int DecorationManager::GetMaxCapacity(std::int64_t decoration) const {
  const DecorationData* piece = GetDecorationData(decoration);
  return piece ? piece->AmountLimit : 0;
}
