#pragma once
#include <map>
#include "battle/sim/units/battle_unit_data.h"
class BattleUnit;

// What the heroes have picked up in the running battle. Kinds are numbers of Utility::Const::ItemType.
class DropItemManager : public Entity {
 public:
  using ItemInfo = BattleUnitData::ItemInfo;

  // Drops by the colour of their box.
  struct Boxes {
    int goldNum = 0, silverNum = 0, copperNum = 0;
  };

  // With a unit the HUD shows the drop's flight from it.
  void AddItem(Ref<BattleUnit> battleUnit, const ItemInfo& item);

  // The kinds of which something has fallen.
  std::vector<int> ItemTypes() const;

  // The amount of one thing; diamonds and kiseki have no id.
  int GetOwnedItemNum(int type, std::uint32_t id) const;

  // One entry for each thing of that kind, in the order in which they first fell, with its whole amount.
  std::vector<ItemInfo> GetOwnedItemNum(int type) const;

  // Every drop but diamonds and kiseki is one box, whatever its amount.
  Boxes GetItemNum() const;

 private:
  std::map<int, std::vector<ItemInfo>> playerItemDict;
};
