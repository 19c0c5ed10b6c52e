#pragma once
#include "app/hold.h"
#include "ui/tap_outside.h"

// Within an area: the window that leads straight to any of the six. Template "Park/Map/AreaList".
class AreaListUI : public Component {
 public:
  FIELDS(AreaListGo, AreaButtonList)

  void Toggle();
  void Show();

  // With its way out; nothing while that runs.
  void Hide();

  // Hides it, unless the finger that has opened it is still tapping.
  void OnShadeClicked();

  // Gives the buttons their actions, levels and marks anew.
  void Initialize();

  // Marks the areas that have a request, also one that has run out.
  void SetNotification();

  void ChangeAreaLevel();
  static int GetIndexForAreaID(std::int64_t areaID);

  // All areas are one scene: it starts again, whatever T is.
  template <class T>
  static void ChangeScene() {
    Reload();
  }

 private:
  static void Reload();
  Task PlayOut();

  Ref<Object> AreaListGo;
  std::vector<Ref<Button>> AreaButtonList;  // "Area201" to "Area701", in this order

  std::vector<Ref<Object>> notificationList;  // of each button, like the next one
  std::vector<Ref<Text>> areaLevelTextList;
  bool hideAnimating = false;
  TapOutside tapOutside_;
  Hold footerRests_;  // while it is shown: it lies over the footer, and over the notices there
};
