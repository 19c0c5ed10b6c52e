#pragma once
// The two popups about the levels of an attraction.
#include "events/area/attractions/event_area_attraction_info_popup.h"
struct LevelOpenItemRecord;

namespace EventArea {
class EventAreaLvListScrollView;

// Popup EventAreaLvList: choose the level at which the attraction is charged, or open the next one.
class EventAreaLvListPopup : public AttractionHeadedPopup {
 public:
  FIELDS(lvListScrollView)

  // updateSetLvCallback: after another level was chosen.
  void Show(Ref<EventAttractionView> eventAttractionView, Callback<void()> updateSetLvCallback);
  void OnChangeButton();

  // Holds the list at its top while it is being laid out.
  Task ResetScroll();

 private:
  Ref<EventAreaLvListScrollView> lvListScrollView;
};

// Popup EventAreaLvOpenConfirmation: what the next level costs, and whether the player has it. Only items can pay.
class EventAreaLvOpenConfirmationPopup : public Component {
 public:
  FIELDS(itemRawImages, itemNumTexts, detailText, okOnButton, okOffButton, okButton, textDefaultColor, detailString)

  // opened: the player has said yes.
  void Show(int lv, Ref<EventAttractionView> eventAttractionView,
            const std::vector<LevelOpenItemRecord>& levelOpenItemInfos, Callback<void()> opened);

  // Shows one cost in that cell; true when it is covered.
  bool SetData(const LevelOpenItemRecord& levelOpenItemInfo, int index);

  // Whether all are covered. The pictures of items that are short turn red.
  bool IsCanLvOpen(const std::vector<LevelOpenItemRecord>& levelOpenItemInfos);

  void OnOkButton();

 private:
  std::vector<Ref<Image>> itemRawImages;  // each lies in a cell of its own
  std::vector<Ref<Text>> itemNumTexts;
  Ref<Text> detailText;
  Ref<Object> okOnButton, okOffButton;
  Ref<Button> okButton;
  Colour textDefaultColor;
  std::string detailString;  // with "#ATTRACTION_NAME#" and "#ATTRACTION_LV#"
  Callback<void()> updatelvOpenCallback;
};
}  // namespace EventArea
