#pragma once
#include "app/panel_base.h"
#include "rewards/items/item_list_popup.h"

// The screen of the items that the player holds.
class ItemListScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
};

// Its four tabs and their list.
class ItemListPanel : public AppFw::PanelBase {
 public:
  FIELDS(BtnList, NoItemText, layout, itemListAnimation, itemSideAnimation)
  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  // Builds the open tab's list anew.
  void InitializeItemList();

  void OnConsumptionBtnClicked();
  void OnParkBtnClicked();
  void OnEnhanceBtnClicked();
  void OnOtherBtnClicked();
  void onReturnBtnClicked();

  std::vector<DB::Item*> itemList;  // of the open tab

 private:
  Task ChangeTab(Utility::ItemTab);

  std::vector<Ref<Object>> BtnList;  // in the order of the tabs
  Ref<Object> NoItemText;
  Ref<BaseScrollControllerLayout> layout;
  Ref<Animator> itemListAnimation, itemSideAnimation;
  Utility::ItemTab currentItemType = Utility::ItemTab::CONSUME;
  bool isOutAnimationPlaying = false;
};
