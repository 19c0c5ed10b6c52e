#pragma once
#include "net/records/names.h"
#include "ui/infinite_scroll.h"
class ItemListPanel;

// An item in the list of the screen or of the popup: how many, how long, and the button that uses it.
class ItemListUI : public IScrollNode {
 public:
  FIELDS(Cmn_SampleItemS, ItemTitleText, ItemDescriptionText, HoldNumText, RemainingDayText, RemainingMinuteText,
         RemainingTimeText, UsedBtnGo)
  void UpdateItem(int index) override;
  bool canUse() const;
  void OnUseBtnClicked();

 private:
  void ShowRemainingTime();
  void OpenBpRecovery();

  Ref<Image> Cmn_SampleItemS;  // the icon
  Ref<Text> ItemTitleText, ItemDescriptionText, HoldNumText;
  Ref<Text> RemainingDayText, RemainingMinuteText, RemainingTimeText;  // children of one object
  Ref<Object> UsedBtnGo;
  Ref<ItemListPanel> itemPanelList;  // none in the popup
  const DB::Item* item = nullptr;
};
