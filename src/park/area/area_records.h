#pragma once
// Small records that the screens of the areas pass around.
#include "app/engine.h"

namespace Common {
// The `value` of a request for a hero show.
struct WorkValue {
  FIELDS(id, count, value)
  std::int32_t id = 0;  // the team
  std::int32_t count = 0;
  std::int32_t value = 0;  // the difficulty
};

// The `value` of a request for things.
struct JsonToItemData {
  FIELDS(id, count)
  std::int32_t id = 0, count = 0;
};
}  // namespace Common

// One line of a list of items.
struct ItemInfo {
  FIELDS(ItemType, ItemId, Name, Num, NeedNum)
  std::int32_t ItemType = 0, ItemId = 0;
  std::string Name;
  std::int32_t Num = -1;      // owned or given; -1: no such count
  std::int32_t NeedNum = -1;  // needed; -1 likewise
};
