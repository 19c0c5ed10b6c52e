#include <gtest/gtest.h>
#include "app/time_info.h"
#include "engine/core/rest.h"

namespace {
struct GameClock : testing::Test {
  ~GameClock() override { Loop::Reset(); }
};

constexpr std::int64_t noon = 1588302000;  // 2020-05-01 12:00 in Japan
}  // namespace

TEST_F(GameClock, RunsOnFromTheServersTime) {
  TimeInfo::SetServerTime(noon);
  EXPECT_EQ(TimeInfo::NowData().Print(), "2020-05-01 12:00:00");
  for (int i = 0; i < 90; ++i) Loop::Step(1);
  EXPECT_EQ(TimeInfo::NowData().Print(), "2020-05-01 12:01:30");
  EXPECT_EQ(TimeUtil::GetUnixTime(TimeInfo::NowData()), noon + 90);
}

TEST_F(GameClock, RunsOnWhileTheGameStandsStill) {
  TimeInfo::SetServerTime(noon);
  Ref<Canvas> someone = Object::Create("Someone")->Add<Canvas>();
  int moves = 0;
  someone->Every(0, 0, {someone, [&moves] { ++moves; }});
  Loop::Step(1);
  const int before = moves;
  Loop::Rest(true);
  for (int i = 0; i < 59; ++i) Loop::Step(1);
  EXPECT_EQ(moves, before);
  EXPECT_EQ(Clock::realTime, 1);
  Loop::Rest(false);
  Loop::Step(0);
  EXPECT_GT(moves, before);
  EXPECT_EQ(TimeInfo::NowData().Print(), "2020-05-01 12:01:00");
}

TEST_F(GameClock, ADayBeginsAtThree) {
  EXPECT_EQ(TimeInfo::GetGameDate(DateTime::Of(2020, 5, 1, 2, 59, 59)), DateTime::Of(2020, 4, 30));
  EXPECT_EQ(TimeInfo::GetGameDate(DateTime::Of(2020, 5, 1, 3)), DateTime::Of(2020, 5, 1));
  TimeInfo::SetServerTime(noon);
  EXPECT_FALSE(TimeInfo::IsChangeDate(DateTime::Of(2020, 5, 1, 3)));
  EXPECT_TRUE(TimeInfo::IsChangeDate(DateTime::Of(2020, 5, 1, 2, 59, 59)));
}

TEST_F(GameClock, NightEndsAtSixAndBeginsAtEighteen) {
  using Utility::Const::TimeStatus;
  const int six = 6 * 3600;
  const std::pair<int, TimeStatus> cases[] = {
      {-six - 1, TimeStatus::NIGHT}, {-six, TimeStatus::NOON}, {six - 1, TimeStatus::NOON}, {six, TimeStatus::NIGHT}};
  for (auto [after, status] : cases) {
    TimeInfo::SetServerTime(noon + after);
    EXPECT_EQ(TimeInfo::GetTimeStatus(), status) << after;
  }
}

TEST_F(GameClock, ACountdownShowsNoDays) {
  DateTime from = DateTime::Of(2020, 5, 1), end = DateTime::Of(2020, 5, 2, 2, 3, 4);
  EXPECT_EQ(TimeInfo::GetDiffTimeString(from, end, true), "02:03:04");
  EXPECT_EQ(TimeInfo::GetDiffTimeString(from, end, false), "02:03");
  EXPECT_EQ(TimeInfo::GetDiffTimeString(end, from, true), "00:00:00");
  EXPECT_EQ(TimeInfo::GetDiffTimeString(end, end, false), "00:00");
}
