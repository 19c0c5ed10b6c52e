#pragma once
#include "park/area/attractions/attraction_info.h"
#include "park/area/popups/base_popup.h"
#include "park/area/popups/item_node.h"
class CommonAreaScene;

namespace Common {
class CommonAreaActEffect;

// What the next level of an attraction costs, and the button that buys it.
class LevelUpPopUp : public BasePopup {
 public:
  FIELDS(AttractionNameText, beforeLevel, afterLevel, needGold, haveGold, needDetail, itemWindow, itemNode,
         levelUpButton, levelUpOffButton, attentionObject, attractionImg)

  void ShowMainAttraction(Ref<CommonAreaScene>, Ref<CommonAreaActEffect>);

  // The scene's current one.
  void ShowTimeAttraction(Ref<CommonAreaScene>, Ref<CommonAreaActEffect>);

  void AttractionLevelUp();
  void TimeAttractionLevelUp();

 private:
  void Open(Ref<CommonAreaScene>, Ref<CommonAreaActEffect>, bool main);
  AttractionInfoBase& Model() const;
  void ShowPrice(AttractionInfoBase&);

  // The button, or why it cannot be pressed.
  void ShowAnswer(AttractionInfoBase::LvUpCheck);

  Task LevelUp(std::string path, std::string key, int id);

  Ref<Text> AttractionNameText, beforeLevel, afterLevel, needGold, haveGold, needDetail;
  Ref<Object> itemWindow, levelUpOffButton;
  Ref<TimeAttraction::ItemNode> itemNode;
  Ref<Button> levelUpButton;
  std::vector<Ref<Object>> attentionObject;  // why not: one for each answer of CanLvUp above 0
  Ref<Image> attractionImg;
  Ref<CommonAreaScene> scene;
  Ref<CommonAreaActEffect> commonAreaActEffect;
  bool isMain = true;
};
}  // namespace Common
