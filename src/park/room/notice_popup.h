#pragma once
#include "ui/pop_up_base.h"

// The notices of the home screen.
class NoticePopup : public PopUpBase {
 public:
  MEMBER_ENUM(Tab, ALL, UPDATE, EVENT, BUG)
  FIELDS(allTab, updateTab, eventTab, bugTab, webPanel)
  static inline Lasting<bool> isMiniTutorial;      // help pages open when it closes next
  std::vector<std::int32_t> gift_decoration_list;  // shown when it closes
  using PopUpBase::Open;
  void Open();
  void Open(Tab);
  void ChangeTab(Tab);
  void CloseNotice();

 private:
  void ShowGifts();
  Ref<Object> allTab, updateTab, eventTab, bugTab;  // the lit look of each tab
  Ref<Rect> webPanel;
};
