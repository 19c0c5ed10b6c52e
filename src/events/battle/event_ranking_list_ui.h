#pragma once
#include "app/engine.h"
#include "events/battle/event_ranking_cache.h"
class ListItemContent;
class RecycleGridLayoutGroup;

// The ranking of a battle event, a page at a time. A page is fetched when the cache lacks one of its places.
class EventRankingListUI : public Component {
 public:
  MEMBER_ENUM(RankingViewType, ALL, SELF)
  FIELDS(AllRankingTab, SelfRankingTab, PageSendText, PageSendBtnLeftGo, PageSendBtnRightGo, scrollView, emptyGo,
         MAX_NUM_PER_PAGE)
  int MAX_NUM_PER_PAGE = 30;

  // Begins at the first page. The cache must live as long as this list.
  void Initialize(std::int64_t event, EventRankingCache& cache);

  void OnBeforeRankingBtnClicked();
  void OnAfterRankingBtnClicked();
  void OnAllRankingTabClicked();

  // The page with the player's own rank in the middle; the first page for a player without one.
  void OnSelfRankingTabClicked();

 private:
  // Goes to the page that begins at `start`, scrolled to the place `view`.
  void TurnTo(std::int64_t start, std::int64_t view);

  // Shows the page, after fetching what is missing of it.
  void initialize();

  // The first place from startRank on that the cache lacks; it may lie beyond the page.
  std::int64_t FirstMissingRank() const;

  Task getEventBattleRankingList(std::int64_t start, std::int64_t end);

  // Takes in the reply to a request for the places from `start` on.
  void onGetRankSuccessful(const API::EventBattleRankingList& reply, std::int64_t start);

  // Shows the page from the cache.
  void onGetRankSuccessful();

  void OnVisibleListItem(Ref<ListItemContent> cell, Callback<void()> done);
  Task SetScrollCenter();
  Ref<RecycleGridLayoutGroup> Grid() const;

  Ref<Object> AllRankingTab, SelfRankingTab;
  Ref<Text> PageSendText;
  Ref<Object> PageSendBtnLeftGo, PageSendBtnRightGo;
  Ref<ScrollView> scrollView;
  Ref<Object> emptyGo;  // in place of a page without anybody

  std::int64_t eventID = 0;
  RankingViewType viewType = RankingViewType::ALL;
  std::int64_t startRank = 1, endRank = 1;  // of the page
  std::int64_t maxRank = INT64_MAX;         // of the whole ranking, once the server has told it
  std::int64_t viewRank = 1;
  EventRankingCache* rankingData = nullptr;
  bool rankingUpdateBtn = false;  // the next page is on its way
  TaskHandle request;
};
