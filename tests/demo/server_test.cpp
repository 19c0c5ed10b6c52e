/*
 * Plays against a demo server of its own in each test, by posting forms as a client would and
 * checking the replies. A Player signs up with user/login, keeps the id from that reply and sends
 * it with each later request. A reply carries a code in rc, table rows in DB and a typed result in
 * API, the latter two as JSON text inside the JSON, so the helpers parse in layers. Time is moved
 * through demo/clock instead of being waited for, also backwards. What the server holds is read
 * back through debug requests, so a test can compare the state before and after a step.
 */
#include <gtest/gtest.h>
#include <algorithm>
#include <chrono>
#include <set>
#include "engine/data.h"
#include "support/demo_server.h"

using engine::DateTime;
using engine::Json::Value;

namespace {
#if __has_feature(address_sanitizer)
// Only the assignment on the left of the comma matters: it runs while the constant is initialised,
// before the tests start a server. The constant itself is just true.
const bool sanitized = (DemoServer::program = "funfair-server-sanitized", true);
#endif
// Text that is no JSON, such as the body of a failed request, becomes an empty Value, and a test
// can ask it for Null().
Value Parse(const std::string& text) { return engine::Json::Parse(text).value_or(Value()); }

// A player who asks by hand.
struct Player {
  explicit Player(const DemoServer& server) : server(server) {
    // The id is still empty here, so Ask sends no user_id and the server creates a new player. If
    // the reply has no user row, at(0) throws and the test fails at once.
    auto user = Rows(Ask("user/login", {{"api_ver", "1.0"}, {"apk_ver", "25"}}), "user").at(0);
    id = user.At("id").Text();
    password = user.At("passwd").Text();
  }

  // The form is taken by value because user_id is added to it. Callers can therefore use one
  // constant form again and again without naming the player themselves.
  Value Ask(const std::string& path, DemoServer::Form form = {}) {
    if (!id.empty()) form.emplace_back("user_id", id);
    return Parse(server.post(path, form));
  }

  static std::vector<Value> Rows(const Value& reply, std::string_view table) {
    std::vector<Value> out;
    // Three layers are parsed: the reply, the text under DB and the text of each row. The parsed
    // tables are held in the loop's own variable so that they outlive the walk over their items.
    for (auto all = Parse(reply.At("DB").Text()); auto& row : all.At(table).Items()) out.push_back(Parse(row.Text()));
    return out;
  }

  // Refused is an answer, too.
  std::int64_t Code(const std::string& path, DemoServer::Form form = {}) {
    return Ask(path, std::move(form)).At("rc").Integer();
  }

  // The typed reply.
  Value Result(const std::string& path, DemoServer::Form form = {}) {
    return Parse(Ask(path, std::move(form)).At("API").Text());
  }

  // The row of a table that has this value, as the server holds it.
  Value Row(std::string_view table, std::string_view field, std::int64_t value) {
    // The first match wins. The rows come from debug/rows and not from a login, which in several
    // tests would itself change what is being looked at.
    for (auto& row : Rows(Ask("debug/rows"), table))
      if (row.At(field).Integer() == value) return row;
    // An empty Value, so that a test can check with Null() that a row does not exist yet.
    return {};
  }

  // Begins a show and reports its end; both must be accepted. Shows of an event pass their own
  // path for the result. The event_id goes along in either case, so one form serves both.
  void Win(const std::string& quest, const std::string& result = "battle/result") {
    EXPECT_EQ(Code("battle/start", {{"quest_id", quest}, {"no", "1"}}), 200) << quest;
    EXPECT_EQ(Code(result, {{"event_id", "3001"}, {"challenge", "{}"}}), 200) << quest;
  }

  // Moves the server's clock and returns at once. A negative number puts it back.
  void Wait(std::int64_t seconds) { server.post("demo/clock", {{"add", std::to_string(seconds)}}); }

  // Held by reference, so a test must declare the server before its players.
  const DemoServer& server;
  std::string id, password;
};

constexpr std::int64_t kDay = 86400;

// Of the store, for one payment.
std::string Receipt(const Player& player, const std::string& transaction, const std::string& product) {
  // The payload is itself JSON inside a JSON string, hence the escaped quotes around the product.
  // The player's id is written as a number, without quotes.
  return R"({"Store":"demo","TransactionID":")" + transaction + R"(","Payload":"{\"product\":\")" + product +
         R"(\",\"player\":)" + player.id + R"(}"})";
}
}  // namespace

TEST(DemoServer, APlayerOutlivesItAndLogsInWithThePasswordOfTheFirstReplyAlone) {
  DemoServer server;
  Player player(server);
  // The same server object goes on after the restart, so whatever the next login finds must have
  // been kept outside the stopped process.
  server.restart();
  auto again = player.Ask("user/login", {{"passwd", player.password}});
  EXPECT_FALSE(Parse(again.At("API").Text()).At("is_new").Flag());
  EXPECT_EQ(Player::Rows(again, "user_card").size(), 10u);
  EXPECT_EQ(player.Ask("user/login", {{"passwd", "guess"}}).At("rc").Integer(), 401);
}

TEST(DemoServer, ARefusedRequestChangesNothingAndALostReplyHasChangedAll) {
  DemoServer server;
  Player player(server);
  auto kiseki = [&] { return Player::Rows(player.Ask("user/login"), "user").at(0).At("kiseki").Integer(); };
  // Refused because the player has 10'000 kiseki and offers 999'999. The check after the next
  // request shows that neither refusal took any.
  EXPECT_EQ(player.Ask("card/add_exp", {{"card_id", "110201001"}, {"kiseki", "999999"}}).At("rc").Integer(), 409);
  // Somebody else's row.
  EXPECT_EQ(player.Ask("deck/update_card", {{"no", "1"}, {"user_card_id_csv", "100000003"}}).At("rc").Integer(), 404);
  EXPECT_EQ(kiseki(), 10'000);
  // With late set, the request is carried out and only its reply is lost: the test sees no
  // readable answer, yet 10'000 - 100 = 9'900 kiseki remain. The path is named, so the login that
  // reads the balance is not hit.
  server.post("demo/fail", {{"path", "card/add_exp"}, {"status", "500"}, {"late", "1"}});
  EXPECT_TRUE(player.Ask("card/add_exp", {{"card_id", "110201001"}, {"kiseki", "100"}}).Null());
  EXPECT_EQ(kiseki(), 9'900);
}

TEST(DemoServer, WhatCannotBeKeptOrCountedIsRefused) {
  DemoServer server;
  Player player(server);
  const std::string most = "9223372036854775807";

  struct Step {
    const char* path;
    DemoServer::Form form;
  };

  // The byte FF never occurs in UTF-8, and E3 81 is a character of three bytes cut off after the
  // second. The number is the largest that 64 signed bits hold, so adding to it or multiplying it
  // would overflow. The receipt carries an escaped zero character in its transaction. Each must be
  // answered with 400, not with a crash or a shortened value.
  for (auto& [path, form] :
       std::vector<Step>{{"my_profile/edit", {{"user_name", "\xFF"}}},
                         {"deck/update_name", {{"no", "1"}, {"name", "\xE3\x81"}}},
                         {"card/add_exp", {{"card_id", "110201001"}, {"kiseki", most}}},
                         {"gondola/inject_item", {{"unit_id", "201"}, {"value", most}}},
                         {"event_battle/get_ranking", {{"event_id", "3001"}, {"start", most}, {"end", most}}},
                         {"purchacing/verification", {{"receipt", Receipt(player, "1\\u0000", "funfair.set01")}}}})
    EXPECT_EQ(player.Ask(path, form).At("rc").Integer(), 400) << path;
}

// One request of every kind that a first hour brings; the client's own tests look closer.
TEST(DemoServer, AnHourInTheParkIsAnswered) {
  // The fixed seed lets chance fall the same way in every run.
  DemoServer server({"--seed", "1"});
  Player player(server);
  auto all = player.Ask("user/login", {{"passwd", player.password}});
  // Ids of rows are given out by the server, so they are taken from the login reply instead of
  // being written down.
  auto id = [&](const char* table, std::size_t i = 0) { return Player::Rows(all, table).at(i).At("id").Text(); };
  const DemoServer::Form event{{"event_id", "4001"}};

  struct Step {
    const char* path;
    DemoServer::Form form;
  };

  // One player takes all steps in this order, and some build on earlier ones: the show is begun
  // before it is continued and reported, the boost started before it is ended, and the event's
  // card set before the charge.
  for (auto& [path, form] : std::vector<Step>{
           {"my_profile/edit", {{"user_name", "はな"}, {"birthday", "2001-02-28"}}},
           {"my_room/get_data", {}},
           {"decoration/collect_all", {}},
           {"friend/search", {}},
           {"hero_road/open", {{"user_card_id", id("user_card")}, {"hero_road_id", "12020100102"}, {"type", "2"}}},
           {"battle/start", {{"quest_id", "121001"}, {"no", "1"}}},
           {"battle/continue", {{"wave", "1"}}},
           {"battle/result", {{"challenge", "{\"usc\":1,\"ussf\":0,\"ndf\":1}"}}},
           {"work/pickup", {{"kind", "1"}}},
           {"attraction/boost_start", {{"attraction_id", "201"}}},
           {"attraction/boost_end", {{"attraction_id", "201"}}},
           {"time_attraction/recieve", {{"time_attraction_id", "2011"}, {"type", "2"}}},
           {"gondola/inject_item", {{"unit_id", "201"}, {"value", "100"}}},
           {"story/get", {}},
           {"story/read_story", {{"type", "1"}, {"story_id", "100001"}}},
           {"mission/get", {}},
           {"present_box/recieve_all", {{"type_csv", ""}}},
           {"item/use", {{"item_id", "1202"}, {"amount", "1"}}},
           {"gacha/gacha?", {{"gacha_consume_id", "10011"}}},
           {"shop/get", {}},
           {"event_battle/get", {{"event_id", "3001"}}},
           {"event_attraction/get", event},
           {"event_attraction/update_card", {{"event_id", "4001"}, {"no", "1"}, {"user_card_id_csv", id("user_card")}}},
           {"event_attraction/charge", {{"event_id", "4001"}, {"attraction_id", "400101"}, {"type", "1"}}}}) {
    auto reply = player.Ask(path, form);
    // A failed step does not stop the others. The message names the path and the reason the server
    // gave.
    EXPECT_EQ(reply.At("rc").Integer(), 200) << path << ": " << reply.At("why").Text();
  }
}

TEST(DemoServer, ALetterInvitesOthersOnceAllGuestsHaveBeenHelped) {
  DemoServer server({"--seed", "1", "--rich"});
  Player player(server);
  const DemoServer::Form letter{{"item_id", "1403"}, {"amount", "1"}};
  auto guests = [&] { return Player::Rows(player.Ask("work/pickup", {{"kind", "1"}}), "user_work"); };
  auto help = [&](const Value& guest) { player.Ask("work/report", {{"work_id", guest.At("work_id").Text()}}); };

  // The condition does the work: it first helps every guest who is there, then asks again whether
  // somebody is left. The body runs only while somebody is, and lets a day pass before the next
  // try.
  for (int day = 0; std::ranges::for_each(guests(), help), !guests().empty(); ++day) {
    ASSERT_LT(day, 30) << "somebody always wants to see a show";
    // As long as one guest waits, the letter must be refused.
    EXPECT_EQ(player.Code("item/use", letter), 409);
    player.Wait(kDay);
  }
  EXPECT_EQ(player.Code("item/use", letter), 200);
  EXPECT_EQ(guests().size(), 3u);

  player.Wait(3600);
  std::set<std::int64_t> areas;
  // The number of the work without its last two digits is the area. The set drops duplicates, so
  // two guests in one area would leave fewer than six entries.
  for (auto& guest : guests()) areas.insert(guest.At("work_id").Integer() / 100);
  EXPECT_EQ(guests().size(), 6u);
  EXPECT_EQ(areas.size(), 6u) << "two guests on one spot";
}

TEST(DemoServer, AClockThatWasWrongForADayCostsNothing) {
  DemoServer server;
  Player player(server);
  // The login comes first, so that the gifts of the day are in the box before they are counted.
  auto visitRoom = [&] {
    player.Ask("user/login");
    return player.Result("my_room/get_data").At("present_count").Integer();
  };
  auto minutesOfBoost = [&] {
    // The date of the boost is text in Japanese time, while server_time counts seconds in UTC.
    // Nine hours are added so that the two can be subtracted.
    const DateTime now = DateTime::OfUnix(double(player.Result("user/login").At("server_time").Integer() + 9 * 3600));
    DateTime end;
    EXPECT_TRUE(DateTime::Parse(player.Row("user_attraction", "attraction_id", 201).At("boost_done_date").Text(), end));
    return (end - now).TotalSeconds() / 60;
  };
  const auto presents = visitRoom();
  player.Wait(400 * kDay);
  visitRoom();
  player.Win("121001");
  player.Ask("attraction/boost_start", {{"attraction_id", "201"}});
  const double minutes = minutesOfBoost();

  // From here the visit, the show and the boost of the wrong day lie 400 days in the future.
  // Presents must remain, a second visit on the same day must add none, and the boost must have as
  // many minutes left as before, give or take one.
  player.Wait(-400 * kDay);
  const auto kept = visitRoom();
  EXPECT_GE(kept, presents);
  EXPECT_EQ(visitRoom(), kept);
  EXPECT_NEAR(minutesOfBoost(), minutes, 1);
  EXPECT_GT(player.Result("debug/counters").At("battle_points").Integer(), 30);
  // The next right day must bring its gift, although a visit 400 days later is already on record.
  player.Wait(kDay);
  EXPECT_GT(visitRoom(), kept);

  player.Wait(kDay);  // wrong and right again while the game runs
  player.Win("121001");
  player.Wait(-kDay);
  player.Ask("user/login");
  EXPECT_GT(player.Result("debug/counters").At("battle_points").Integer(), 30);
}

TEST(DemoServer, WhatWasDoneByAClockThatRanAheadCanBeDoneAgain) {
  DemoServer server;
  Player player(server);
  const auto friends = player.Result("friend/search").At("user_friend_info_arr");
  const DemoServer::Form like{{"to_user_id", friends.Items().at(0).At("user_id").Text()}}, area{{"area_id", "201"}};
  player.Wait(9 * kDay);
  EXPECT_EQ(player.Code("like/send", like), 200);
  player.Result("petit_hero/receive", area);
  player.Wait(-9 * kDay);
  // The like of the ninth day must not block the one of today. The second like of today is refused
  // as usual.
  EXPECT_EQ(player.Code("like/send", like), 200);
  EXPECT_EQ(player.Code("like/send", like), 409);
  player.Ask("time_attraction/recieve", {{"time_attraction_id", "2011"}, {"type", "1"}});  // the stand begins anew
  EXPECT_GT(player.Result("petit_hero/receive", area).At("count").Integer(), 0);
}

TEST(DemoServer, AShowBegunWithEnoughBattlePointsIsWonAlsoWhenTheClockWasPutBack) {
  DemoServer server;
  Player player(server);
  // The loop stops below 2 * 5 points, so with at least 5 left one more show can begin, but not
  // two.
  constexpr int kCost = 5;
  while (player.Result("debug/counters").At("battle_points").Integer() >= 2 * kCost) player.Win("121001");
  EXPECT_EQ(player.Code("battle/start", {{"quest_id", "121001"}, {"no", "1"}}), 200);
  // Half a day back falls between start and result. The show was paid for by then, so its result
  // must still be accepted.
  player.Wait(-kDay / 2);
  EXPECT_EQ(player.Code("battle/result", {{"challenge", "{}"}}), 200);
}

TEST(DemoServer, ABoostCostsNoMoreToShortenAfterTheClockWasPutBack) {
  DemoServer server;
  Player player(server);
  const auto diamonds = [&] { return player.Result("debug/counters").At("diamonds").Integer(); };
  player.Ask("debug/recieve", {{"type", "1"}, {"amount", "5000"}});
  const auto before = diamonds();
  player.Ask("attraction/boost_start", {{"attraction_id", "201"}});
  // Seen from the earlier clock, the boost would end twelve hours later than it should. The price
  // for ending it must follow the true length, about 4 diamonds, and not the added hours.
  player.Wait(-kDay / 2);
  EXPECT_EQ(player.Code("attraction/boost_end", {{"attraction_id", "201"}}), 200);
  EXPECT_NEAR(double(before - diamonds()), 4, 1);
}

TEST(DemoServer, AnAreasLevelWaitsForTheRankOfTheParkAndNothingIsLost) {
  DemoServer server;
  Player player(server);
  // Thirty boosts bring 30 * 14 = 420 points, but without a higher rank area 201 stops at 394. The
  // 26 above that are held back and must appear once three boosts have raised area 301.
  constexpr int kExpOfBoost = 14, kMostOfLevel5 = 394;
  player.Ask("debug/recieve", {{"type", "3"}, {"id", "1201"}, {"amount", "50"}});
  const auto boost = [&](const char* area) {
    player.Ask("attraction/boost_start", {{"attraction_id", area}});
    player.Wait(60);
    player.Ask("attraction/boost_done", {{"attraction_id", area}});
  };
  const auto exp = [&] { return player.Row("user_area", "area_id", 201).At("exp").Integer(); };

  for (int i = 0; i < 30; ++i) boost("201");
  EXPECT_EQ(exp(), kMostOfLevel5);
  for (int i = 0; i < 3; ++i) boost("301");
  EXPECT_EQ(exp(), 30 * kExpOfBoost) << "another area's second level has raised the rank";
}

TEST(DemoServer, ADayBeginsWithItsFirstRequestAndAPassBringsThirtyGifts) {
  DemoServer server;
  Player player(server);
  constexpr int kShowsOfTheDay = 1001;
  player.Win("121001");
  player.Wait(kDay);
  // This show comes before any login of the new day, so the show itself must turn the day.
  // Progress is then 1; had the old count gone on, it would be 2.
  player.Win("121001");
  player.Ask("user/login");
  EXPECT_EQ(player.Row("user_mission", "mission_id", kShowsOfTheDay).At("current_progress").Integer(), 1);

  // Bought by a clock that runs three weeks ahead and is put right two days later.
  player.Wait(21 * kDay);
  player.Ask("purchacing/verification", {{"receipt", Receipt(player, "1", "funfair.set14")}});
  // Two days pass on the wrong clock, then 21 + 2 - 23 = 0 brings it back to the day before the
  // purchase was moved ahead. Forty right days follow, more than the pass lasts, and the total
  // must still be 30.
  for (int days : {1, 1, -23}) {
    player.Wait(days * kDay);
    player.Ask("shop/get");
  }
  for (int day = 0; day < 40; ++day) {
    player.Wait(kDay);
    player.Ask("shop/get");
  }
  const auto presents = Player::Rows(player.Ask("present_box/get"), "user_present_box");
  EXPECT_EQ(std::ranges::count_if(presents, [](auto& row) { return row.At("detail").Text() == "ダイヤパス"; }), 30);
}

TEST(DemoServer, APassBringsNoMoreWhenTheClockFallsBackBeforeItsFirstGift) {
  DemoServer server;
  Player player(server);
  player.Ask("purchacing/verification", {{"receipt", Receipt(player, "1", "funfair.set14")}});
  // About seven years back and forth again, then one day, then forty at once. Neither the fall nor
  // the long gap may add gifts or lose any.
  for (int days : {-2555, 2555, 1, 40}) {
    player.Wait(days * kDay);
    player.Ask("shop/get");
  }
  std::int64_t diamonds = 0;
  for (auto& row : Player::Rows(player.Ask("present_box/get"), "user_present_box"))
    if (row.At("detail").Text() == "ダイヤパス") diamonds += row.At("present_amount").Integer();
  // Thirty gifts of 30 diamonds make 900. Amounts are added up, not rows, so it does not matter
  // how the gifts are spread over the box.
  EXPECT_EQ(diamonds, 30 * 30);
}

TEST(DemoServer, WhoStaysAwayAgainBeforeTheComeBackCardIsFullGetsAnotherAfterIt) {
  DemoServer server;
  Player player(server);
  // The stamp of a visit after so many days: 301 to 307, or 0.
  const auto stampAfter = [&player](std::int64_t days) -> std::int64_t {
    player.Wait(days * kDay);
    const Value room = player.Result("my_room/get_data");
    // Stamps of other cards may come in the same reply. Dividing by 100 keeps those of the
    // come-back card: 301 / 100 is 3.
    for (auto& row : room.At("received_login_bonus_table_id_arr").Items())
      if (row.Integer() / 100 == 3) return row.Integer();
    return 0;
  };
  EXPECT_EQ(stampAfter(0), 0);
  EXPECT_EQ(stampAfter(14), 301);
  // The second absence falls into a card that has just begun. It goes on with 302 instead of
  // starting over.
  EXPECT_EQ(stampAfter(14), 302);
  // The first card is filled up to 307, then the absence remembered from before opens the second
  // one at 301. After that card nothing is left, hence the 0.
  for (const std::int64_t stamp : {303, 304, 305, 306, 307, 301, 302, 303, 304, 305, 306, 307, 0})
    EXPECT_EQ(stampAfter(1), stamp);
  player.Wait(14 * kDay);
  player.Ask("user/login", {{"passwd", player.password}});  // and no further than the title on that day
  // The login on the day of return did not visit the room. The absence must be remembered until
  // the next day, or the card would be missed.
  EXPECT_EQ(stampAfter(1), 301);
}

TEST(DemoServer, APrizeBeyondTheHoldingLimitWaitsInThePresentBox) {
  DemoServer server;
  Player player(server);
  constexpr int kFirstShow = 4001, kDoughnut = 1202, kMost = 999, kPrize = 3;
  const auto doughnuts = [&] { return player.Row("user_item", "item_id", kDoughnut).At("amount").Integer(); };
  player.Win("119001");
  // Fills up to 998 of 999. Of the prize of 3 one doughnut then fits, and 2 are set aside in the
  // box.
  player.Ask("debug/recieve", {{"type", "3"}, {"id", "1202"}, {"amount", std::to_string(kMost - 1 - doughnuts())}});
  const auto mission = player.Row("user_mission", "mission_id", kFirstShow).At("id").Text();
  const auto aside = player.Result("mission/receive", {{"user_mission_id_csv", mission}}).At("to_presento_box_results");
  ASSERT_EQ(aside.Items().size(), 1u);
  EXPECT_EQ(aside.Items()[0].At("present_amount").Integer(), kPrize - 1);
  EXPECT_EQ(doughnuts(), kMost);

  // It grows, and the player takes of it what he can hold.
  player.Wait(89 * kDay);
  // The player is full, so all 20 join the 2 that wait, which makes 22. Ten days later, 99 after
  // the prize was set aside, the row must still be there.
  player.Ask("debug/recieve", {{"type", "3"}, {"id", "1202"}, {"amount", "20"}});
  player.Wait(10 * kDay);
  player.Result("my_room/get_data");
  // Using 10 leaves room for just 10: the player takes them and is at 999 again, while 22 - 10 =
  // 12 stay in the same row.
  player.Ask("item/use", {{"item_id", "1202"}, {"amount", "10"}});
  const auto present = aside.Items()[0].At("id");
  const auto receipt = player.Result("present_box/recieve", {{"id", present.Text()}});
  const auto received = receipt.At("goods_recieve_results").At("result_recieved_list");
  EXPECT_EQ(received.Items().at(0).At("amount").Integer(), 10);
  EXPECT_EQ(receipt.At("cant_receive_results").Items().at(0).At("present_amount").Integer(), kPrize - 1 + 10);
  EXPECT_EQ(player.Row("user_present_box", "id", present.Integer()).At("present_amount").Integer(), kPrize - 1 + 10);
  EXPECT_EQ(doughnuts(), kMost);
}

TEST(DemoServer, AMissionThatWasDoneBringsItsPrizeOnceHoweverLateItIsFetched) {
  DemoServer server;
  Player player(server);
  constexpr int kShowsOfTheDay = 1001, kPrize = 500, kKiseki = 2;
  // Counts only kiseki that lie in the present box, not those the player already owns.
  const auto waiting = [&] {
    std::int64_t sum = 0;
    for (auto& row : Player::Rows(player.Ask("present_box/get"), "user_present_box"))
      if (row.At("present_type").Integer() == kKiseki) sum += row.At("present_amount").Integer();
    return sum;
  };
  const auto doShows = [&] {
    for (int i = 0; i < 2; ++i) player.Win("121001");
  };
  doShows();
  player.Wait(kDay);
  // Nobody fetched the prize on its day, so the change of day puts it into the box and sets the
  // mission back to 0.
  EXPECT_EQ(waiting(), kPrize);
  EXPECT_EQ(player.Row("user_mission", "mission_id", kShowsOfTheDay).At("current_progress").Integer(), 0);

  // The page was left open over night.
  doShows();
  player.Wait(kDay);
  const auto mission = player.Row("user_mission", "mission_id", kShowsOfTheDay).At("id").Text();
  EXPECT_EQ(player.Code("mission/receive", {{"user_mission_id_csv", mission}}), 200);
  // This time the prize was fetched by hand after the day had changed. The box still holds only
  // the 500 of the first day; a second delivery would make it 1000.
  EXPECT_EQ(waiting(), kPrize);
}

// Levels and stories come to an end: a mission that began at nothing after the one before it could not be fulfilled.
TEST(DemoServer, AMissionCountsTheStoriesThatWereReadForTheOneBefore) {
  DemoServer server;
  Player player(server);
  constexpr int kTwoStories = 2051, kSixStories = 2052;
  // Raises the area far enough to open at least three stories, which the loop below needs.
  player.Ask("debug/area_exp", {{"exp", "1000"}});
  const auto opened = Player::Rows(player.Ask("story/get"), "user_story_main");
  for (int i = 0; i < 3; ++i)
    player.Ask("story/read_story", {{"type", "1"}, {"story_id", opened.at(i).At("story_main_id").Text()}});
  const auto mission = player.Row("user_mission", "mission_id", kTwoStories).At("id").Text();
  EXPECT_EQ(player.Code("mission/receive", {{"user_mission_id_csv", mission}}), 200);
  // Three stories were read while the mission for two was running. The next one must begin with
  // all three, not with 0 or with the one left over.
  EXPECT_EQ(player.Row("user_mission", "mission_id", kSixStories).At("current_progress").Integer(), 3);
}

TEST(DemoServer, ABossCalledWithTicketsStaysAndItAloneGivesPoints) {
  DemoServer server;
  Player player(server);
  const DemoServer::Form event{{"event_id", "3001"}};
  auto points = [&] { return player.Result("event_battle/get", event).At("event_user_rank").At("s").Integer(); };
  player.Win("331001", "event_battle/result");
  // An ordinary show of the event gives no points, so whatever is counted at the end comes from
  // the boss.
  EXPECT_EQ(points(), 0);
  EXPECT_EQ(player.Code("event_battle/encount_raid", {{"event_id", "3001"}, {"quest_id", "441001"}}), 200);
  // The boss must still be there after three days, and a plain battle/get in between must not
  // remove it.
  player.Wait(3 * kDay);
  player.Ask("battle/get");
  player.Win("441001", "event_battle/result");
  EXPECT_GE(points(), 200);
}

TEST(DemoServer, AnEventWithoutEndOpensItsEpilogueByReadingAndPaysItsRankingEachMonth) {
  DemoServer server;
  Player player(server);
  const DemoServer::Form event{{"event_id", "3001"}};
  player.Ask("event_battle/get", event);
  player.Ask("debug/event_point", {{"event_id", "3001"}, {"point", "2000"}});
  // Before each of the four stories the epilogue must still be closed, so reading the fourth is
  // what opens it.
  for (const char* story : {"300101", "300102", "300103", "300104"}) {
    EXPECT_TRUE(player.Row("user_story_event", "story_event_id", 300105).Null());
    EXPECT_EQ(player.Code("story/read_story", {{"type", "3"}, {"story_id", story}}), 200);
  }
  EXPECT_FALSE(player.Row("user_story_event", "story_event_id", 300105).Null());

  const auto prizes = [&] {
    const auto presents = Player::Rows(player.Ask("present_box/get"), "user_present_box");
    return std::ranges::count_if(
        presents, [](auto& row) { return row.At("detail").Text().find("ランキング") != std::string::npos; });
  };
  constexpr int kPrizesOfBracket = 2, kMonths = 4;
  EXPECT_EQ(prizes(), 0);
  // Nobody plays until the first days of the fourth month after this one.
  // Days begin at three in the morning in Japan.
  const std::chrono::seconds now(player.Result("user/login").At("server_time").Integer() + 6 * 3600);
  const auto today = std::chrono::floor<std::chrono::days>(std::chrono::sys_seconds(now));
  const std::chrono::year_month_day date(today);
  // The third of a month exists in every month, so the sum is always a valid date: from any day in
  // May it is the third of September. Year and month carry over by themselves.
  const std::chrono::sys_days comeback(date.year() / date.month() / 3 + std::chrono::months(kMonths));
  player.Wait((comeback - today).count() * kDay);
  // Four months have closed while nobody played. Each pays 2 prizes, so 8 arrive together.
  EXPECT_EQ(prizes(), kMonths * kPrizesOfBracket);
  // The clock goes wrong, and the month begins a second time.
  player.Wait(-10 * kDay);
  EXPECT_EQ(prizes(), kMonths * kPrizesOfBracket);
  player.Wait(10 * kDay);
  EXPECT_EQ(prizes(), kMonths * kPrizesOfBracket);
}

TEST(DemoServer, TheLinksThatWonAShowAreKnownOnAnotherDevice) {
  DemoServer server;
  Player player(server);
  for (int show = 0; show < 2; ++show) player.Win("121001");
  const auto found = Player::Rows(player.Ask("user/login", {{"passwd", player.password}}), "user_link_bonus");
  ASSERT_EQ(found.size(), 1u);
  // Both shows were won with the same links. They fill one row, and each link is listed once.
  EXPECT_EQ(found[0].At("link_id_csv").Text(), "10000001,20000002");
}

TEST(DemoServer, EveryShowCountsForMissionsAndHiddenOnesAreNotAnnounced) {
  DemoServer server;
  Player player(server);
  constexpr int kFulfilled = 2, kFirstShow = 4001, kOfTheFestival = 3104;
  player.Win("119001");  // of no team
  EXPECT_EQ(player.Row("user_mission", "mission_id", kFirstShow).At("status").Integer(), kFulfilled);

  const auto announced = [&] { return player.Result("my_room/get_data").At("comp_mission_count").Integer(); };
  // Nine of the ten that the mission needs. The count is taken after them, so only the tenth can
  // change it, and it must not, although the mission is then fulfilled.
  for (int i = 0; i < 9; ++i) player.Ask("card/add_exp", {{"card_id", "110201001"}, {"kiseki", "1"}});
  const auto before = announced();
  player.Ask("card/add_exp", {{"card_id", "110201001"}, {"kiseki", "1"}});
  EXPECT_EQ(player.Row("user_mission", "mission_id", kOfTheFestival).At("status").Integer(), kFulfilled);
  EXPECT_EQ(announced(), before);
}

TEST(DemoServer, WhoPaysMoreForAChargeWinsMore) {
  DemoServer server;
  Player player(server);
  const DemoServer::Form event{{"event_id", "4001"}};
  player.Ask("event_attraction/get", event);
  const auto card = player.Row("user_card", "card_id", 110201001).At("id").Text();
  player.Ask("event_attraction/update_card", {{"event_id", "4001"}, {"no", "1"}, {"user_card_id_csv", card}});
  // Measures one charge as the difference in rank_point, so what the player had before does not
  // matter.
  auto gain = [&](const char* way) {
    const auto before = player.Row("user", "seq_no", 9999).At("rank_point").Integer();
    player.Ask("event_attraction/charge", {{"event_id", "4001"}, {"attraction_id", "400101"}, {"type", way}});
    return player.Row("user", "seq_no", 9999).At("rank_point").Integer() - before;
  };
  const auto cheap = gain("1");
  EXPECT_GT(cheap, 0);
  // Way 3 must bring exactly four times the points of way 1, with the same card and the same
  // attraction.
  EXPECT_EQ(gain("3"), 4 * cheap);
}

TEST(DemoServer, AGameServiceThatLeadsToAnotherParkIsRefusedWithItsOwnSentence) {
  DemoServer server;
  Player first(server), second(server);
  const DemoServer::Form account{{"code", "g-1"}, {"proof", "secret"}};
  EXPECT_EQ(first.Code("migration/update_google", account), 200);
  // The account already belongs to the first player's park. The second gets a code of its own
  // instead of a general refusal, so that a client can tell this case apart.
  EXPECT_EQ(second.Code("migration/update_google", account), 60100);
}
