/*
 * Fills the tables with rows, lets ScoutManager build its list from them, and checks which scouts
 * are listed, what their options cost and which request a draw would send. The manager is a shared
 * instance, and new rows show only after createScoutData has run again. Listed does that, and
 * Scout goes through Listed, so rows have to be written before either is called.
 */
#include "scout/scout_manager.h"

#include "net/records/items.h"
#include "net/records/player.h"
#include "scout/scout_act_info.h"
#include "scout/scout_draw.h"
#include "support/rows.h"

namespace {
class Catalogue : public RowsTest {
 protected:
  // The times are seconds from now, so a negative one lies in the past. Both rows share the id,
  // which is also the one the scout is later found by.
  static void HasScout(int id, int type, int order = 1, double opens = -kDay, double closes = 30 * kDay) {
    Has("gacha", fmt::format(R"({{"id":{},"type":{},"card_detail_table_id_csv":"[7,8]"}})", id, type));
    Has("gacha_top", fmt::format(R"({{"id":{0},"gacha_id":{0},"order_num":{1},"open_at":"{2}","close_at":"{3}"}})", id,
                                 order, In(opens), In(closes)));
  }

  static void HasCoins(int amount) {
    Has("user_item", fmt::format(R"({{"id":1,"user_id":3,"item_id":4401,"amount":{}}})", amount));
  }

  // The ids that are listed for a player who began so long ago.
  static std::vector<int> Listed(double played = 0) {
    DB::UserProfile profile;
    profile.game_start_day = TimeInfo::NowData() - TimeSpan::OfSeconds(played);
    ScoutManager::instance().createScoutData(&profile);
    std::vector<int> ids;
    // The number of ids found so far is the next index to ask for; the empty pointer past the end
    // stops the loop.
    while (Shared<ScoutData> scout = ScoutManager::instance().GetSouctDataByIndex(int(ids.size())))
      ids.push_back(int(scout->ScoutID));
    return ids;
  }

  // The name does not get in the way of the namespace: before "::" C++ looks only for namespaces
  // and types, so Scout::GetRare still works in these tests.
  static Shared<ScoutData> Scout(int id) {
    Listed();
    return ScoutManager::instance().GetScoutDataByID(id);
  }

  static std::string Wire(const ScoutData& scout, const GachaInfo& option, ScoutData::Choice choice = {}) {
    const ScoutDraw::Request request = ScoutDraw::RequestOf(scout, option, choice);
    std::string text = request.path;
    for (auto& [name, value] : request.params) text += " " + name + "=" + value.text;
    return text;
  }
};

TEST_F(Catalogue, ListsWhatIsOpenInItsOrder) {
  HasScout(30, 2, 2);
  // Opening exactly now counts as open, while closing exactly now, as 40 does, counts as closed.
  // The beginners' scout 1001 goes once seven full days have been played.
  HasScout(20, 2, 2, 0);
  HasScout(40, 2, 1, -kDay, 0);
  HasScout(1001, 1, 1);
  EXPECT_EQ(Listed(7 * kDay - 1), (std::vector{1001, 30, 20}));
  EXPECT_EQ(Listed(7 * kDay), (std::vector{30, 20}));
  EXPECT_FALSE(ScoutManager::instance().GetSouctDataByIndex(-1));
  EXPECT_EQ(Scout(30)->HeroID, (std::vector<std::int64_t>{7, 8}));
}

TEST_F(Catalogue, BeginnersAndTheEndlessScoutHaveEndsOfTheirOwn) {
  HasScout(1001, 1);
  HasScout(2001, 2);
  EXPECT_EQ(Scout(1001)->EndTime, TimeInfo::NowData().AddDays(7));
  EXPECT_EQ(Scout(2001)->EndTime, TimeInfo::NowData().AddDays(5));
}

TEST_F(Catalogue, TooFewCoinsForTenBuyAsManySingleDrawsAsTheyCan) {
  HasScout(3, 3);
  Has("gacha_consume", R"({"id":31,"gacha_id":3,"consume_type":3,"consume_id":4401,"consume_num":100,"get_num":1})",
      R"({"id":32,"gacha_id":3,"consume_type":3,"consume_id":4401,"consume_num":1000,"get_num":10})");
  // 950 coins do not reach 1000, so the second option becomes nine single draws for 900. With 199
  // only one would be left, the same as the first option, and the second is dropped.
  HasCoins(950);
  Shared<ScoutData> scout = Scout(3);
  EXPECT_EQ(scout->CachaInfoList.at(1)->ItemNum, 900);
  EXPECT_EQ(Wire(*scout, *scout->CachaInfoList[1]), "gacha/coin_gacha? gacha_consume_id=31 num=9");
  HasCoins(1000);
  EXPECT_EQ(Wire(*scout, *Scout(3)->CachaInfoList.at(1)), "gacha/coin_gacha? gacha_consume_id=32 num=10");
  HasCoins(199);
  EXPECT_EQ(Scout(3)->CachaInfoList.size(), 1u);
}

TEST_F(Catalogue, ADailyDrawComesBackAtThreeAndWinsOverATotal) {
  HasScout(2, 2);
  Has("gacha_consume",
      R"({"id":21,"gacha_id":2,"consume_type":2,"get_num":1,"available_count":1,"available_count_daily":1})");
  const auto canDrawAfter = [](const char* last) {
    Has("user_gacha", fmt::format(R"({{"id":1,"user_id":3,"gacha_consume_id":21,"count":5,"updated_at":"{}"}})", last));
    return Scout(2)->CachaInfoList.at(0)->CanGacha();
  };
  // The count of 5 is over the total of 1, yet a last draw before three o'clock frees the option
  // again. One second later it belongs to the current day and blocks it.
  EXPECT_TRUE(canDrawAfter("2020-09-13 02:59:59"));
  EXPECT_FALSE(canDrawAfter("2020-09-13 03:00:00"));
}

TEST_F(Catalogue, RarityAndGrowthOfPrizes) {
  Has("card", R"({"id":5,"rarity":3})");
  Has("gacha_table", R"({"id":1,"prize_type":5,"prize_id":5})", R"({"id":2,"prize_type":1,"prize_amount":50})");
  EXPECT_EQ(Scout::GetRare({1}), 3);
  EXPECT_EQ(Scout::GetRare({2}), 4);
  EXPECT_EQ(Scout::GetRare({99}), 1);

  ScoutActInfo draw;
  // The third numbers add up to the conversion, 5 + 10 = 15. The last prize has no amount of its
  // own here and takes 50 from its table row.
  draw.Result = {{1, 4, 5}, {1, 4, 10}, {2}};
  const Scout::ScoutResultInfo result(draw);
  EXPECT_EQ(result.IsConversion(), 15);
  EXPECT_FALSE(result.IsLimitBreak());
  EXPECT_EQ(result.ResultItem.at(2).Num, 50);
}
}  // namespace
