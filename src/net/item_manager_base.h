#pragma once
#include <algorithm>
#include <map>
#include "app/singleton.h"

// Things that a manager holds in memory, with a limit for each kind. TData describes a kind.
template <class TClass, class TData>
class ItemManagerBase : public Singleton<TClass> {
 public:
  virtual int GetOwnedItemNum(std::uint32_t item) const {
    auto held = playerItemDict.find(item);
    return held == playerItemDict.end() ? 0 : held->second;
  }

  // The new count; num below 0 takes away, leftNum did not fit.
  virtual int AddItem(std::uint32_t item, int num, int& leftNum) {
    leftNum = 0;
    int count = calcAddItem(item, num, leftNum);
    if (num < 1 && !playerItemDict.contains(item)) return 0;
    if (num < 1 && count == 0)
      playerItemDict.erase(item);
    else
      playerItemDict[item] = count;
    return count;
  }

  // -1: no limit.
  virtual int GetMaxCapacity(std::uint32_t) const { return -1; }

  TData GetItemData(std::uint32_t item) const {
    auto found = ItemDataDict.find(item);
    return found == ItemDataDict.end() ? TData() : found->second;
  }

  int calcAddItem(std::uint32_t item, int num, int& leftNum) const {
    int total = GetOwnedItemNum(item) + num, most = GetMaxCapacity(item);
    int count = num < 1 ? std::max(total, 0) : most < 0 ? total : std::min(total, most);
    leftNum = num < 1 ? 0 : total - count;
    return count;
  }

 protected:
  std::map<std::uint32_t, TData> ItemDataDict;
  std::map<std::uint32_t, int> playerItemDict;
};
