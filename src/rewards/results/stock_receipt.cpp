#include "rewards/results/stock_receipt.h"

#include <fmt/format.h>
#include <algorithm>

#include "net/records/park.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "park/area/common_area_scene.h"

std::vector<Utility::BaseItemData> StockReceipt::Things(const API::StockResult& result) {
  std::vector<Utility::BaseItemData> things;
  for (int id : result.recieved_time_attraction_stock_item_id_arr) {
    const auto* row = TableManager<DB::TimeAttractionStockItemTable>::Get(id);
    auto thing =
        row ? Utility::ItemManager::GetItem(Utility::Const::ItemType(row->prize_type), row->prize_id, row->prize_num)
            : std::nullopt;
    if (!thing) {
      Log::Error(fmt::format("no stock item {}", id));
      continue;
    }
    // Most of what a stall has made is the same.
    const auto listed = std::ranges::find_if(
        things, [&thing](auto& other) { return other.Type == thing->Type && other.PK == thing->PK; });
    if (listed == things.end())
      things.push_back(*thing);
    else
      listed->Num += thing->Num;
  }
  return things;
}

std::string StockReceipt::Sentence(const CommonAreaScene& area, bool coloured) {
  const TimeAttractionInfo& attraction = area.TimeAttractionInfo().at(area.CurrentTimeAttractionIndex);
  std::string name = attraction.GetName();
  if (coloured) name = fmt::format("<color={}>{}</color>", TeamInfo::GetColorCode(attraction.TeamType), name);
  return name + "の\nストックアイテムを受け取りました";
}
