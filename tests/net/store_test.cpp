// The data store: what replies and cache files make of the tables.
#include <gtest/gtest.h>
#include <chrono>
#include <filesystem>
#include "net/db_manager.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "support/folder_test.h"

// Feeds replies to DBManager as text and looks at what TableManager then holds. A reply maps table
// names to rows, and each row is itself JSON inside a string, hence the layers of backslashes.
// Merging and deleting are tasks spread over frames, so Run steps the loop until they end, and
// only then may a test read the tables.
class StoreTest : public FolderTest {
 protected:
  static int Run(Task task) {  // how many frames it takes
    auto handle = DBManager::Instance().StartTask(std::move(task));
    int frames = 0;
    // A task that is already done when StartTask returns counts as zero frames.
    for (; handle.Running(); ++frames) Loop::Step(1 / 60.0);
    return frames;
  }

  static int Merge(const std::string& text) { return Run(DBManager::SetList(text, false)); }

  static std::string Rows(int from, int count) {  // of the table "item"
    std::string rows;
    // Json::Write turns the row's text into a quoted JSON string, the form in which rows stand in
    // a reply.
    for (int i = from; i < from + count; ++i) rows += (rows.empty() ? "" : ",") + Json::Write(Ticket(i));
    return "[" + rows + "]";
  }

  static std::string Ticket(int id) {
    return "{\"id\":\"" + std::to_string(id) +
           "\",\"name\":\"Ticket\",\"detail\":\"a\\\\\\\\nb\",\"type\":3,\"rarity\":\"2\",\"expire_day\":\"2020-01-31 "
           "23:59:59\",\"amount_limit\":99,\"image_id\":\"S\"}";
  }
};

TEST_F(StoreTest, ARowChangesOnlyTheFieldsThatItNames) {
  Merge(
      R"({"user_card":["{\"id\":7,\"card_id\":12,\"exp\":40}","{\"id\":8,\"card_id\":13}"],"item":"{\"id\":\"1201\",\"name\":\"a\\\\\\\\nb\",\"expire_day\":\"2020-01-31 23:59:59\"}"})");
  DB::UserCard* card = TableManager<DB::UserCard>::Get(7);
  ASSERT_TRUE(card);
  Merge(R"({"user_card":["{\"id\":\"7\",\"exp\":\"41\",\"unknown\":5}"],"no_such_table":["{}"]})");
  // The row is updated in place, so pointers from before the merge stay valid, and the key is
  // found as text or as a number.
  EXPECT_EQ(TableManager<DB::UserCard>::Get("7"), card);
  EXPECT_EQ(card->exp, 41);
  EXPECT_EQ(card->card_id, 12);
  EXPECT_EQ(TableManager<DB::UserCard>::GetData().size(), 2);

  DB::Item* item = TableManager<DB::Item>::Get(1201);  // one row without its array
  ASSERT_TRUE(item);
  // The eight backslashes of the reply are four after the outer parse and two after the inner one;
  // the store turns those and the n into a real line break.
  EXPECT_EQ(item->name, "a\nb");
  EXPECT_EQ(item->expire_day, DateTime::Of(2020, 1, 31, 23, 59, 59));
  // A null empties its field, unlike a field that is left out, which keeps its value.
  Merge(R"({"item":["{\"id\":1201,\"name\":null,\"expire_day\":null}"]})");
  EXPECT_EQ(item->name, "");
  EXPECT_FALSE(item->expire_day);
}

TEST_F(StoreTest, KeysFollowTheClassOfTheTable) {
  // The key of user_area is made of user and area, joined by an underscore. Text that is no row,
  // or a row without its key, is dropped.
  Merge(R"({"user_area":["{\"user_id\":\"100000003\",\"area_id\":\"201\",\"exp\":\"40\"}"],
            "user_event_exchange_goods":["{\"event_id\":1,\"exchange_count\":2}","{\"exchange_count\":3}"],
            "hero_road":["{\"id\":5,\"reward_value\":\"{\\\\\\\"hp\\\\\\\":120}\"}"],
            "petit_adv":["{\"id\":6,\"talk_json\":\"[{\\\\\\\"t\\\\\\\":1,\\\\\\\"i\\\\\\\":7,\\\\\\\"s\\\\\\\":\\\\\\\"VO_Hero0012\\\\\\\",\\\\\\\"c\\\\\\\":\\\\\\\"a\\\\nb\\\\\\\"}]\"}"],
            "velquin_expire_date":["{\"id\":1}"], "item":["no row","{\"name\":\"no key\"}"]})");
  ASSERT_TRUE(TableManager<DB::UserArea>::Get("100000003_201"));
  ASSERT_EQ(TableManager<DB::UserEventExchangeGoods>::GetData().size(), 1);
  EXPECT_EQ(TableManager<DB::UserEventExchangeGoods>::GetData()[0].event_id, 1);
  // Both rows went into one: the second names no event, so event_id stays 1 while the count
  // becomes 3.
  EXPECT_EQ(TableManager<DB::UserEventExchangeGoods>::GetData()[0].exchange_count, 3);
  EXPECT_EQ(TableManager<DB::Model::HeroRoad>::Get(5)->GetRewardValue(), 120);
  auto* talk = TableManager<DB::Model::PetitAdv>::Get(6);
  ASSERT_EQ(talk->talk_json.size(), 1u);
  EXPECT_EQ(talk->talk_json[0].c, "a\nb");
  EXPECT_TRUE(TableManager<DB::VelquinExpireDate>::IsExistData());
  EXPECT_FALSE(TableManager<DB::Item>::IsExistData());
}

TEST_F(StoreTest, ARemovedRowLeavesItsTableAndStaysReadable) {
  Merge(R"({"user_area":["{\"user_id\":3,\"area_id\":201,\"exp\":40}","{\"user_id\":3,\"area_id\":301,\"exp\":1}"]})");
  DB::UserArea* area = TableManager<DB::UserArea>::Get("3_201");
  Run(DBManager::DelList(R"({"user_area":"3_201","item":["1"]})", false));
  EXPECT_FALSE(TableManager<DB::UserArea>::Get("3_201"));
  // The table has let go of the row, but a pointer taken earlier can still be read.
  EXPECT_EQ(area->exp, 40);
  Run(DBManager::DelList(R"({"user_area":["3_301"]})", false));
  // IsExistData stays true for a table that was filled once, even after its last row has gone.
  EXPECT_TRUE(TableManager<DB::UserArea>::IsExistData());
  EXPECT_TRUE(TableManager<DB::UserArea>::GetData().empty());
}

TEST_F(StoreTest, ListenersHearEachRow) {
  std::string heard;
  DBManager::Stored<DB::Model::User>().Add(
      {anyone, [&](DB::Model::User& user) { heard += std::to_string(user.kiseki) + " "; }});
  Merge(
      R"({"user":["{\"id\":1,\"kiseki\":5}","{\"id\":1,\"kiseki\":6}"],"user_area":["{\"user_id\":3,\"area_id\":201}"]})");
  // Both rows have id 1, yet each is reported with the values it brought, and the row of user_area
  // isn't heard here.
  EXPECT_EQ(heard, "5 6 ");
}

TEST_F(StoreTest, MasterTablesAreCachedPlayersTablesAreNot) {
  Merge(
      "{\"item\":" + Rows(1, 2) +
      R"(,"user_item":["{\"id\":1}"],"user":["{\"id\":1}"],"petit_adv":["{\"id\":6,\"talk_json\":\"[{\\\"c\\\":\\\"x\\\"}]\"}"]})");
  EXPECT_EQ(ListFiles(Paths::Cache() + "/dataList"), (std::vector<std::string>{"DB.Item", "DB.Model.PetitAdv"}));
}

TEST_F(StoreTest, FiftyThousandRowsTakeFiftyFrames) {
  std::string text = "{\"item\":" + Rows(0, 50000) + "}";
  // About a thousand rows are merged in each frame: 999 fit into one, and 2500 need 1000 + 1000 +
  // 500, which makes three.
  EXPECT_EQ(Merge("{\"item\":" + Rows(0, 999) + "}"), 1);
  EXPECT_EQ(Merge("{\"item\":" + Rows(0, 2500) + "}"), 3);
  auto start = std::chrono::steady_clock::now();
  int frames = Merge(text);
  std::printf("50,000 rows: %lld ms\n",
              (long long)std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start)
                  .count());
  EXPECT_GE(frames, 50);
  EXPECT_LE(frames, 70);  // the cache files take some too
  EXPECT_EQ(TableManager<DB::Item>::GetData().size(), 50000);
  EXPECT_EQ(TableManager<DB::Item>::Get(49999)->rarity, 2);
}
