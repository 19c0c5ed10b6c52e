// The phases of events, and the badges of their screens.
#include "events/event_utility.h"
#include "support/rows.h"

namespace {
using Calendar = RowsTest;

TEST_F(Calendar, RewardsStayTwoDaysAfterAnAreaAndThreeAfterABattle) {
  using enum EventOpenState;

  struct Case {
    double end;
    EventOpenState area, battle;
  };

  // The second and third number of each case are offsets from now. An end exactly at the present
  // gives None, neither Open nor Reward. The cases at two days lie 60 on either side of the mark:
  // past it the area is closed while the battle still shows rewards.
  for (auto c : {Case{1, Open, Open}, Case{0, None, None}, Case{-2 * kDay + 60, Reward, Reward},
                 Case{-2 * kDay - 60, Close, Reward}, Case{-3 * kDay - 60, Close, Close}}) {
    Has("event",
        fmt::format(R"({{"id":7,"kind":2,"open_start_date":"{}","open_end_date":"{}"}})", In(-9 * kDay), In(c.end)));
    EXPECT_EQ(EventUtility::GetEventOpenState(7, EventKind::Area), c.area) << c.end;
    EXPECT_EQ(EventUtility::GetEventOpenState(7, EventKind::Battle), c.battle) << c.end;
    // Only Close takes the event out of the held list; None and Reward keep it there.
    EXPECT_EQ(EventUtility::GetHeldEventList(EventKind::Area).empty(), c.area == Close) << c.end;
  }
  // No row was given for event 8. It has no phase, yet it counts as closed.
  EXPECT_EQ(EventUtility::GetEventOpenState(8, EventKind::Area), None);
  EXPECT_TRUE(EventUtility::IsCloseEvent(8, EventKind::Area));
}

TEST_F(Calendar, TheEndIsThatOfThePresentPhase) {
  Has("event", R"({"id":7,"open_start_date":"2020-09-01 00:00:00","open_end_date":"2020-09-12 12:00:00"})");
  // The reward phase has begun, so its end is shown: the 12th plus two days.
  EXPECT_EQ(EventUtility::GetEndDateString(7, EventKind::Area), "2020/09/14 12:00まで");
  Has("event", R"({"id":7,"open_end_date":"2020-09-02 12:00:00"})");
  EXPECT_EQ(EventUtility::GetEndDateString(7, EventKind::Area), "");
}

TEST_F(Calendar, TheMissionBadgeCountsOwnRewardsOfThisEventAndOfAll) {
  // Missions 1 and 2 count. 3 belongs to another event, 4 to another tab, and user 4's row adds
  // nothing.
  Has("mission", R"({"id":1,"display_tab":3,"event_id":7})", R"({"id":2,"display_tab":3})",
      R"({"id":3,"display_tab":3,"event_id":8})", R"({"id":4,"display_tab":1})");
  for (int id : {1, 2, 3, 4})
    Has("user_mission", fmt::format(R"({{"id":{0},"user_id":3,"mission_id":{0},"status":2}})", id));
  Has("user_mission", R"({"id":9,"user_id":4,"mission_id":1,"status":2})");
  EXPECT_EQ(EventUtility::GetEventMissionCount(7), 2);
}
}  // namespace
