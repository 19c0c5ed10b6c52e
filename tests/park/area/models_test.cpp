// The rules of areas and attractions, on rows made by hand.
#include "park/area/attractions/attraction_info.h"
#include "park/area/common_area_scene.h"
#include "park/area/dev_json_manager.h"
#include "park/area/popups/boost_pop_up.h"
#include "support/rows.h"

namespace {
// Works out levels, obstacles, boosts, stock and prizes from table rows written as JSON. The
// constructor lays down the master rows, and HasExp and Ride add those of user 3. A model answers
// from the rows and the clock as they are when it is asked, so most tests change a row or step the
// loop and then question the model.
class AreaModels : public RowsTest {
 protected:
  AreaModels() {
    Has("area_level_table", R"({"id":201001,"area_id":201,"area_lv":1,"need_area_exp":100})",
        R"({"id":201002,"area_id":201,"area_lv":2,"need_area_exp":250})",
        R"({"id":301001,"area_id":301,"area_lv":1,"need_area_exp":900})");
    Has("attraction_level_table",
        R"({"id":1,"attraction_id":7,"level":1,"consume_kiseki":300,"bonus_detail":"one","consume_material_type2":3,
            "consume_material_id2":3201,"consume_material_amount2":3})",
        R"({"id":2,"attraction_id":7,"level":2,"bonus_detail":"two"})");
  }

  // A later call for the same user and area replaces the earlier one, and the loops over cases
  // rely on that.
  static void HasExp(int exp) { Has("user_area", fmt::format(R"({{"user_id":3,"area_id":201,"exp":{}}})", exp)); }

  static AttractionInfo Ride(int status = 1, double doneIn = 0) {
    Has("user_attraction",
        fmt::format(R"({{"user_id":3,"attraction_id":7,"level":1,"status":{},"boost_done_date":"{}"}})", status,
                    In(doneIn)));
    return AttractionInfo(7, TeamType::PELMORA, 201);
  }
};

TEST_F(AreaModels, TheLevelFollowsTheExperienceFromNoRowToBeyondTheLast) {
  const AreaInfo area(TeamType::PELMORA, 201);
  EXPECT_EQ(area.GetAreaLevel(), 1);
  EXPECT_EQ(area.GetNextAreaExp(), 100);

  // need_area_exp is the total at which a level ends. With 175 the area is past 100 and on its way
  // to 250: 75 are missing, and the rate is (175 - 100) / 150 = .5. At 250 no level is left, so
  // the level stays 2 and the rate stays full.
  const struct {
    int exp, level, missing;
    float rate;
  } cases[] = {{30, 1, 70, .3f}, {100, 2, 150, 0}, {175, 2, 75, .5f}, {250, 2, AreaInfo::kBeyondTop, 1}};

  for (const auto& with : cases) {
    SCOPED_TRACE(with.exp);
    HasExp(with.exp);
    EXPECT_EQ(area.GetAreaLevel(), with.level);
    EXPECT_EQ(area.GetNextAreaExp(), with.missing);
    EXPECT_FLOAT_EQ(area.GetNextLvUpExpRate(), with.rate);
  }
}

TEST_F(AreaModels, ANewLevelIsToldOnceAlsoAfterARefresh) {
  AreaInfo area(TeamType::PELMORA, 201);
  HasExp(120);
  // The area has reached level 2 by now. The refresh must not swallow that news; being asked for
  // it once does.
  area.UpdateInfo(TeamType::PELMORA, 201);
  EXPECT_TRUE(area.IsLevelUp());
  EXPECT_FALSE(area.IsLevelUp());
}

TEST_F(AreaModels, ObstaclesToALevelAreNamedInTheirOrder) {
  // Each case clears one more obstacle and leaves the later ones standing, which shows the order
  // of the checks: status, kiseki, materials, area level. Area level 2 begins at 100 experience,
  // so 99 still answers 3.
  const struct {
    int status, kiseki, materials, exp, answer;
  } cases[] = {{2, 0, 0, 0, 1},    {1, 299, 0, 0, 2},   {1, 300, 2, 0, 4},
               {1, 300, 3, 99, 3}, {1, 300, 3, 100, 0}, {1, 300, 3, 999, 0}};

  for (const auto& with : cases) {
    Has("user", fmt::format(R"({{"id":3,"kiseki":{}}})", with.kiseki));
    Has("user_item", fmt::format(R"({{"id":1,"user_id":3,"item_id":3201,"amount":{}}})", with.materials));
    HasExp(with.exp);
    AttractionInfo ride = Ride(with.status);
    // The row fills only its second material slot, and the empty ones must not turn into entries.
    EXPECT_EQ(ride.GetItemListForLvUp().size(), 1u);
    EXPECT_EQ(ride.CanLvUp(), with.answer);
  }
}

TEST_F(AreaModels, ABoostEndsWithTheClock) {
  // A finishing time that lies ahead is not enough for a boost; the status must say so too.
  EXPECT_EQ(Ride(1, 60).GetState(), MainAttractionState::Default);
  const AttractionInfo ride = Ride(2, 2);
  EXPECT_EQ(ride.GetState(), MainAttractionState::Boost);
  Loop::Step(2.5);
  EXPECT_EQ(ride.GetState(), MainAttractionState::Complete);
}

TEST_F(AreaModels, TextsMarkWhatIsShortOrNotReached) {
  Has("user", R"({"id":3,"kiseki":120})");
  const AttractionInfo ride = Ride();
  EXPECT_EQ(ride.GetHoldKiseki(), "<color=#fa2539>120</color>");
  EXPECT_EQ(ride.GetDetailForLvUp(), "<color=#fa2539>エリアLv 2以上</color>");
  EXPECT_EQ(ride.GetBonusDetail(0), "one");
  EXPECT_EQ(ride.GetBonusDetail(1), "<color=#ff4e00>two</color>");
  EXPECT_EQ(ride.GetBonusDetail(2), "");
}

TEST_F(AreaModels, PossiblePrizesAreThoseOfLevelAndAreaEachOnce) {
  // Row 1 fits level 1 and area 201. Row 2 fits as well, through area 0, but prize 5 is already
  // there and keeps its amount of 4. Row 3 starts at level 2, row 4 belongs to another area, and
  // row 5 adds prize 8.
  Has("attraction_boost_item_table",
      R"({"id":1,"level_range_min":1,"level_range_max":1,"area_id":201,"prize_id":5,"prize_amount":4})",
      R"({"id":2,"level_range_min":1,"level_range_max":3,"area_id":0,"prize_id":5,"prize_amount":9})",
      R"({"id":3,"level_range_min":2,"level_range_max":3,"area_id":201,"prize_id":6})",
      R"({"id":4,"level_range_min":1,"level_range_max":1,"area_id":301,"prize_id":7})",
      R"({"id":5,"level_range_min":1,"level_range_max":1,"area_id":0,"prize_id":8})");
  const auto prizes = Ride().GetItemList();
  ASSERT_EQ(prizes.size(), 2u);
  EXPECT_EQ(prizes[0].Num, 4);
  EXPECT_EQ(prizes[1].ItemId, 8);
}

TEST_F(AreaModels, StockIsCountedByTheClockAndBlocksTheNextLevel) {
  for (const int due : {90, -10, 30})
    Has("user_time_attraction_stock",
        fmt::format(R"({{"id":{},"user_id":3,"time_attraction_id":9,"stock_done_date":"{}"}})", due + 100, In(due)));
  TimeAttractionInfo stall(9, TeamType::PELMORA, 201);
  // CheckStockNum gives the seconds to the next piece (30), GeStocktRemainingTime those to the
  // last (90). StockNum is a plain field, so it is read after a call that counts anew.
  EXPECT_NEAR(stall.CheckStockNum(), 30, 1);
  EXPECT_EQ(stall.StockNum, 1);
  EXPECT_NEAR(stall.GeStocktRemainingTime().TotalSeconds(), 90, 1);
  EXPECT_EQ(stall.CanLvUp(), AttractionInfoBase::kBusy);

  Loop::Step(91);
  EXPECT_EQ(stall.CheckStockNum(), 0);
  EXPECT_EQ(stall.StockNum, 3);
  EXPECT_LT(stall.GeStocktRemainingTime().TotalSeconds(), 0);
}

TEST_F(AreaModels, ShorteningCostsADiamondForEveryTwentySecondsBegun) {
  // The cost is the number of full twenties plus one: 59 seconds hold two and cost 3, while
  // exactly 60 already cost 4.
  for (const auto& [seconds, cost] : {std::pair{19.9, 1}, {20., 2}, {59., 3}, {60., 4}})
    EXPECT_EQ(Common::BoostPopUp::CostOf(TimeSpan::OfSeconds(seconds)), cost) << seconds;
}

TEST_F(AreaModels, OnlyChaptersTwoToSevenOfTheFirstPartAreReported) {
  Has("story_main", R"({"id":1,"part":1,"chapter":1})", R"({"id":2,"part":1,"chapter":3})",
      R"({"id":3,"part":2,"chapter":2})", R"({"id":4,"part":1,"chapter":8})");
  // Only story 2 qualifies. Stories 1 and 4 lie just outside the chapters, 3 is in another part,
  // and 5 has no row at all.
  CommonAreaScene::StoryAdjustCheck({"1", "2", "3", "4", "5"});
  EXPECT_TRUE(CommonAreaScene::CheckOpenedStory("lp7wqs"));
  EXPECT_FALSE(CommonAreaScene::CheckOpenedStory("fa4kdm"));
}

TEST_F(AreaModels, TheDevicesCopyOfADevelopmentFileWins) {
  using Files = Common::Dev_JsonManager;
  AttractionInfo ride = Files::LoadAttraction().value();
  ASSERT_EQ(ride.AttaractionDataList.size(), 2u);
  ride.Level = 2;
  Files::SaveJson(ride);
  EXPECT_EQ(Files::LoadAttraction()->Level, 2);
  // Drops the saved copy, so the shipped file with level 1 is read again.
  Files::InitJson();
  EXPECT_EQ(Files::LoadAttraction()->Level, 1);
  EXPECT_EQ(Files::LoadRequestInfo(1).value().Gold, 60);
  EXPECT_FALSE(Files::LoadRequestInfo(2));
}
}  // namespace
