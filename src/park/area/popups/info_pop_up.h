#pragma once
#include "park/area/popups/base_popup.h"
#include "park/area/popups/item_node.h"
class AttractionInfoBase;
class BaseScrollControllerInfinite;
class CommonAreaScene;

namespace Common {
// What an attraction is, and what it may give.
class InfoPopUp : public BasePopup {
 public:
  FIELDS(teamObj, itemNode, itemParent, bonusList, boost, boostTimer, attractionImageA, attractionImageB)
  void ShowMainAttraction(Ref<CommonAreaScene>);
  void ShowTimeAttraction(int index, Ref<CommonAreaScene>);

 private:
  void Describe(const AttractionInfoBase&, std::vector<ItemInfo> items);

  Ref<Object> teamObj;  // with "LvText", "NameText" and "DescriptionText"
  Ref<TimeAttraction::ItemNode> itemNode;
  Ref<Object> itemParent, boost;
  Ref<BaseScrollControllerInfinite> bonusList;
  Ref<Text> boostTimer;
  Ref<Image> attractionImageA, attractionImageB;  // B: the second time attraction
};
}  // namespace Common
