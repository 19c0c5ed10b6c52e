#include "events/battle/event_ranking_list_ui.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/task_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "events/battle/event_ranking_ui.h"
#include "net/api_manager.h"
#include "ui/recycle_grid_layout_group.h"
#include "ui/ui_common_utility.h"

REGISTER(EventRankingListUI, Component, OnBeforeRankingBtnClicked, OnAfterRankingBtnClicked, OnAllRankingTabClicked,
         OnSelfRankingTabClicked)

using UICommonUtility::ShowHideButton;

void EventRankingListUI::Initialize(std::int64_t event, EventRankingCache& cache) {
  eventID = event;
  rankingData = &cache;
  viewType = RankingViewType::ALL;
  maxRank = INT64_MAX;
  rankingUpdateBtn = false;
  TurnTo(1, 1);
}

Ref<RecycleGridLayoutGroup> EventRankingListUI::Grid() const {
  return scrollView->content->Get<RecycleGridLayoutGroup>();
}

// ---- turning pages --------------------------------------------------------------------------------------------------
void EventRankingListUI::OnBeforeRankingBtnClicked() {
  if (startRank <= 1) return;
  const std::int64_t start = std::max<std::int64_t>(1, startRank - MAX_NUM_PER_PAGE);
  TurnTo(start, start);
}

void EventRankingListUI::OnAfterRankingBtnClicked() {
  if (endRank >= maxRank || rankingUpdateBtn) return;
  rankingUpdateBtn = true;
  TurnTo(endRank + 1, endRank + 1);
}

void EventRankingListUI::OnAllRankingTabClicked() {
  if (viewType == RankingViewType::ALL) return;
  viewType = RankingViewType::ALL;
  TurnTo(1, 1);
}

void EventRankingListUI::OnSelfRankingTabClicked() {
  if (viewType == RankingViewType::SELF) return;
  viewType = RankingViewType::SELF;
  const std::int64_t own = std::max(1, StageDataManager::instance().GetEventRanking(eventID));
  TurnTo((own - 1) / MAX_NUM_PER_PAGE * MAX_NUM_PER_PAGE + 1, own);
}

void EventRankingListUI::TurnTo(std::int64_t start, std::int64_t view) {
  startRank = start;
  endRank = std::clamp(maxRank, start, start + MAX_NUM_PER_PAGE - 1);
  viewRank = view;
  initialize();
}

// ---- loading a page -------------------------------------------------------------------------------------------------
void EventRankingListUI::initialize() {
  request.Stop();  // its reply would be taken for this page
  ShowHideButton(AllRankingTab, viewType == RankingViewType::ALL);
  ShowHideButton(SelfRankingTab, viewType == RankingViewType::SELF);
  Grid()->SetListItemCount(0);
  Grid()->UpdateListAll();
  emptyGo->SetActive(false);

  if (const std::int64_t missing = FirstMissingRank(); missing <= endRank)
    request = TaskManager::StartCoroutine(getEventBattleRankingList(missing, endRank));
  else
    onGetRankSuccessful();
}

std::int64_t EventRankingListUI::FirstMissingRank() const {
  std::int64_t rank = startRank;
  while (rankingData->contains(rank)) ++rank;
  return rank;
}

Task EventRankingListUI::getEventBattleRankingList(std::int64_t start, std::int64_t end) {
  Answer<std::optional<API::EventBattleRankingList>> answer;
  co_await APIManager::Get<API::EventBattleRankingList>("event_battle/get_ranking", answer, {},
                                                        {{"event_id", eventID}, {"start", start}, {"end", end}});
  if (!answer.Given()) co_return;
  const std::optional<API::EventBattleRankingList> reply = co_await answer;
  onGetRankSuccessful(reply.value_or(API::EventBattleRankingList{}), start);
}

void EventRankingListUI::onGetRankSuccessful(const API::EventBattleRankingList& reply, std::int64_t start) {
  if (!reply.list.empty()) {
    std::int64_t place = start - 1;
    for (const API::EventBattleRanking& row : reply.list) {
      place = std::max<std::int64_t>(place + 1, row.r);
      (*rankingData)[place] = row;
    }
    endRank = place;
    maxRank = reply.max;
  } else if (startRank / MAX_NUM_PER_PAGE > 1) {
    return OnBeforeRankingBtnClicked();
  } else {
    endRank = std::max(startRank, FirstMissingRank() - 1);
    maxRank = endRank;
  }
  onGetRankSuccessful();
}

// ---- showing it -----------------------------------------------------------------------------------------------------
void EventRankingListUI::onGetRankSuccessful() {
  const int count = int(endRank - startRank + 1);
  ShowHideButton(PageSendBtnLeftGo, startRank > 1);
  ShowHideButton(PageSendBtnRightGo, endRank < maxRank);
  PageSendText->text = fmt::format("{}位～", startRank);
  emptyGo->SetActive(count == 1 && !rankingData->contains(startRank));
  Grid()->onVisibleListItem = {this, &EventRankingListUI::OnVisibleListItem};
  Grid()->SetListItemCount(count);

  viewRank = std::min(viewRank, endRank);
  float position = 1 - float(viewRank - startRank) / float(count);
  if (viewRank == endRank) position = 0;
  if (viewRank <= startRank + 1) position = 1;
  scrollView->Stop();
  scrollView->SetPosition({0, position});
  if (viewType == RankingViewType::SELF) StartTask(SetScrollCenter());
  rankingUpdateBtn = false;
}

void EventRankingListUI::OnVisibleListItem(Ref<ListItemContent> cell, Callback<void()> done) {
  const auto row = rankingData->find(startRank + cell->index());
  cell->GetObject().SetActive(row != rankingData->end());
  if (row != rankingData->end()) cell->Get<EventRankingUI>()->Initialize(row->second);
  done();
}

// The grid knows where the cell will stand, so there is no need to wait for it.
Task EventRankingListUI::SetScrollCenter() {
  const float contentHeight = scrollView->content->Size().y;
  const float viewHeight = scrollView->content->Get<Rect>("..")->Size().y;
  const float middle = Grid()->GetRowsPosByIndex(int(viewRank - startRank)) - Grid()->cellSize.y / 2;
  const float room = contentHeight - viewHeight;
  const float position = room > 0 ? (contentHeight + middle - viewHeight / 2) / room : 0;
  scrollView->SetPosition({0, std::clamp(position, 0.f, 1.f)});
  Log::Debug("===== Move to Center =====");
  co_await NextFrame();
}
