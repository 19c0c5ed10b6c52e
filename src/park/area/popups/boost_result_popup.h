#pragma once
#include "net/records/replies.h"
#include "park/area/popups/area_result_popup.h"

namespace Common {
// What a boost has given, with a button for the next one.
class BoostResultPopup : public AreaResultPopup {
 public:
  FIELDS(teamObj, mainAttractionImg, boostButton01, closeButton01, closeButton02, presentBoxObj)

  // All that follows the end of a boost: the area's refresh, this popup, a guest whom the boost has brought.
  static void Present(std::optional<API::BoostResult>, Ref<CommonAreaScene>);

  void Show(const std::optional<API::BoostResult>&, Ref<CommonAreaScene>, Ref<CommonAreaActEffect>);

  // Once more.
  void Boost();

  void TutorialShow(Ref<CommonAreaScene>, Ref<CommonAreaActEffect>);

 private:
  void Open(Ref<CommonAreaScene>, Ref<CommonAreaActEffect>, int level, bool mayBoost);
  Task TutorialGauge();

  Ref<Object> teamObj;  // with "LvText" and "NameText"
  Ref<Image> mainAttractionImg;
  Ref<Object> boostButton01, closeButton01;  // side by side
  Ref<Object> closeButton02;                 // alone, without tickets
  Ref<Object> presentBoxObj;                 // says that there was no room for all things
};
}  // namespace Common
