#pragma once
#include "app/engine.h"
#include "net/records/names.h"

namespace EventArea {
// One thing that a charge gives, with the least and the most of it.
struct RewardItemInfo {
  explicit RewardItemInfo(const DB::EventAttractionLevelRewardItem& row);
  RewardItemInfo(int type, int id, int amount, int feverAmount);

  // One more lot of the same thing, drawn with so many chances in 10,000.
  void SetData(int rate, int amount);

  // Loads its small picture.
  void ShowIcon(Ref<Image> image) const;

  // Each thing of those rows once, in the order in which they first come.
  static std::vector<RewardItemInfo> Group(const std::vector<const DB::EventAttractionLevelRewardItem*>& rows);

  // The same for the text of a reply: "type,id,amount[,fever amount]", joined by "|".
  static std::vector<RewardItemInfo> Parse(const std::string& recieve);

  int type = 0, id = 0;
  int amountMin = 0, amountMax = 0;
  int feverAmount = 0;  // what a fever has added
};
}  // namespace EventArea
