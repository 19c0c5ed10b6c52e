#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// The icon of a thing that a stage may drop.
class StageItemInfo : public Component {
 public:
  FIELDS(ItemImage)

  void Initialize(const DB::QuestPrize& questPrize);
  void OnItemBtnClicked();

 private:
  Ref<Image> ItemImage;
  std::int64_t questPrizeID = 0;
};

// What that thing is, and how many the player has.
class StageItemInfoUI : public Component {
 public:
  FIELDS(ItemImage, ItemName, ItemInfo, HoldNumText)

  void Initialize(std::int64_t questPrizeID);
  void OnCloseBtnClicked();

 private:
  Ref<Image> ItemImage;
  Ref<Text> ItemName, ItemInfo, HoldNumText;
};
