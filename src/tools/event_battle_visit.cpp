#include "tools/event_battle_visit.h"
#include <fmt/format.h>
#include "app/time_info.h"
#include "tools/visit.h"

namespace EventBattleVisit {
void Enter(Visit& visit) {
  Prefs().Set("EventBattleInitialTransition", int(TeaParty));
  Prefs().Save();
  visit.Tap("Group/Battle");
  visit.WaitForScene("PrepareBattleScene");
  visit.Tap("Event/Btn");
  WaitForTop(visit);
}

void WaitForTop(Visit& visit) {
  visit.WaitFor("the event's top", {anyone, [&visit] { return visit.CanTap("Room/RewardsBtn"); }});
  visit.Wait(1);
}

void Earn(Visit& visit, int points) {
  visit.Ask("debug/event_point", {{"event_id", std::to_string(TeaParty)}, {"point", std::to_string(points)}});
}

void ComeBackAt(Visit& visit, DateTime time) {
  visit.PassTime(std::int64_t((time - TimeInfo::NowData()).TotalSeconds()));
  visit.Restart();
  visit.EnterRoom();
}

void FakeRanking(Visit& visit, int first, int last, int players) {
  std::string rows;
  for (int rank = first; rank <= last; ++rank)
    rows +=
        fmt::format(R"({}{{"u":"{}","r":{},"s":{},"p":1}})", rows.empty() ? "" : ",", rank, rank, players + 1 - rank);
  FakeReply(visit, "event_battle/get_ranking", fmt::format(R"({{"list":[{}],"max":{}}})", rows, players));
}

void FakeReply(Visit& visit, const std::string& path, const std::string& result) {
  visit.Post("demo/fail", {{"path", path}, {"api", result}});
}
}  // namespace EventBattleVisit
