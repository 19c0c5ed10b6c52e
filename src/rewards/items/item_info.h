#pragma once
#include "net/item_manager.h"
#include "ui/infinite_scroll.h"

// A thing's icon and "×3": "Prefabs/Rewards/ItemInfo".
class ItemInfoUI : public Component {
 public:
  FIELDS(ItemImage, HoldNumText)
  void Initialize(std::int64_t item, int number, Utility::Const::ItemType);

 private:
  Ref<Image> ItemImage;  // keeps the icon's place
  Ref<Text> HoldNumText;
  Ref<Image> rawImage;  // the icon, made at the first use
};

// A list whose rows are ItemInfoNodes.
class IItemInfoList : public Component {
 public:
  FIELDS()
  virtual const std::vector<Utility::BaseItemData>& GetItemDataList() const = 0;
};

// A costume in a list, with the card that brings it and its hero.
class ItemInfoNode : public IScrollNode {
 public:
  FIELDS(nickNameText, heroNameText, costumeNameText, itemIcon, lineObj)
  void UpdateItem(int index) override;
  virtual void Set(const Utility::BaseItemData&, bool isLine);

 private:
  Ref<Text> nickNameText, heroNameText, costumeNameText;
  Ref<Image> itemIcon;
  Ref<Object> lineObj;  // below the row; may be absent
};
