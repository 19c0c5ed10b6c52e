#pragma once
#include "rewards/items/item_info.h"

// Popup ReceiveCostumeMutiple: costumes that were received, or discarded because the player had them.
class ReceiveCostumeMultiplePopup : public IItemInfoList {
 public:
  FIELDS(layout, detailText, titleStatusNormal, titleStatusCancel)
  void Set(std::vector<Utility::BaseItemData>, bool isDiscardMode);

  const std::vector<Utility::BaseItemData>& GetItemDataList() const override { return itemList; }

 private:
  Ref<BaseScrollControllerLayout> layout;
  Ref<Text> detailText;
  Ref<Object> titleStatusNormal, titleStatusCancel;
  std::vector<Utility::BaseItemData> itemList;
};

// A costume with its hero: a row of ReceiveCostumeMultipleUI.
class ReceiveCostumeUI : public Component {
 public:
  FIELDS(costumeText, heroNameText, nickNameText, costumeRawImage)
  void Initialize(std::int64_t dressId);

 private:
  Ref<Text> costumeText, heroNameText, nickNameText;
  Ref<Image> costumeRawImage;
};

// Received costumes as a page of a screen's own popup panel: "Prefabs/Rewards/ReceiveCostumeMultipleUI".
class ReceiveCostumeMultipleUI : public Component {
 public:
  FIELDS(ScrollRect_, TemplateGo)
  void Initialize(const std::vector<std::int64_t>& dressIdList);
  void OnCloseBtnClicked();

 private:
  Ref<ScrollView> ScrollRect_;
  Ref<Object> TemplateGo;
};
