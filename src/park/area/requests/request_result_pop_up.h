#pragma once
#include "park/area/popups/area_result_popup.h"

namespace Common {
// A guest's thanks, and what the fulfilled request has given.
class RequestResultPopUp : public AreaResultPopup {
 public:
  FIELDS(comment, guestPlace)
  static constexpr int kTutorialKiseki = 10000;

  // itemlist: rows of DB::WorkPrize.
  void Show(const DB::Work& work, const std::vector<std::int32_t>& itemlist, const std::string& open_story_list);

  void TutorialShow();

 private:
  Ref<Text> comment;
  Ref<Object> guestPlace;
};
}  // namespace Common
