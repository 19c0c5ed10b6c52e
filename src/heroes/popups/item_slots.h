#pragma once
#include "cards/hero_road_data.h"

// One item of a price on the screen.
struct ItemSlot {
  HeroRoadData::ItemCost cost;
  int owned = 0;
  Ref<Image> icon;
  Ref<Text> count;
};

// Shows the items with "owned/needed" in the layout for so many kinds: the first has one slot, the second two, and so
// on. For more kinds the last layout grows.
std::vector<ItemSlot> ShowItemSlots(const std::vector<Ref<Object>>& layouts,
                                    const std::vector<HeroRoadData::ItemCost>& items);
