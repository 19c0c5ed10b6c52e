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

// ---- records of the development files in resources/Json/, with which a park can be tried without a server ----
struct UserData {
  FIELDS(Gold, ItemList)
  std::int32_t Gold = 0;
  std::vector<ItemInfo> ItemList;
};

// What a guest asks for, and gives.
struct RequestData {
  FIELDS(UnitId, Sentence, Gold, UserEXP, AreaEXP, UpdateTime, RequestItemList, ReceiveItemList)
  std::int32_t UnitId = 0;
  std::string Sentence;
  std::int32_t Gold = 0, UserEXP = 0, AreaEXP = 0, UpdateTime = 0;
  std::vector<ItemInfo> RequestItemList, ReceiveItemList;
};

struct RequestInfo {
  FIELDS(RequestList)
  std::vector<RequestData> RequestList;
};

// One level of an attraction.
struct AttractionData {
  FIELDS(Name, Description, LevelBonusDescription, BoostNeedItemInfo, BoostNeedNum, LevelUpNeedGold,
         LevelUpNeedAreaLevel, LevelUpNeedItemList, GetItemList)
  std::string Name, Description, LevelBonusDescription;
  ItemInfo BoostNeedItemInfo;
  std::int32_t BoostNeedNum = 0, LevelUpNeedGold = 0, LevelUpNeedAreaLevel = 0;
  std::vector<ItemInfo> LevelUpNeedItemList, GetItemList;
};

using TimeAttractionData = AttractionData;

struct NeedItemInfo {
  FIELDS(ItemId, Name, Num)
  std::int32_t ItemId = 0;
  std::string Name;
  std::int32_t Num = 0;
};

// The price of one level.
struct NeedTableList {
  FIELDS(NeedGold, ItemList)
  std::int32_t NeedGold = 0;
  std::vector<NeedItemInfo> ItemList;
};

struct NeedLevelUpTable {
  FIELDS(tableList)
  std::vector<NeedTableList> tableList;
};

// The stock of one level.
struct TableList {
  FIELDS(ItemList)
  std::vector<ItemInfo> ItemList;
};

struct TimeAttractionItemList {
  FIELDS(tableList)
  std::vector<TableList> tableList;
};

namespace Common::Wait {
inline constexpr int WaitFrame = 10;
}
