#pragma once
#include "park/area/popups/base_popup.h"
class BaseScrollControllerInfinite;
class CommonAreaScene;

namespace Common {
// An area's level, its experience, and what each level gives.
class AreaInfoPopup : public BasePopup {
 public:
  FIELDS(scrollController, teamObj, guage, totalExp, nextExp, lvupDescript, areaBg)
  Ref<CommonAreaScene> scene;

  void Show(Ref<CommonAreaScene> _scnen);

 private:
  Ref<BaseScrollControllerInfinite> scrollController;
  Ref<Object> teamObj;  // with "LvText", "NameText" and "DescriptionText"
  Ref<Image> guage, areaBg;
  Ref<Text> totalExp, nextExp;
  Ref<Text> lvupDescript;  // shown with its parent
};
}  // namespace Common
