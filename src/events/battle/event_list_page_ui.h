#pragma once
#include "app/panel_base.h"
#include "battle/stage/stage_type.h"
#include "events/battle/event_ranking_cache.h"

// The second page of a battle event: point rewards, ranking rewards and the ranking, with a menu and the player's
// standing at the side.
class EventListPageUI : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(EventPage, EVENT_POINT_REWARD, RANKING_REWARD, RANKING)
  FIELDS(rankingText, rankingUnitTextGo, aggregatingTextGo, eventPointText, pointRewardListGo, rankingRewardListGo,
         rankingListGo, pointPrizeBtnGo, rankingPrizeBtnGo, rankingBtnGo, SideMenuAnimator)

  // Before it is shown. The cache must live as long as this page.
  void Initialize(std::int64_t event, EventBattleFlow phase, EventPage page, EventRankingCache& cache);

  Task DoAwake() override;
  Task OnBusiness() override;
  void OnSideMenuClicked(EventPage page);

  // The player's rank as it was fetched last; "-" without one.
  static std::string RankText(std::int64_t event);

 private:
  void initializeCommonUI();
  void initializePage(bool isFirst);
  void initializePointRewardUI();
  Task initializeRankingRewardUI();
  void initializeRankingUI();

  // The player's rank, or the note that ranks are being counted.
  void initializeRankingUI(bool showHide);

  Task PlaySideMenuAnimator();
  Ref<Object> TabOf(EventPage page) const;

  Ref<Text> rankingText, eventPointText;
  Ref<Object> rankingUnitTextGo, aggregatingTextGo;
  Ref<Object> pointRewardListGo, rankingRewardListGo, rankingListGo;
  Ref<Object> pointPrizeBtnGo, rankingPrizeBtnGo, rankingBtnGo;
  Ref<Animator> SideMenuAnimator;

  EventBattleFlow flow = EventBattleFlow::OPENING;
  std::int64_t eventID = 0;
  EventPage eventPage = EventPage::EVENT_POINT_REWARD;
  EventRankingCache* rankingData = nullptr;
  TaskHandle rankingRewardTask;
};
