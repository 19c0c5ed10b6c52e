// Requests: queue, failures and their popups, retry.
#include <gtest/gtest.h>
#include "app/app_scene_manager.h"
#include "assets/loading_ui.h"
#include "net/api_manager.h"
#include "net/db_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/records/items.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "support/folder_test.h"
#include "support/game_server.h"

using Strings = std::vector<std::string>;

class RequestTest : public FolderTest {
 protected:
  // The stored id is what turns up as user_id=3 at the end of the calls expected below.
  RequestTest() { Prefs().Set("user_id", "3"); }

  // Runs before the members are destroyed, so no task left over can still write to events or reach
  // the server.
  ~RequestTest() override { Loop::Reset(); }

  static void Steps(int frames) {
    while (frames--) Loop::Step(1 / 60.0);
  }

  // Notes "deck/get" when it succeeds, "done" when the caller goes on.
  void Ask(std::string path, APIManager::Params params = {}) { DBManager::Instance().StartTask(Asking(path, params)); }

  // The parameters are taken by value because the coroutine keeps them across co_await; references
  // to the caller's temporaries would dangle by then. "done" is noted whenever the caller resumes,
  // with or without a reply.
  Task Asking(std::string path, APIManager::Params params) {
    co_await APIManager::Get(path, {anyone, [this, path] { events.push_back(path); }},
                             {anyone, [this] { events.push_back("failed"); }}, params);
    events.push_back("done");
  }

  // Empties the list, so each check sees only what happened since the last one.
  Strings Events() { return std::exchange(events, {}); }

  // Gives an empty text when no popup exists, so it can be compared without asking first.
  static std::string Shown(const char* what) {  // a text of the popup that is up
    Ref<Object> popup = FindObject("ErrorPopup(Clone)");
    return popup ? popup->FindBelow(what)->Get<Text>()->text : "";
  }

  static void Press(const char* button) {
    FindObject("ErrorPopup(Clone)")->FindBelow(button)->Get<Button>()->clicked();
  }

  GameServer server;
  Strings events;
};

TEST_F(RequestTest, OneAtATimeInTheOrderOfAsking) {
  // The caller's own user_id=7 is kept and the stored 3 is added behind it. The list 4,5 travels
  // as one value, with its comma escaped as %2C.
  Ask("deck/get", {{"no", 1}, {"ids", std::vector<int>{4, 5}}, {"user_id", 7}});
  Ask("gacha/get?");
  // Asking only queues; nothing is sent before the first frame.
  EXPECT_EQ(server.Calls().size(), 0u);
  Steps(10);
  EXPECT_EQ(server.Calls(), (Strings{"deck/get no=1&ids=4%2C5&user_id=7&user_id=3", "gacha/get user_id=3"}));
  EXPECT_EQ(Events(), (Strings{"deck/get", "done", "gacha/get?", "done"}));
  Steps(90);
  EXPECT_FALSE(LoadingManager::GetLoadingUI()->GetDownLoadProgressBar()->GetObject().Active())
      << "the count of transfers has seen both end";
}

TEST_F(RequestTest, ARetrySendsTheRequestThatFailedAndSucceedsOnce) {
  // Replies to the same path are used up in order: the first try meets 402, the retry gets the
  // item.
  server.Reply("shop/purchase", R"({"rc":402})");
  server.Reply("shop/purchase", R"({"DB":"{\"item\":\"{\\\"id\\\":5}\"}"})");
  Ask("shop/purchase", {{"shop_id", 9}});
  Ask("deck/get");
  Steps(20);
  EXPECT_EQ(Shown("Message"), "予期せぬエラーが発生いたしました。\ncode :402");
  EXPECT_TRUE(ErrorPopUpManager::IsOpenPopup());
  // Even after 20 frames deck/get has not been sent: the queue stands still while the popup waits
  // for an answer.
  EXPECT_EQ(server.Calls(), (Strings{"shop/purchase shop_id=9&user_id=3"}));
  EXPECT_EQ(Events(), Strings());
  Press("OkBtn");
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  Steps(20);
  // Calls() starts afresh after each look, so the purchase listed here is the retry, with the same
  // parameters. It comes before deck/get, which keeps its place behind it.
  EXPECT_EQ(server.Calls(), (Strings{"shop/purchase shop_id=9&user_id=3", "deck/get user_id=3"}));
  EXPECT_EQ(Events(), (Strings{"shop/purchase", "done", "deck/get", "done"}));
  EXPECT_TRUE(TableManager<DB::Item>::Get(5));
}

TEST_F(RequestTest, ClosingTheFailureLetsTheCallerGoOnWithoutAReply) {
  server.Reply("migration/execute", R"({"rc":60100})");
  Ask("migration/execute");
  Steps(5);
  EXPECT_EQ(Shown("Title"), "引き継ぎエラー");
  Press("CancelBtn");
  Ask("deck/get");
  Steps(10);
  // The first "done" stands without a path or "failed" before it: the caller resumed, but neither
  // callback ran.
  EXPECT_EQ(Events(), (Strings{"done", "deck/get", "done"}));
}

TEST_F(RequestTest, WhatNoReplyCanBeMadeOf) {
  struct Case {
    const char* body;
    int status;
    Strings events;
    const char* message;
  };

  const char* fatal = "通信エラーが発生しました。\nタイトルに戻ります。";
  // Three outcomes: a harmless body counts as success, an unusable one stops the caller without
  // any callback, and status 500 calls the failure callback but does not let the caller go on.
  for (auto& c : std::vector<Case>{
           {"[]", 200, {"a/b", "done"}, ""},  // nothing to say, but no failure
           {"", 200, {"a/b", "done"}, ""},
           {"{\"rc\":\"200\"}", 200, {"a/b", "done"}, ""},
           {"<html>", 200, {}, fatal},
           {"{\"rc\":200,\"error\":1}", 200, {}, fatal},
           {"", 500, {"failed"}, fatal},
       }) {
    server.Reply("a/b", c.body, c.status);
    Ask("a/b");
    Steps(5);
    EXPECT_EQ(Events(), c.events) << c.body << c.status;
    EXPECT_EQ(ErrorPopUpManager::IsOpenPopup() ? Shown("Message") : "", c.message) << c.body << c.status;
    if (ErrorPopUpManager::IsOpenPopup()) {
      // The reset clears the popup and the stuck request. Folder and server address have to be set
      // again after it, or the next request would not reach this server.
      Loop::Reset();
      Paths::Use(folder);
      Config::Set("server", server.url);
    }
    Ask("x/y");
    Steps(5);
    // Drops the events of x/y so that they do not show up in the next case.
    Events();
  }
  // An HTTP error without a word of the server's, and damaged bodies.
  for (std::string body : {"not packed", "", "\x1f\x8b cut"}) {
    // The length of the body makes the path, so each body has its own: c/10, c/0 and c/6.
    server.Raw("c/" + std::to_string(body.size()), body, body.empty() ? 404 : 200);
    Ask("c/" + std::to_string(body.size()));
    Steps(5);
    // The 404 reaches the failure callback, while a body that cannot be unpacked reaches neither
    // callback; both show the same message.
    EXPECT_EQ(Events(), body.empty() ? Strings{"failed"} : Strings());
    EXPECT_EQ(Shown("Message"), fatal) << body;
    Loop::Reset();
    Paths::Use(folder);
    Config::Set("server", server.url);
  }
}

TEST_F(RequestTest, ASilentServerIsGivenUpAfterAMinuteAlsoInAPause) {
  Http::LetTimeRun guard;
  // Game time stands still, so the limit can only be reached if it is counted in real time.
  Clock::scale = 0;
  server.silent = true;
  Ask("battle/result");
  // After 59 steps of one second the request must still be waiting; the two steps below carry it
  // past 60.
  for (int second = 0; second < 59; ++second) Loop::Step(1);
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  Loop::Step(1);
  Loop::Step(1);
  EXPECT_EQ(Shown("Message"), "通信エラーが発生しました。\nタイトルに戻ります。");
  EXPECT_EQ(Events(), Strings());
}

TEST_F(RequestTest, ATypedResultComesAfterTheRows) {
  server.cookie = "sid=12; path=/";
  server.Reply(
      "user/login",
      "{\"DB\":\"{\\\"user\\\":[\\\"{\\\\\\\"id\\\\\\\":3,\\\\\\\"kiseki\\\\\\\":8}\\\"]}\",\"MSN\":\"{\\\"cleared\\\":"
      "[\\\"4\\\"],\\\"comp_count\\\":2}\",\"API\":\"{\\\"user_id\\\":3,\\\"master_version\\\":\\\"a\\nb\\\"}\"}");
  std::string heard;
  DBManager::Instance().StartTask(
      APIManager::Get<API::UserLogin>("user/login", {anyone, [&](std::optional<API::UserLogin> login) {
    // The row and the mission result are read inside the callback, so both must be stored before
    // it runs. The expected text is the version followed by kiseki 8 and comp_count 2.
    heard = login->master_version + std::to_string(TableManager<DB::Model::User>::Get(3)->kiseki) +
            std::to_string(APIManager::missionResult->comp_count);
  }}));
  Steps(5);
  // The inner JSON holds a real line break within the version. It must come out as a backslash and
  // an n, not break the parsing.
  EXPECT_EQ(heard, "a\\nb82");
  // Only the part of the cookie before the semicolon is kept.
  EXPECT_EQ(APIManager::GetHsHeader(), "sid=12");
}

// Stands for a screen whose request is bound to its own life: both the task and the callback
// belong to the component.
class Asker : public Component {
 public:
  FIELDS()
  int answers = 0;

  void OnReply() { ++answers; }

  Task Ask() { co_await APIManager::Get("deck/get", {this, &Asker::OnReply}); }
};
REGISTER(Asker, Component)

TEST_F(RequestTest, ASceneThatLeavesGetsNoReplyAndHoldsUpNobody) {
  server.Reply("deck/get", R"({"DB":"{\"item\":\"{\\\"id\\\":5}\"}"})");
  auto asker = Object::Create("Screen")->Add<Asker>();
  asker->StartTask(asker->Ask());
  // The screen goes while its request is still under way. The rows of the reply must be stored all
  // the same, and the next request must get its turn.
  DestroyNow(asker->GetObject());
  Ask("present_box/get");
  Steps(8);
  EXPECT_TRUE(TableManager<DB::Item>::Get(5));  // what the server did is not lost
  EXPECT_EQ(Events(), (Strings{"present_box/get", "done"}));
}

TEST_F(RequestTest, TheSecondStartAsksOnlyForTablesThatChanged) {
  // Acts as a new start of the program: memory is cleared, but the folder stays, so what the last
  // start saved is found again. Returns the calls of this start alone.
  auto start = [&] {
    Loop::Reset();
    Paths::Use(folder);
    Config::Set("server", server.url);
    DBManager::Deserialize();
    Steps(20);
    EXPECT_FALSE(*DBManager::InProgress);
    return server.Calls();
  };
  server.Raw(
      "raw/table_hash.json",
      R"({"whole":"1","list":[{"name":"item","hash":"a"},{"name":"hero_road","hash":"b"},{"name":"unheard_of","hash":"c"}]})");
  server.Reply(
      "db/master_data",
      R"({"DB":"{\"item\":[\"{\\\"id\\\":1,\\\"name\\\":\\\"old\\\"}\"],\"hero_road\":[\"{\\\"id\\\":2}\"]}"})");
  // With nothing saved, the tables are asked for without a list. The second start finds the same
  // hashes and sends no such request.
  EXPECT_EQ(start(), (Strings{"raw/table_hash.json", "db/master_data"}));
  EXPECT_EQ(start(), (Strings{"raw/table_hash.json"}));
  EXPECT_EQ(TableManager<DB::Item>::Get(1)->name, "old");

  server.Raw("raw/table_hash.json",
             R"({"whole":"2","list":[{"name":"item","hash":"new"},{"name":"hero_road","hash":"b"}]})");
  server.Reply("db/master_data", R"({"DB":"{\"item\":[\"{\\\"id\\\":1,\\\"name\\\":\\\"new\\\"}\"]}"})");
  // Only the hash of item changed, so only that table is named. The hero_road row below must then
  // come from the cache.
  EXPECT_EQ(start(), (Strings{"raw/table_hash.json", "db/master_data table_list_csv=item"}));
  EXPECT_TRUE(TableManager<DB::Model::HeroRoad>::Get(2));
  EXPECT_EQ(start(), (Strings{"raw/table_hash.json"}));

  // A row that the server no longer has goes, also from the cache.
  server.Raw("raw/table_hash.json",
             R"({"whole":"3","list":[{"name":"item","hash":"new"},{"name":"hero_road","hash":"none"}]})");
  server.Reply("db/master_data", R"({"DB":"{\"hero_road\":[]}"})");
  start();
  // The start before this one fetched the empty table. This one loads from the cache alone, so the
  // row must be gone there too.
  EXPECT_EQ(start(), (Strings{"raw/table_hash.json"}));
  EXPECT_FALSE(TableManager<DB::Model::HeroRoad>::Get(2));

  server.Raw("raw/table_hash.json", "", 500);  // the server is gone: the last tables do
  start();
  EXPECT_TRUE(TableManager<DB::Item>::Get(1));
}

TEST_F(RequestTest, AStartThatIsCutOffLeavesNoOldTableBehind) {
  // The remainder by 6 gives every cut-off point from 0 to 5 frames three times in 18 versions.
  // The area table changes only at versions 4, 8, 12 and 16, so most starts mix a new table with a
  // cached one.
  for (int version = 1; version <= 18; ++version) {
    // One table changes each time, one now and then.
    std::string v = std::to_string(version), kept = std::to_string(version / 4);
    server.Raw("raw/table_hash.json", R"({"whole":")" + v + R"(","list":[{"name":"item","hash":")" + v +
                                          R"("},{"name":"area","hash":")" + kept + R"("}]})");
    server.Reply("db/master_data", R"({"DB":"{\"item\":[\"{\\\"id\\\":1,\\\"name\\\":\\\")" + v +
                                       R"(\\\"}\"],\"area\":[\"{\\\"id\\\":1,\\\"name\\\":\\\")" + kept +
                                       R"(\\\"}\"]}"})");
    // The first start is cut off after so few frames, and the second has 20 to finish from
    // whatever the first left in the folder.
    for (int frames : {version % 6, 20}) {  // ended after some frames, then started again
      Loop::Reset();
      Paths::Use(folder);
      Config::Set("server", server.url);
      DBManager::Deserialize();
      Steps(frames);
    }
    ASSERT_FALSE(*DBManager::InProgress);
    // If a new hash were saved before its rows, the second start would take the table for current
    // and still show the old name here.
    EXPECT_EQ(TableManager<DB::Item>::Get(1)->name, v);
    EXPECT_EQ(TableManager<DB::Area>::Get(1)->name, kept);
  }
}
