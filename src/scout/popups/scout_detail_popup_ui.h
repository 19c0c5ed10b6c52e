#pragma once
#include "scout/scout_data.h"

// The tabs over a scout's web pages. Its parent has the WebViewPopupUI.
class ScoutDetailPopupUI : public Component {
 public:
  // Details; rates.
  MEMBER_ENUM(Tab, NORMAL, CONFIRMEDOVERRARELY)
  FIELDS(NormalObj, ConfirmedOverRarelyObj, tabObjects)

  void Initialize(Shared<ScoutData> scout) { selectedTab = scout; }

  // 2 shows the tabs, 0 hides them.
  void SetTabNum(int num);
  void ChangeTab(int tab);

 private:
  Ref<Object> NormalObj, ConfirmedOverRarelyObj;  // shown with either page
  Shared<ScoutData> selectedTab;
  std::vector<Ref<Object>> tabObjects;  // the chosen look of each tab
};

// The same over the contents of a box.
class ScoutContentDetailPopupUI : public ScoutDetailPopupUI {
 public:
  FIELDS()
};
