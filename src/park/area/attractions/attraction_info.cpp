#include "park/area/attractions/attraction_info.h"

#include <fmt/format.h>
#include <algorithm>
#include <limits>

#include "app/time_info.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "park/area/area_look.h"
#include "ui/change_text.h"

REGISTER(AttractionInfoBase, void)
REGISTER(AttractionInfo, AttractionInfoBase)
REGISTER(TimeAttractionInfo, AttractionInfoBase)

namespace {
namespace ItemManager = Utility::ItemManager;
using Utility::Const::ItemType;

constexpr int kBoosting = 2;  // DB::UserAttraction::status
constexpr TimeSpan kNothingPending{std::numeric_limits<std::int64_t>::min()};

int HeldKiseki() { return ItemManager::GetNum(ItemType::KISEKI, ItemManager::KisekiID); }

ItemInfo Line(int type, int id, int num = -1, int needNum = -1) {
  ItemInfo line;
  line.ItemType = type;
  line.ItemId = id;
  line.Num = num;
  line.NeedNum = needNum;
  return line;
}

void AddOnce(std::vector<ItemInfo>& lines, ItemInfo line) {
  if (std::ranges::count(lines, line.ItemId, &ItemInfo::ItemId) == 0) lines.push_back(std::move(line));
}

std::vector<DB::UserTimeAttractionStock*> StockOf(int attraction) {
  return OwnRows<DB::UserTimeAttractionStock>([attraction](auto& row) { return row.time_attraction_id == attraction; });
}
}  // namespace

// ---- both kinds -----------------------------------------------------------------------------------------------------
template <class Master, class Row>
void AttractionInfoBase::Read(int id, std::int32_t Row::* attraction, ::TeamType team, int ofArea) {
  TeamType = team;
  areaPk = ofArea;
  area.UpdateInfo(team, ofArea);
  if (const Master* master = TableManager<Master>::Get(id)) {
    name = master->name;
    detail = master->detail;
  }
  for (const Row& row : TableManager<Row>::GetData()) {
    if (row.*attraction != id) continue;
    std::vector<ItemInfo> materials{
        Line(row.consume_material_type1, row.consume_material_id1, 0, row.consume_material_amount1),
        Line(row.consume_material_type2, row.consume_material_id2, 0, row.consume_material_amount2),
        Line(row.consume_material_type3, row.consume_material_id3, 0, row.consume_material_amount3)};
    std::erase_if(materials, [](const ItemInfo& slot) { return slot.ItemId == 0; });
    levelPkList.push_back(int(row.id));
    levels.push_back({row.image_id, row.bonus_detail, row.consume_kiseki, std::move(materials)});
  }
  MaxLevel = int(levels.size());
  Level = std::clamp(Level, 1, std::max(1, MaxLevel));
  ImagePath = Terms().image;
}

const AttractionInfoBase::LevelTerms& AttractionInfoBase::Terms() const {
  static const LevelTerms none;
  return Level >= 1 && Level <= std::ssize(levels) ? levels[std::size_t(Level - 1)] : none;
}

std::string AttractionInfoBase::GetBonusDetail(int i) const {
  if (i < 0 || i >= std::ssize(levels)) return "";
  const std::string& bonus = levels[std::size_t(i)].bonus;
  return i < Level ? bonus : AreaLook::Coloured(AreaLook::kNotReached, bonus);
}

std::vector<ItemInfo> AttractionInfoBase::GetItemListForLvUp() {
  std::vector<ItemInfo> lines = Terms().materials;
  for (ItemInfo& line : lines) line.Num = ItemManager::GetNum(ItemType::ITEM, line.ItemId);
  enoughItem = std::ranges::all_of(lines, [](const ItemInfo& line) { return line.Num >= line.NeedNum; });
  return lines;
}

std::string AttractionInfoBase::GetDetailForLvUp() const {
  const std::string text = fmt::format("エリアLv {}以上", Level + 1);
  return EnoughKey() ? text : AreaLook::Coloured(AreaLook::kShort, text);
}

bool AttractionInfoBase::EnoughKey() const {
  return area.GetAreaLevel() > Level || area.GetNextAreaMaxExp() == AreaInfo::kBeyondTop;
}

int AttractionInfoBase::GetKisekiForLvUp() const { return Terms().kiseki; }

bool AttractionInfoBase::EnoughKiseki() const { return HeldKiseki() >= GetKisekiForLvUp(); }

std::string AttractionInfoBase::GetHoldKiseki() const {
  const int held = HeldKiseki();
  return EnoughKiseki() ? ChangeText(held, held - GetKisekiForLvUp())
                        : AreaLook::Coloured(AreaLook::kShort, std::to_string(held));
}

AttractionInfoBase::LvUpCheck AttractionInfoBase::CanLvUp() const {
  if (busy) return kBusy;
  if (!EnoughKiseki()) return kKisekiShort;
  if (!enoughItem) return kMaterialsShort;
  return EnoughKey() ? kPossible : kAreaTooLow;
}

std::vector<ItemInfo> AttractionInfoBase::GetBoostResultItem(const std::optional<API::BoostResult>& result,
                                                             Utility::ClientAPI::BoostType boostType) {
  using namespace Utility::ClientAPI;
  std::vector<ItemInfo> lines;
  if (!result) return lines;
  for (const int id : result->user_item_arr) {
    const auto* row = TableManager<DB::AttractionBoostItemTable>::Get(id);
    if (!row) continue;
    const bool raised = boostType != BoostType::Invalide;
    const int amount = raised ? BoostRateResult(BoostParentObject::Attraction, row->prize_amount) : row->prize_amount;
    lines.push_back(Line(row->prize_type, row->prize_id, amount));
  }
  return lines;
}

// ---- the main attraction --------------------------------------------------------------------------------------------
AttractionInfo::AttractionInfo(int attractionId, ::TeamType team, int ofArea) : AttractionId(attractionId) {
  if (const auto* own =
          TableManager<DB::UserAttraction>::Get(fmt::format("{}_{}", APIManager::userId(), attractionId))) {
    Level = own->level;
    busy = own->status == kBoosting;
    boostDate = own->boost_done_date;
  }
  Read<DB::Attraction>(attractionId, &DB::AttractionLevelTable::attraction_id, team, ofArea);
}

MainAttractionState AttractionInfo::GetState() const {
  if (!busy) return MainAttractionState::Default;
  return GetBoostRemainingTime() > TimeSpan{} ? MainAttractionState::Boost : MainAttractionState::Complete;
}

TimeSpan AttractionInfo::GetBoostRemainingTime() const { return boostDate - TimeInfo::NowData(); }

int AttractionInfo::GetNeedDiaForBoost() const {
  if (levelPkList.empty()) return 0;
  const auto* row = TableManager<DB::AttractionLevelTable>::Get(levelPkList.at(std::size_t(Level - 1)));
  return row ? row->ticket_num : 0;
}

bool AttractionInfo::CanBoost() const {
  return ItemManager::GetNum(ItemType::ITEM, ItemManager::TicketID) >= GetNeedDiaForBoost();
}

bool AttractionInfo::CanShort() const { return ItemManager::GetNum(ItemType::DIA) > 0; }

std::vector<ItemInfo> AttractionInfo::GetItemList() const {
  std::vector<ItemInfo> lines;
  for (const auto& row : TableManager<DB::AttractionBoostItemTable>::GetData())
    if (row.level_range_min <= Level && Level <= row.level_range_max && (row.area_id == 0 || row.area_id == areaPk))
      AddOnce(lines, Line(row.prize_type, row.prize_id, row.prize_amount));
  return lines;
}

// ---- time attractions -----------------------------------------------------------------------------------------------
TimeAttractionInfo::TimeAttractionInfo(int timeAttractionId, ::TeamType team, int ofArea)
    : TimeAttractionId(timeAttractionId),
      timeAttractionPK(fmt::format("{}_{}", APIManager::userId(), timeAttractionId)) {
  if (const auto* own = TableManager<DB::UserTimeAttraction>::Get(timeAttractionPK)) Level = own->level;
  Read<DB::TimeAttraction>(timeAttractionId, &DB::TimeAttractionLevelTable::time_attraction_id, team, ofArea);
  Log::Debug(ImagePath);
}

TimeAttractionState TimeAttractionInfo::GetState() const {
  return GetStockNum() > 0 ? TimeAttractionState::Receive : TimeAttractionState::Default;
}

int TimeAttractionInfo::GetStockNum() const {
  const DateTime now = TimeInfo::NowData();
  return int(
      std::ranges::count_if(StockOf(TimeAttractionId), [now](auto* row) { return row->stock_done_date <= now; }));
}

std::vector<TimeSpan> TimeAttractionInfo::PendingTimes() const {
  const DateTime now = TimeInfo::NowData();
  std::vector<TimeSpan> times;
  for (const auto* row : StockOf(TimeAttractionId))
    if (row->stock_done_date > now) times.push_back(row->stock_done_date - now);
  std::ranges::sort(times);
  return times;
}

double TimeAttractionInfo::CheckStockNum() {
  StockNum = GetStockNum();
  busy = StockNum > 0;
  return std::max(0., GetNextStockRemainingTime().TotalSeconds());
}

TimeSpan TimeAttractionInfo::GetNextStockRemainingTime() const {
  const auto times = PendingTimes();
  return times.empty() ? kNothingPending : times.front();
}

TimeSpan TimeAttractionInfo::GeStocktRemainingTime() const {
  const auto times = PendingTimes();
  return times.empty() ? kNothingPending : times.back();
}

int TimeAttractionInfo::GetStockLimitNum() const {
  const auto* own = TableManager<DB::UserTimeAttraction>::Get(timeAttractionPK);
  return own ? own->today_stock_charge_count : 0;
}

std::vector<ItemInfo> TimeAttractionInfo::GetItemList() const {
  std::vector<ItemInfo> lines;
  for (const auto& row : TableManager<DB::TimeAttractionStockItemTable>::GetData())
    if (row.time_attraction_id == TimeAttractionId && row.level_min <= Level && Level <= row.level_max)
      AddOnce(lines, Line(row.prize_type, row.prize_id));
  return lines;
}

std::string TimeAttractionInfo::GetStockDetail(int i) const {
  const auto& ids = stockResult.recieved_time_attraction_stock_item_id_arr;
  if (i < 0 || i >= std::ssize(ids)) return "";
  const auto* row = TableManager<DB::TimeAttractionStockItemTable>::Get(ids[std::size_t(i)]);
  const auto thing = row ? ItemManager::GetItem(ItemType(row->prize_type), row->prize_id) : std::nullopt;
  return thing ? fmt::format("・{}×{}", thing->Name, row->prize_num) : "";
}
