// What many screens ask: battle points, ranks, counts, boosts, conditions in words.
#include <fmt/format.h>
#include <gtest/gtest.h>
#include "app/time_info.h"
#include "net/client_api.h"
#include "net/db_manager.h"
#include "net/detail_base.h"
#include "net/item_manager.h"
#include "net/item_manager_base.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "net/use_item_base.h"
#include "support/rows.h"

using Utility::Const::ItemType;
namespace ClientAPI = Utility::ClientAPI;
namespace ItemManager = Utility::ItemManager;

// Checks the sums and texts that screens show, using a handful of rows written as JSON. All but
// the last test store the rows their question needs and then ask the records, ClientAPI,
// ItemManager or the detail and use-item objects, which look at the tables when asked. Storing a
// row again under the same id changes its values, so a loop can vary one number. The player is
// user 3, and rows of user 4 belong to somebody else.
class RulesTest : public RowsTest {
 protected:
  static DB::Model::User& Player() { return *TableManager<DB::Model::User>::Get(3); }

  static std::string Date(int hours) { return In(hours * kHour); }

  static constexpr std::int64_t now = 1600000000;
};

TEST_F(RulesTest, BattlePointsComeBackOneEveryThreeMinutes) {
  Has("rank_user_table", R"({"id":1,"need_exp":100,"max_BP_add":10})");

  struct Case {
    int secondsToFull, points;
    const char* countdown;
  };

  // BPT is the moment at which the points are full, here at 40 from the user plus 10 from the
  // rank. Every 180 seconds to go, even just begun, cost one point: 540 / 180 = 3 gives 47, while
  // 541 begins a fourth and gives 46. The countdown is the rest of the current step, so 539 - 360
  // = 179 seconds reads 02:59.
  for (auto& c : {Case{540, 47, "あと 00:00 "}, Case{541, 46, "あと 00:01 "}, Case{539, 47, "あと 02:59 "},
                  Case{-10, 50, "あと 00:00 "}}) {
    Has("user", fmt::format(R"({{"id":3,"max_BP":40,"BPT":{}}})", now + c.secondsToFull));
    EXPECT_EQ(Player().GetBP(), c.points) << c.secondsToFull;
    EXPECT_EQ(Player().GetBpRecoveryTimeText(), c.countdown) << c.secondsToFull;
  }
}

TEST_F(RulesTest, Ranks) {
  Has("rank_user_table", R"({"id":1,"need_exp":100})", R"({"id":2,"need_exp":250})", R"({"id":3,"need_exp":450})");
  // need_exp is where a rank ends: 260 has passed 100 and 250, which makes rank 3. 450 - 260 = 190
  // points are missing from a span of 450 - 250 = 200, and the rate is that missing share, .95,
  // not the share already earned.
  Has("user", R"({"id":3,"rank_point":260})");
  EXPECT_EQ(ClientAPI::GetRank(), 3);
  EXPECT_EQ(Player().GetNextRankPont(), 450);
  EXPECT_EQ(Player().GetNeedNextRankPont(), 190);
  EXPECT_EQ(Player().GetNeedNextRankMaxPont(), 200);
  EXPECT_FLOAT_EQ(Player().GetNeedNextRankPontRate(), .95f);
  EXPECT_EQ(Player().GetRank(100), 2);
  EXPECT_EQ(Player().GetRank(9999), 3);  // past the end of the table
}

TEST_F(RulesTest, EnemiesGrowWithThePlayersVisits) {
  Has("quest", R"({"id":7,"type":2,"status_min_rate":100,"status_max_rate":200})",
      R"({"id":8,"type":1,"status_min_rate":100,"status_max_rate":200})");
  Has("quest_wave", R"({"id":70,"quest_id":7})", R"({"id":71,"quest_id":7})");
  Has("quest_wave_enemy", R"({"id":1,"wave_id":71,"type":1,"enemy_id":4})",
      R"({"id":2,"wave_id":71,"type":2,"enemy_id":5})");
  Has("card", R"({"id":5,"max_level":80})");
  auto& quest = *TableManager<DB::Model::Quest>::Get(7);
  EXPECT_EQ(TableManager<DB::Model::Quest>::Get(8)->GetStatusRate(), 200);
  EXPECT_EQ(quest.GetStatusRate(), 100);
  // Going from 200 clears back to zero brings the rate back to 100, so it follows the stored count
  // and keeps nothing from an earlier call.
  for (auto [clears, rate] : {std::pair{39, 160}, {79, 200}, {200, 200}, {0, 100}}) {
    Has("user_quest", fmt::format(R"({{"id":1,"user_id":3,"quest_id":7,"clear_count":{}}})", clears));
    EXPECT_EQ(quest.GetStatusRate(), rate) << clears;
  }
}

TEST_F(RulesTest, TheParkGrowsWithItsAreas) {
  Has("area_level_table", R"({"id":201001,"area_id":201,"area_lv":1,"need_area_exp":10,"park_exp":5})",
      R"({"id":201002,"area_id":201,"area_lv":2,"need_area_exp":50,"park_exp":30})");
  Has("park_rank_table", R"({"id":1,"rank":1,"need_park_rank_point":5})",
      R"({"id":2,"rank":2,"need_park_rank_point":20})",
      R"({"id":4,"rank":4,"need_park_rank_point":100,"park_rank":"★4"})");
  EXPECT_EQ(ClientAPI::GetParkRank(), 2);  // exactly 5 points have passed rank 1
  EXPECT_FALSE(ClientAPI::GetIsRankUp());
  EXPECT_EQ(ClientAPI::GetFerrisWheelStatus(), ClientAPI::FerrisWheelStatus::Close);
  // 10 is exactly what level 1 needs, so the area reaches level 2, whose park_exp of 30 takes the
  // park past the 20 points of rank 2.
  Has("user_area", R"({"user_id":3,"area_id":201,"exp":10})");
  EXPECT_TRUE(ClientAPI::GetIsRankUp());
  EXPECT_EQ(ClientAPI::GetFerrisWheelStatus(), ClientAPI::FerrisWheelStatus::Opening);
  // Opening is answered once and Opened after that: asking changes the answer, so these two calls
  // can't be merged.
  EXPECT_EQ(ClientAPI::GetFerrisWheelStatus(), ClientAPI::FerrisWheelStatus::Opened);
}

TEST_F(RulesTest, ABoostHoldsOnlyInItsTime) {
  using Place = ClientAPI::BoostParentObject;
  Has("boost",
      fmt::format(R"({{"id":1,"scene_id":2,"effect_type":1,"rate":50,"open_at":"{}","close_at":"{}"}})", Date(-1),
                  Date(1)),
      fmt::format(R"({{"id":2,"scene_id":3,"effect_type":1,"rate":30,"open_at":"{}","close_at":"{}"}})", Date(-1),
                  Date(1)));
  EXPECT_EQ(ClientAPI::BoostFlag(Place::BattleStart), ClientAPI::BoostType::BPCostHalf);
  // Half of 7 is 3.5, and the fraction is dropped.
  EXPECT_EQ(ClientAPI::BoostRateResult(Place::BattleStart, 7), 3);
  EXPECT_EQ(ClientAPI::BoostFlag(Place::EventShow), ClientAPI::BoostType::Invalide);
  // The very second at which the boost closes no longer belongs to it, so the full 7 is due again.
  TimeInfo::SetServerTime(now + 3600);
  EXPECT_EQ(ClientAPI::BoostRateResult(Place::BattleStart, 7), 7);
}

TEST_F(RulesTest, EventsStayListedForAWhile) {
  int id = 0;
  // Each pair lies on either side of a limit: kind 1 stays for less than 72 hours after its end,
  // kind 2 for less than 48, and kind 9 goes the moment it ends. Ids 1, 3 and 5 remain, the one
  // still running in front.
  for (auto [kind, hours] : {std::pair{1, -71}, {1, -72}, {2, -47}, {2, -48}, {9, 1}, {9, 0}})
    Has("event", fmt::format(R"({{"id":{},"kind":{},"open_start_date":"{}","open_end_date":"{}"}})", ++id, kind,
                             Date(-200), Date(hours)));
  EXPECT_EQ(ClientAPI::GetEventList(), (std::vector<std::int64_t>{5, 1, 3}));
}

TEST_F(RulesTest, OnlyThePlayersOwnThingsCount) {
  Has("item", R"({"id":4201,"name":"Ticket","image_id":"S1","amount_limit":99})", R"({"id":4202})");
  Has("user_item", R"({"id":1,"user_id":4,"item_id":4201,"amount":50})",
      R"({"id":2,"user_id":3,"item_id":4201,"amount":5})", R"({"id":3,"user_id":3,"item_id":4201,"amount":6})",
      R"({"id":4,"user_id":3,"item_id":4202,"amount":5})", R"({"id":5,"user_id":3,"item_id":4202,"amount":6})");
  Has("user_diamond", R"({"id":1,"type":1,"amount":30})", R"({"id":2,"type":2,"amount":4})");
  Has("user_decoration", R"({"id":1,"user_id":4,"decoration_id":9})", R"({"id":2,"user_id":3,"decoration_id":9})");
  Has("unit", R"({"id":201})");
  Has("user_unit", R"({"id":1,"user_id":4,"unit_id":201})", R"({"id":2,"user_id":3,"unit_id":201})");
  EXPECT_EQ(ClientAPI::GetUserUnit(*TableManager<DB::Unit>::Get(201))->id, 2);
  // The player's two rows of 4201 count as 5, the first alone, while the same amounts of 4202 add
  // up to 11.
  EXPECT_EQ(ItemManager::GetNum(ItemType::ITEM, 4201), 5);
  EXPECT_EQ(ItemManager::GetNum(ItemType::ITEM, 4202), 11);
  EXPECT_EQ(ItemManager::GetNum(ItemType::DIA), 34);
  EXPECT_EQ(ItemManager::GetNum(ItemType::PAID_DIA), 4);
  EXPECT_EQ(ItemManager::GetItem(ItemType::ITEM, 4201)->Num, 5);
  EXPECT_EQ(ItemManager::GetItem(ItemType::DECO, 9)->Num, 1);
  // A count that is passed in wins over the 34 owned, even when it is zero.
  EXPECT_EQ(ItemManager::GetItem(ItemType::DIA, 0, 0)->Num, 0);
  EXPECT_EQ(ItemManager::GetItem(ItemType::STORY, 1)->BundleID, "99999");
  EXPECT_GT(ItemManager::GetItem(ItemType::DECO, 9)->GetRemainingTime().Days(), 36500) << "furniture never expires";
  EXPECT_FALSE(ItemManager::GetItem(ItemType::SET, 1));
  EXPECT_EQ(ItemManager::GetLimitNum(ItemType::ITEM, 4201), 99);
}

TEST_F(RulesTest, ConditionsInWords) {
  Has("item", R"({"id":1,"name":"食パン"})", R"({"id":2,"name":"コーラ"})");
  Has("team", R"({"id":1,"name":"P"})");
  Has("area", R"({"id":201,"name":"スペース"})");
  Has("park_rank_table", R"({"id":3,"rank":3,"park_rank":"★3"})");

  struct Case {
    const char *className, *detail, *value, *text;
  };

  // Placeholders take the value of the same name, and known ids become names. An id that isn't
  // found reads as "any", and a placeholder that gets no value stays in the text. The second and
  // the last value keep their backslashes, because these are raw strings, so quotes that are still
  // escaped must be understood too.
  for (auto& c : std::vector<Case>{
           {"Battle", "{id} {value} {count}", R"({"id":2,"value":5,"count":3})", "中級 5 3"},
           {"Battle", "{id}", R"({\"id\":9})", "いずれか"},
           {"Scout", "{id}", R"({"id":7})", "いずれかのガチャ"},
           {"ParkRank", "{id}{count}", R"({"count":3})", "{id}★3"},
           {"TeamBuff", "{id}{type}{buff}", R"({"id":1,"type":2,"buff":10})", "P攻撃力10"},
           {"TradeCharacter", "{id}{count}", R"({"id":1,"count":3})", "交換キャラクター{count}"},
           {"AttractionLv", "{id}を{count}", R"({"id":201,"count":3})", "スペースを3"},
           {"item", "{id}{count}", R"({"id":1,"count":3})", "{id}3"},
           {"Item", "{id}{count}", "", "{id}{count}"},
           {"ItemList", "{id}x{count}", R"([{\"id\":1,\"count\":2}, {\"id\":2,\"count\":3}])", "食パンx2\nコーラx3"},
       }) {
    auto detail = Utility::ValuePurse::DetailData(c.detail, c.value, c.className);
    EXPECT_EQ(detail->GetDetail(), c.text);
    // The second call shows that the first has not used up the template.
    EXPECT_EQ(detail->GetDetail(), c.text);
  }
  EXPECT_EQ(Utility::ValuePurse::DetailData("", R"({"count":5})", "Area")->GetProgress(), 5);
  EXPECT_EQ(Utility::ValuePurse::DetailData("", R"({"count":0})", "Area")->GetProgress(), 1);
}

TEST_F(RulesTest, ItemsThatCanBeUsed) {
  Has("item", R"({"id":1,"cls_name":"TimeLeap","value":"{\"type\":1}"})", R"({"id":2,"cls_name":"timeleap"})");
  Has("user_item", R"({"id":2,"user_id":4,"item_id":1,"amount":0})", R"({"id":1,"user_id":3,"item_id":1,"amount":1})");
  Has("area", R"({"id":201,"name":"スペース"})");
  Has("work", R"({"id":1,"kind":2,"area_id":201})", R"({"id":2,"kind":1,"area_id":201})");
  // The class names differ only in case, yet the first item depends on the user's item_time_status
  // and the second on the rows in user_work.
  auto day = Utility::UseItemPurse::ItemData(*TableManager<DB::Item>::Get(1)),
       work = Utility::UseItemPurse::ItemData(*TableManager<DB::Item>::Get(2));
  EXPECT_TRUE(day->CanUse());  // it is night
  Has("user", fmt::format(R"({{"id":3,"item_time_status":1,"item_time_expire_date":"{}"}})", Date(0)));
  EXPECT_FALSE(day->CanUse());
  EXPECT_NE(day->GetUseText().find(">昼<"), std::string::npos);
  Has("user_work", R"({"id":1,"work_id":1})");
  EXPECT_TRUE(work->CanUse());
  // Work 1, of kind 2, left the item usable; an open work of kind 1 bars it.
  Has("user_work", R"({"id":2,"work_id":2})");
  EXPECT_FALSE(work->CanUse());
  EXPECT_EQ(work->GetResultText(1), "・スペース\n");
}

class Bag : public ItemManagerBase<Bag, int> {
 public:
  int GetMaxCapacity(std::uint32_t) const override { return 10; }
};

TEST_F(RulesTest, ABagTakesWhatFits) {
  Bag bag;
  int left = 0;
  // AddItem returns what the bag then holds and puts what found no room into left: 8 + 5 = 13
  // against a capacity of 10 leaves 3. Taking away more than there is stops at zero.
  EXPECT_EQ(bag.AddItem(1, 8, left), 8);
  EXPECT_EQ(bag.AddItem(1, 5, left), 10);
  EXPECT_EQ(left, 3);
  EXPECT_EQ(bag.AddItem(1, -20, left), 0);
  EXPECT_EQ(bag.GetOwnedItemNum(1), 0);
}
