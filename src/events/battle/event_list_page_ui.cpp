#include "events/battle/event_list_page_ui.h"
#include "app/task_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/stage/stage_data_manager.h"
#include "events/battle/event_ranking_list_ui.h"
#include "events/battle/event_reward_lists.h"
#include "ui/ui_common_utility.h"

REGISTER(EventListPageUI, AppFw::PanelBase, OnSideMenuClicked)

using UICommonUtility::ShowHideButton;

void EventListPageUI::Initialize(std::int64_t event, EventBattleFlow phase, EventPage page, EventRankingCache& cache) {
  eventID = event;
  flow = phase;
  eventPage = page;
  rankingData = &cache;
  initializeCommonUI();
  initializePage(true);
}

Task EventListPageUI::DoAwake() { co_await NextFrame(); }

Task EventListPageUI::OnBusiness() { co_await NextFrame(); }

std::string EventListPageUI::RankText(std::int64_t event) {
  const int rank = StageDataManager::instance().GetEventRanking(event);
  return rank > 0 ? std::to_string(rank) : "-";
}

void EventListPageUI::initializeCommonUI() {
  initializeRankingUI(flow != EventBattleFlow::SUMMARY);
  eventPointText->text = std::to_string(StageDataManager::instance().GetEventPoint(eventID));
}

void EventListPageUI::initializeRankingUI(bool showHide) {
  rankingText->text = RankText(eventID);
  rankingText->GetObject().SetActive(showHide);
  rankingUnitTextGo->SetActive(showHide);
  aggregatingTextGo->SetActive(!showHide);
}

void EventListPageUI::initializePage(bool isFirst) {
  rankingRewardTask.Stop();  // its page must not come up over another one
  for (Ref<Object> page : {pointRewardListGo, rankingRewardListGo, rankingListGo}) page->SetActive(false);
  for (Ref<Object> tab : {pointPrizeBtnGo, rankingPrizeBtnGo, rankingBtnGo}) ShowHideButton(tab, false);
  rankingBtnGo->Child("Disabled")->SetActive(flow == EventBattleFlow::SUMMARY);

  switch (eventPage) {
    case EventPage::EVENT_POINT_REWARD: initializePointRewardUI(); break;
    case EventPage::RANKING_REWARD: rankingRewardTask = TaskManager::StartCoroutine(initializeRankingRewardUI()); break;
    case EventPage::RANKING: initializeRankingUI(); break;
  }
  if (isFirst) return;
  StopTasks("SideMenu");
  StartTask(PlaySideMenuAnimator(), "SideMenu");
}

void EventListPageUI::initializePointRewardUI() {
  pointRewardListGo->SetActive(true);
  ShowHideButton(pointPrizeBtnGo, true);
  pointRewardListGo->Get<EventPointRewardListUI>()->Initialize(eventID);
}

Task EventListPageUI::initializeRankingRewardUI() {
  co_await rankingRewardListGo->Get<EventRankingRewardListUI>()->Initialize(eventID, flow);
  rankingRewardListGo->SetActive(true);
  ShowHideButton(rankingPrizeBtnGo, true);
}

void EventListPageUI::initializeRankingUI() {
  ShowHideButton(rankingBtnGo, true);
  rankingListGo->Get<EventRankingListUI>()->Initialize(eventID, *rankingData);
  rankingListGo->SetActive(true);
}

Ref<Object> EventListPageUI::TabOf(EventPage page) const {
  if (page == EventPage::EVENT_POINT_REWARD) return pointPrizeBtnGo;
  return page == EventPage::RANKING_REWARD ? rankingPrizeBtnGo : rankingBtnGo;
}

void EventListPageUI::OnSideMenuClicked(EventPage page) {
  if (UICommonUtility::IsButtonOn(TabOf(page))) return;
  if (page == EventPage::RANKING && flow == EventBattleFlow::SUMMARY) return;
  eventPage = page;
  initializePage(false);
}

Task EventListPageUI::PlaySideMenuAnimator() {
  SideMenuAnimator->Play("Out", 0, 0);
  co_await NextFrame();
  co_await Until([this] { return BattleUtility::IsAnimFin(SideMenuAnimator); });
  SideMenuAnimator->Play("In", 0, 0);
}
