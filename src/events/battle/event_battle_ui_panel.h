#pragma once
#include "app/panel_base.h"
#include "events/battle/event_list_page_ui.h"
class EventBattleTopPanel;

// A battle event inside the battle tab. It shows one of its two pages: the top, or the lists of rewards and ranks.
class EventBattleUIPanel : public AppFw::PanelBase {
 public:
  FIELDS(EventBattleTopPanel, EventListPageUI)

  // Before it is shown.
  void Initialize(std::int64_t event);

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  // With the help pages at the first visit to a running event.
  void ShowEventBattleTop();

  void ShowEventListPageUI(EventBattleFlow flow, ::EventListPageUI::EventPage page);

 protected:
  void OnDisable() override;

 private:
  Ref<::EventBattleTopPanel> EventBattleTopPanel;
  Ref<::EventListPageUI> EventListPageUI;
  std::int64_t eventID = 0;
  EventRankingCache rankingData;  // of this visit
};
