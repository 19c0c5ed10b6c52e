#include "battle/sim/quest/drop_item_manager.h"
#include <algorithm>
#include "app/const.h"
#include "battle/sim/battle_manager.h"

namespace {
constexpr int Gold = 1, Silver = 2;  // ItemInfo::Rank

bool IsCurrency(int type) { return type < int(Utility::Const::ItemType::ITEM); }
}  // namespace

void DropItemManager::AddItem(Ref<BattleUnit> battleUnit, const ItemInfo& item) {
  playerItemDict[item.ItemType].push_back(item);
  if (battleUnit)
    BattleManager::instance()->SendBattleCallback(BattleOperation::GET_DROP_ITEM, battleUnit, {.item = &item});
}

std::vector<int> DropItemManager::ItemTypes() const {
  std::vector<int> types;
  for (const auto& [type, items] : playerItemDict) types.push_back(type);
  return types;
}

int DropItemManager::GetOwnedItemNum(int type, std::uint32_t id) const {
  int amount = 0;
  for (const ItemInfo& item : GetOwnedItemNum(type))
    if (IsCurrency(type) || item.ItemID == id) amount += item.ItemNum;
  return amount;
}

std::vector<DropItemManager::ItemInfo> DropItemManager::GetOwnedItemNum(int type) const {
  std::vector<ItemInfo> sums;
  const auto found = playerItemDict.find(type);
  if (found == playerItemDict.end()) return sums;
  for (const ItemInfo& item : found->second) {
    const auto sum = std::ranges::find(sums, item.ItemID, &ItemInfo::ItemID);
    if (sum == sums.end())
      sums.push_back({.ItemID = item.ItemID, .ItemNum = item.ItemNum, .ItemType = type});
    else
      sum->ItemNum += item.ItemNum;
  }
  return sums;
}

DropItemManager::Boxes DropItemManager::GetItemNum() const {
  Boxes boxes;
  for (const auto& [type, items] : playerItemDict) {
    if (IsCurrency(type)) continue;
    for (const ItemInfo& item : items) {
      if (item.Rank == Gold)
        ++boxes.goldNum;
      else if (item.Rank == Silver)
        ++boxes.silverNum;
      else
        ++boxes.copperNum;
    }
  }
  return boxes;
}
