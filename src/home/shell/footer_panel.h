#pragma once
#include "app/hold.h"
#include "app/panel_base.h"
#include "net/records/names.h"

// The tab bar at the lower edge: seven places of the game. It survives scene changes; HeaderController::footer is the
// one there is. Its markup: an object for each tab, named by its key, with the button and the picture "BtnOn" of the
// lit tab; the button's second child is its look while another tab is lit.
class FooterPanel : public AppFw::PanelBase {
 public:
  FIELDS(dontTouchObject, dontTouchPanelObject, StoryAttention, ParkAttention, groupAnimator, StoryPop, ParkPops,
         BattlePops)
  Task DoAwake() override;
  Task OnBusiness() override;
  Task OnShow() override;
  void DoStart() override;

  // Lights the tab of the present scene, and gives all tabs their actions.
  void Draw();

  // The folded bar comes back.
  void OnOpenButton(bool isPlaySe);

  void OnCloseButton(bool isPlaySe);

  // "All" or "Panel", the tabs alone.
  void SetDontTouchObject(bool on, std::string_view type);

  // "All" is on meanwhile, whatever it is set to.
  [[nodiscard]] Hold HoldTouches();

  // An act or the guide lies over the bar.
  bool TouchesHeld() const { return touchesHeld_.Any(); }

  void SetStoryPanelNewIcon();
  void UpdatePanelNewIcon();
  void SetParkPanelNewIcon();

 private:
  struct Tab;
  static const Tab tabs[];
  static const Tab* TabOf(std::string_view scene);
  static bool IsTutorial();
  void ShowCover();
  void ShowHint(const Tab&);
  void OnTab(const Tab&);

  Ref<Object> dontTouchObject, dontTouchPanelObject;  // take all touches while they are on
  std::vector<Ref<Button>> buttonList;
  Ref<Object> StoryAttention, ParkAttention;  // something new waits there
  Ref<Animator> groupAnimator;
  Ref<Button> openButton, closeButton;
  bool isDontTouchActive = false, isDontTouchPanelActive = false;
  Holds touchesHeld_;
  bool isOpenButton = true;
  std::vector<const DB::FooterInfo*> footerInfos;  // hints for now
  Ref<Object> StoryPop;
  std::vector<Ref<Object>> ParkPops, BattlePops;
};
