#pragma once
#include "park/area/popups/base_popup.h"
#include "park/area/popups/item_node.h"
class CommonAreaScene;

namespace Common {
class CommonAreaActEffect;

// What the results of a boost and of a request have in common: things, kiseki, and the gauge of the area's experience,
// which runs from the values saved before the request and celebrates a level that it passes.
class AreaResultPopup : public BasePopup {
 public:
  FIELDS(itemNode, itemParent, getKisekiNum, holdKisekiNum, gauge, areaExp, nextAreaExp, bonusLogo, blockObjeck)

  // "3,4" as a list; empty for an empty text.
  static std::vector<std::string> GetOpenStoryID(const std::string& open_story_list);

 protected:
  // The tutorial brings the first area to its second level: a request gives a part of what that takes, a boost the
  // rest.
  static constexpr int kTutorialLevelExp = 38, kTutorialRequestExp = 16;

  // Marks the amounts as raised by a campaign, or as usual.
  void ShowCampaign(bool boosted);

  void ShowKiseki(int before, int after);
  void ShowGauge(float fill, int gained, int missing);

  // The same for the area as it is now.
  void ShowPresentGauge(int gained);

  // After `delay` seconds, `rise` points a frame. The stories are announced after the level. Runs on when the popup is
  // closed, if it is started on the TaskManager.
  Task GuageAniamtion(std::vector<std::string> storyIdList, int rise, float delay);

  Ref<CommonAreaScene> scene;
  Ref<CommonAreaActEffect> commonAreaActEffect;
  Ref<TimeAttraction::ItemNode> itemNode;
  Ref<Object> itemParent;
  Ref<Text> holdKisekiNum;
  Ref<Object> blockObjeck;  // takes all taps while the gauge runs

 private:
  void CelebrateLevel(const std::vector<std::string>& storyIdList);

  Ref<Text> getKisekiNum, areaExp, nextAreaExp;
  Ref<Image> gauge;
  Ref<Object> bonusLogo;
};
}  // namespace Common
