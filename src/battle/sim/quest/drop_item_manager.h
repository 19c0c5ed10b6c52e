#pragma once
#include "battle/sim/units/battle_unit.h"

// What the heroes have picked up.
class DropItemManager : public Entity {
 public:
  // With a unit the HUD shows its flight.
  void AddItem(Ref<BattleUnit>, const BattleUnitData::ItemInfo&);

  std::vector<BattleUnitData::ItemInfo> GetItems(int itemType) const;
};
