// A ranking of a thousand rows scrolls as lightly as one of thirty.
#include "bench.h"
#include "events/battle/event_ranking_list_ui.h"
#include "tools/event_battle_visit.h"

namespace {
constexpr int Players = 1000;

void Time(Meter& meter) {
  EventBattleVisit::Enter(meter);
  const Ref<EventRankingListUI> ranking = Find<EventRankingListUI>(WithHidden);
  ranking->MAX_NUM_PER_PAGE = Players;
  EventBattleVisit::FakeRanking(meter, 1, Players, Players);
  meter.Tap("RankingBtn");
  meter.Wait(1);

  const Ref<ScrollView> list = ranking->Get<ScrollView>("List");
  meter.whileWaiting = [list] { list->content->pos.y += 200; };
  meter.Frames(5);
  meter.whileWaiting = {};
}

const TimedScene ranking("event-ranking", Begin::New, Time);
}  // namespace
