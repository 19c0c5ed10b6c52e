#pragma once
#include <map>
#include "app/panel_base.h"
#include "rewards/mission_info.h"
class BaseScrollControllerLayout;
class MissionBadge;
class MissionEventBanner;

// The screen of missions.
class MissionScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;
  static inline Lasting<std::int64_t> ToEventID;  // opens with this event's missions
};

// Its four tabs. That of events shows the beginner's missions until they are done, then one event at a time.
class MissionPanel : public AppFw::PanelBase {
 public:
  static constexpr std::int64_t EVENT_MISSION_ID_NONE = 0;
  FIELDS(scrollController, eventScrollController, scrollParent, eventScrollParent, offButtonList, offAllRecirveButton,
         onAllRecirveButton, badgeList, disableEventButton, missionEventBanner, missionListAnimation, sideAnimation,
         listNum, dailyWarningText, noMission, infoBtn)
  Task DoAwake() override;
  Task OnBusiness() override;

  // The tab with which it opens.
  void ChangeInitializeTabId(MissionInfo::Tab);

  // `subIndex` chooses among the events.
  MissionInfo& GetMissionInfo(MissionInfo::Tab, int subIndex);

  // The list on the screen.
  MissionInfo& Shown() { return GetMissionInfo(tabID, subIndex); }

  Task OnClickButton(MissionInfo::Tab);

  // Both go to the tab at once.
  void OnClickBannerButton(MissionInfo::Tab);
  void SetBannerList(MissionInfo::Tab);

  void OnClickEventButton(int subIndex);
  void OnClickAllRecirveButton();

  // Takes the reward of a row.
  void Recirve(int index);

  // To the screen on which a row's mission is worked at.
  void Transition(int index);

 private:
  void Initialize();

  // Decides what the tab of events holds.
  void CheckEvent();

  void SetList(MissionInfo::Tab);
  void SetTabButton(MissionInfo::Tab);
  void DataUpdate(MissionInfo::Tab);
  void ShowLabels();
  void UpdateBadge();
  Task Receive(std::string userMissionIds);
  void OnBack();

  Ref<BaseScrollControllerLayout> scrollController, eventScrollController;
  Ref<Object> scrollParent, eventScrollParent;
  std::vector<Ref<Object>> offButtonList;  // the tabs by their numbers, like their badges
  std::vector<Ref<MissionBadge>> badgeList;
  Ref<Object> offAllRecirveButton, onAllRecirveButton;
  Ref<Object> disableEventButton;  // covers the tab of events while there are none
  Ref<MissionEventBanner> missionEventBanner;
  Ref<Animator> missionListAnimation, sideAnimation;
  Ref<Text> listNum, dailyWarningText;
  Ref<Object> noMission;
  Ref<Button> infoBtn;

  std::map<MissionInfo::Tab, MissionInfo> missionInfo;  // all tabs but that of events
  std::vector<std::int64_t> eventIDList;
  std::vector<MissionInfo> eventMissionInfo;  // one for each of them
  MissionInfo::Tab tabID = MissionInfo::Tab::DAILY, initializeTabId = MissionInfo::Tab::DAILY;
  int subIndex = 0;
  std::int64_t eventID = EVENT_MISSION_ID_NONE;  // the one from whose screen the player came
  bool isRequestingReceiveApi = false, isOutAnimationPlaying = false;
};
