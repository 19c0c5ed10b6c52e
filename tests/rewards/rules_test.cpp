// Lists of missions and presents, and what is said on stamp cards: without screens.
#include "net/records/items.h"
#include "rewards/login/login_bonus_base.h"
#include "rewards/mission_info.h"
#include "rewards/presents/present_data_manager.h"
#include "support/rows.h"
#include "ui/sort_and_filter.h"

namespace {
class RewardRules : public RowsTest {
 protected:
  // Status 0: the player has no row. The player's row has the id + 10.
  static void Mission(int id, MissionInfo::Type type, int status, const std::string& more = "\"link\":0") {
    // The second row repeats the id and lays `more` over the first, so a test can replace a
    // default such as close_at, as mission 4 of event 7 does.
    Has("mission",
        fmt::format(R"({{"id":{0},"order_num":{0},"mission_type":{1},"close_at":"{2}"}})", id, int(type), In(kDay)),
        fmt::format(R"({{"id":{},{}}})", id, more));
    if (status)
      Has("user_mission", fmt::format(R"({{"id":{},"user_id":3,"mission_id":{},"status":{}}})", id + 10, id, status));
  }

  static std::vector<std::int64_t> Ids(const MissionInfo& list) {
    std::vector<std::int64_t> ids;
    for (auto& mission : list.MissionList) ids.push_back(mission.MissionID);
    return ids;
  }
};

using Ids64 = std::vector<std::int64_t>;
using Type = MissionInfo::Type;

TEST_F(RewardRules, RewardsThatWaitStandFirstAndDoneMissionsLast) {
  // The second round writes the same ids again, so the five missions change their type and no
  // others join them.
  for (Type type : {Type::DAILY, Type::NORMAL}) {
    Mission(1, type, 3);
    Mission(2, type, 1);
    Mission(3, type, 2);
    Mission(4, type, 0);
    Mission(5, type, 2);
    const MissionInfo list(type);
    // Status 2 waits for its reward (3 and 5), then come status 1 (mission 2) and 0 (mission 4).
    // Mission 1 with status 3 ends the daily list and is missing from the normal one, yet
    // GetClearNum counts it in both: 1, 3 and 5 make 3.
    EXPECT_EQ(Ids(list), type == Type::DAILY ? (Ids64{3, 5, 2, 4, 1}) : (Ids64{3, 5, 2, 4}));
    EXPECT_EQ(list.GetClearNum(), 3);
    // The ids of the player's rows, 3 + 10 and 5 + 10, not those of the missions.
    EXPECT_EQ(list.GetAllReceiveCSV(), "13,15");
  }
}

TEST_F(RewardRules, MissionsAreListedByPeriodEventAndChain) {
  Mission(1, Type::EVENT, 2, R"("event_id":7)");
  Mission(2, Type::EVENT, 0, R"("event_id":7,"child_mission_id":1)");
  Mission(3, Type::EVENT, 0, R"("event_id":8)");
  Mission(4, Type::EVENT, 0, fmt::format(R"("event_id":7,"close_at":"{}")", In(0)));
  Mission(5, Type::EVENT, 0, fmt::format(R"("event_id":7,"open_at":"{}")", In(0)));
  // Mission 2 waits for mission 1, 3 belongs to another event, and 4 closes at this very moment.
  // Mission 5 opens at the same moment and is already in.
  EXPECT_EQ(Ids(MissionInfo(Type::EVENT, 7)), (Ids64{1, 5}));

  // Row 11 is that of mission 1, and only its status is given anew. With 1 done, its successor 2
  // appears and 1 moves to the end.
  Has("user_mission", R"({"id":11,"status":3})");
  const MissionInfo list(Type::EVENT, 7);
  EXPECT_EQ(Ids(list), (Ids64{2, 5, 1}));
  EXPECT_EQ(list.MissionList[0].Status, MissionInfo::Status::HIDE);
}

TEST_F(RewardRules, AParkRankIsCalledByItsLetter) {
  Has("park_rank_table", R"({"id":1,"rank":5,"park_rank":"C"})");
  EXPECT_EQ(MissionInfo::ReplaceParkRank("ランク5にする"), "ランクCにする");
  EXPECT_EQ(MissionInfo::ReplaceParkRank("ランク6にする"), "ランク6にする");
}

TEST_F(RewardRules, PresentsWaitNinetyDays) {
  const DateTime now = TimeInfo::NowData();
  EXPECT_EQ(PresentDataManager::GetLeftTimeToReceive(now.AddDays(-91)).ticks, 0);
  EXPECT_EQ(PresentDataManager::GetLeftTimeToReceive(now.AddDays(-90) + TimeSpan::OfSeconds(kHour)).TotalSeconds(),
            kHour);
}

TEST_F(RewardRules, TheManagersListsFollowStatusFilterAndOrder) {
  // Present 2 falls out by its status and 3 by its present_type, which leaves 1 and 4, the higher
  // id first.
  Has("user_present_box", R"({"id":1,"user_id":3,"status":1,"present_type":1})",
      R"({"id":2,"user_id":3,"status":2,"present_type":1})", R"({"id":3,"user_id":3,"status":1,"present_type":3})",
      R"({"id":4,"user_id":3,"status":1,"present_type":1})");
  constexpr int kAnyPeriodAndDiamonds = 0b111;
  const auto list = PresentDataManager::instance().GetPresentList(
      PresentDataManager::PresentType::WAIT_FOR_RECEIVE, TableDataSortingOrder::DESCEND, kAnyPeriodAndDiamonds);
  ASSERT_EQ(list.size(), 2u);
  EXPECT_EQ(list[0].UserPresentID, 4);
  EXPECT_EQ(list[1].UserPresentID, 1);
}

TEST_F(RewardRules, ASpeechHasPagesAndNamesTomorrowsReward) {
  DB::LoginBonusTable tomorrow;
  tomorrow.prize_type = 2;
  tomorrow.prize_amount = 50;
  // "@p" ends a page, so the last one leaves an empty third page behind it. Empty lines and the
  // line with the command vanish, and each line that stays gets a line break.
  const auto pages =
      LoginBonusBase::GetCharaText("おはよう\n\n<CHANGE_MIEN 2>\nだぞ@p明日は{$Tomorrow_Item}@p", &tomorrow);
  ASSERT_EQ(pages.size(), 3u);
  EXPECT_EQ(pages[0].serif, "おはよう\nだぞ\n");
  EXPECT_EQ(pages[1].serif, "明日はキセキ×50\n");
  EXPECT_EQ(LoginBonusBase::GetCharaText("あ{$Tomorrow_Item}", nullptr).at(0).serif, "あ\n");
}
}  // namespace
