#pragma once
#include "app/panel_base.h"
#include "rewards/mission_info.h"

// The tab with which it opens.
class MissionPanel : public AppFw::PanelBase {
 public:
  FIELDS()
  Task DoAwake() override;
  Task OnBusiness() override;
  void ChangeInitializeTabId(MissionInfo::Tab);
};

class MissionScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  static inline Lasting<std::int64_t> ToEventID;  // opens with this event's missions
};
