#pragma once
#include "app/panel_base.h"
#include "net/records/names.h"

// The three doors of the battle tab: hero shows, sorties and battle events.
class BattleTopPanel : public AppFw::PanelBase {
 public:
  FIELDS(eventRenderImageGo, eventGrayOutGo, eventAnimator, eventBtn, eventTemplateGo, eventScrollRect,
         HeroShowBoostIcons, BattleStartBoostIcons, EventBoostIcons)

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoUpdate() override;

  void OnHeroShowBtnClicked();
  void OnSortieBtnClicked();

  // Enters the one event that runs, or offers a list of several.
  void OnEventBtnClicked();

  // Covers the door of events.
  void initializeEventBattle();

 private:
  void OpenEventList();
  void HideEventList();
  Task waitForAnimFin();

  Ref<Object> eventRenderImageGo, eventGrayOutGo;  // over the door while no event runs
  Ref<Button> eventBtn;
  Ref<Animator> eventAnimator;  // of the list of events, whose parent is shown with it
  Ref<Object> eventTemplateGo;
  Ref<ScrollView> eventScrollRect;
  std::vector<Ref<Object>> HeroShowBoostIcons, BattleStartBoostIcons, EventBoostIcons;

  std::vector<DB::Event*> eventList;
  bool isViewEventList = false;
  TaskHandle closing;
};
