// An area event as a player meets it, against the local server.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "app/time_info.h"
#include "battle/stage/stage_data_manager.h"
#include "events/area/charge/event_area_charge_result_views.h"
#include "events/area/charge/event_attraction_deck_view.h"
#include "events/area/event_area_rules.h"
#include "events/event_utility.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "tools/bad_line.h"
#include "tools/event_area_visit.h"
#include "tools/finger.h"
#include "tools/reader.h"
#include "ui/pop_up_manager.h"

namespace {
using namespace EventAreaVisit;

const DB::UserEventAttraction& FirstAttraction() { return *TableManager<DB::UserEventAttraction>::Get(400101); }

int Bp() { return StageDataManager::instance().GetBp(); }

// The count is 1 while the story is on screen and must be 0 a second after the return, so reading
// it to its end is what reports it. Back must then lead to the map and not into the story again.
TEST(EventAreaPlay, TheOpeningStoryPlaysOnceAndIsReported) {
  Visit visit;
  EventUtility::EntryEventId(kEvent);
  AppSceneManager::ChangeScene("EventAreaTopScene");
  visit.WaitForScene("AdvScene");
  EXPECT_EQ(EventUtility::GetUnReadEventStoryCount(kEvent), 1);
  Reader(visit).ReadToEnd("EventAreaTopScene");
  visit.WaitForScene("EventAreaTopScene");
  visit.Wait(1);
  EXPECT_EQ(EventUtility::GetUnReadEventStoryCount(kEvent), 0);
  EXPECT_EQ(visit.Text("Next/Missing"), "10");
  visit.Back();
  visit.WaitForScene("AreaMapScene");
}

TEST(EventAreaPlay, AChargeAddsWhatThePanelPromisedAndCountsUpItsGains) {
  Visit visit;
  Enter(visit);
  // Level rows are numbered by attraction and level: 400101 * 100 + 1 is level 1. The new
  // charge_info leaves this level one way to charge, at rate 1, so the second rate has no cost to
  // show.
  TableManager<DB::EventAttractionLevel>::Get(40010101)->charge_info = R"([{"type":1,"rate":1,"bp":5}])";
  visit.Ask("debug/recieve", {{"type", "3"}, {"id", "5101"}, {"amount", "999"}});
  visit.Ask("debug/recieve", {{"type", "3"}, {"id", "5102"}, {"amount", "999"}});
  OpenCharge(visit, 0);
  EXPECT_EQ(visit.Text("Rate2/Off"), "－");
  visit.Back();

  // The panel follows the level that was opened since it was last shown.
  for (int level = 2; level <= 4; ++level)
    visit.Ask("event_attraction/level_up", {{"event_id", "4001"}, {"attraction_id", "400101"}});
  visit.Tap("EventAttraction/ChargeBtn");
  visit.Tap("Rate2");
  EXPECT_EQ(visit.Text("Cost/Num"), "-10");
  // Both figures are read before the tap, since the charge spends the points. Rate 2 is worth 2.2
  // times the plain figure, so 1000 there promises 2200.
  const float promised = Find<EventArea::EventAttractionDeckView>()->GetAddGaugePoint() * 2.2f;
  const int bp = Bp();
  visit.Tap("GoBtn");
  WatchCharge(visit);
  // A fiftieth of leeway either way: a promise of 1000 passes from 980 to 1020.
  EXPECT_NEAR(FirstAttraction().charged_point, promised, promised / 50);
  EXPECT_EQ(visit.Text("Rank/Gain"), "+120");  // twice what the cheapest way brings
  visit.Wait(4);
  EXPECT_TRUE(visit.Sees("Card1/Exp/Up"));
  // The window counts from what was left after the cost of 10. With 50 points before the charge
  // its left side must read 40.
  EXPECT_EQ(visit.Text("UserRankUp/Window/Bp/Num"), fmt::format("{} → {}", bp - 10, Bp()));
}

TEST(EventAreaPlay, AChargeSaysThatThePresentBoxHasWhatFoundNoRoom) {
  Visit visit;
  Enter(visit);
  visit.Ask("debug/recieve", {{"type", "3"}, {"id", "5102"}, {"amount", "99999"}});
  OpenCharge(visit, 0);
  visit.Tap("GoBtn");
  WatchCharge(visit);
  EXPECT_TRUE(visit.Sees("ChargeResult(Clone)/Window/PresentBox"));
}

// The quiet charges stop once 52 items are collected (100 - 48). The last of them starts from at
// most 51 and adds at most 48, which makes 99, so the story at 100 is still to come when the panel
// takes over. Its charges then run past 160, and the rewards have to wait until the result is left
// for good.
TEST(EventAreaPlay, StoriesComeLastOfAllThatSeveralChargesHaveEarned) {
  constexpr int kStory = 100, kPresent = 160, kMostOfACharge = 48;  // event items
  Visit visit;
  Enter(visit);
  visit.Ask("debug/recieve", {{"type", "9"}, {"id", "0"}, {"amount", "400"}});
  OpenCharge(visit, 0);
  while (EventArea::CollectedItems(kEvent) < kStory - kMostOfACharge)
    visit.Ask("event_attraction/charge", {{"event_id", "4001"}, {"attraction_id", "400101"}, {"type", "3"}});
  visit.Tap("Rate3");
  visit.Tap("GoBtn");
  WatchCharge(visit);
  while (EventArea::CollectedItems(kEvent) < kPresent) {
    LeaveResult(visit, "AgainBtn");
    WatchCharge(visit);
  }
  LeaveResult(visit, "DoneBtn");
  visit.Wait(1);
  std::string order;
  // A popup adds s if it has a story button and p if not. The two seconds after Back let the next
  // one open; with a shorter wait the loop could stop in the gap between two. A second present
  // before the story is accepted.
  for (; PopUpManager::isExistOpenPopup(); visit.Wait(2)) {
    order += visit.Sees("StoryBtn") ? 's' : 'p';
    visit.Back();
  }
  EXPECT_TRUE(order == "ps" || order == "pps") << order;
}

TEST(EventAreaPlay, EachThingThatAFeverHasAddedToHasItsCell) {
  Visit visit;
  const Ref<Object> popup = Copy(Templates::Get("Prefabs/Popup/EventArea/ChargeResult"), visit.See("Canvas"));
  const auto rewards = popup->GetBelow<EventArea::EventAreaChargeResultRewardItemView>(WithHidden);
  // Entries are split at the bar and read as type, id, amount and fever amount. The middle one has
  // no fourth field, so it gets an item cell but no bonus cell: the second bonus cell belongs to
  // the third entry.
  rewards->SetData("3,5101,6,6|3,1202,1|3,5102,2,2");
  EXPECT_EQ(rewards->Get<Text>("Items/Item3/Num")->text, "×2");
  EXPECT_EQ(rewards->Get<Text>("Items/Bonus1/Num")->text, "×6");
  EXPECT_EQ(rewards->Get<Text>("Items/Bonus2/Num")->text, "×2");
  EXPECT_FALSE(rewards->GetObject().Child("Items/Bonus3")->Active());
}

TEST(EventAreaPlay, TheServerCountsGrownCardsAsThePanelDoes) {
  Visit visit(Begin::Advanced);
  Enter(visit);
  OpenCharge(visit, 0);
  // OpenCharge has to come first, because it fills the deck whose first row is read here.
  const auto* card = TableManager<DB::UserCard>::Get(EventArea::DeckRows(FirstAttraction().deck_no)[0]->user_card_id);
  const auto deck = Find<EventArea::EventAttractionDeckView>();
  const int plain = deck->GetPower(card);
  visit.Ask("debug/recieve", {{"type", "1"}, {"id", "0"}, {"amount", "9000"}});
  // A square's id is card_id * 100 plus its number. For card_id 130402002 and square 6 that is
  // 13040200206, too large for 32 bits, hence the cast before the multiplication.
  for (const int square : {1, 6})  // the bloom, and the way up to the sixth
    visit.Ask("hero_road/open", {{"user_card_id", std::to_string(card->id)},
                                 {"hero_road_id", std::to_string(std::int64_t(card->card_id) * 100 + square)},
                                 {"type", "1"}});
  // Without growth the comparison at the end could hold and still say nothing about grown cards.
  ASSERT_GT(deck->GetPower(card), plain);

  // One card alone, and a high level: the gauge must not fill.
  for (const char* item : {"5101", "5102"})
    visit.Ask("debug/recieve", {{"type", "3"}, {"id", item}, {"amount", "999"}});
  for (int level = 2; level <= 4; ++level)
    visit.Ask("event_attraction/level_up", {{"event_id", "4001"}, {"attraction_id", "400101"}});
  // Zeros stand for empty places. The charge below goes out as a plain request, so the changed
  // deck has to reach the server first.
  deck->OnDeckChange(-1, {card->id, 0, 0, 0, 0});
  visit.Wait(1);
  visit.Ask("event_attraction/charge", {{"event_id", "4001"}, {"attraction_id", "400101"}, {"type", "1"}});
  EXPECT_NEAR(FirstAttraction().charged_point, deck->GetAddGaugePoint(), 2);
}

TEST(EventAreaPlay, WithoutBattlePointsNothingIsSent) {
  Visit visit;
  Enter(visit);
  // The player cannot pay 900, so GoBtn must offer recovery instead. After Back the panel must be
  // free again, with GoBtn not left locked.
  TableManager<DB::EventAttractionLevel>::Get(40010101)->charge_info = R"([{"type":1,"rate":1,"bp":900}])";
  OpenCharge(visit, 0);
  visit.Tap("GoBtn");
  visit.Wait(1);
  EXPECT_TRUE(visit.Sees("BpRecovery(Clone)"));
  EXPECT_EQ(EventArea::CollectedItems(kEvent), 0);
  visit.Back();
  visit.Wait(1);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_TRUE(visit.CanTap("GoBtn"));
}

TEST(EventAreaPlay, TheBackKeyRestsInTheShowAndThenLeadsOutStepByStep) {
  Visit visit(Begin::Advanced);
  Enter(visit);
  OpenCharge(visit, 0);
  visit.Tap("GoBtn");
  visit.Wait(1);
  // The show is still running. Back must do nothing here, as WatchCharge has yet to arrive at the
  // result.
  visit.Back();
  WatchCharge(visit);
  LeaveResult(visit, "AgainBtn");
  WatchCharge(visit);
  visit.Wait(6);
  EXPECT_TRUE(visit.Sees("Card1/Exp/Max") && !visit.Sees("Card1/Exp/Up"));
  visit.Back();
  visit.Wait(1);
  EXPECT_TRUE(visit.Sees("ChargeSelect"));
  while (PopUpManager::isExistOpenPopup()) {  // a story may have opened
    visit.Back();
    visit.Wait(1);
  }
  // From here one Back takes one layer away: the charge panel, then the attraction's window, then
  // the area. The popups had to go first, or a Back would be spent on one of them.
  visit.Back();
  EXPECT_FALSE(visit.Sees("ChargeSelect"));
  EXPECT_TRUE(visit.Sees("EventAttraction"));
  visit.Back();
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("EventAttraction"));
  visit.Back();
  visit.WaitForScene("EventAreaTopScene");
}

TEST(EventAreaPlay, ALevelIsOpenedForItemsAndAnOpenOneCanBeChosen) {
  Visit visit;
  Enter(visit);
  TapAttraction(visit, 0);
  visit.Tap("LevelBtn");
  visit.Tap("Content/Level2");
  visit.Wait(.5);
  EXPECT_EQ(visit.Text("Costs/A/Num"), "0/30");
  EXPECT_TRUE(visit.Sees("OkBtn/Off"));
  visit.Back();

  // This is exactly the price of level 2, so the held amount has to drop to 0. The opened level is
  // put to use at once.
  visit.Ask("debug/recieve", {{"type", "3"}, {"id", "5101"}, {"amount", "30"}});
  visit.Tap("Content/Level2");
  visit.Tap("OkBtn");
  visit.Wait(1);
  EXPECT_EQ(EventArea::HeldAmount(5101), 0);
  EXPECT_TRUE(visit.Sees("Level2/Set") && !visit.Sees("Level1/Set") && visit.Sees("Level3/Price"));
  EXPECT_EQ(visit.Text("EventAttraction/Head/Lv"), "Lv.2");

  visit.Tap("Content/Level1");
  visit.Tap("ChangeBtn");
  visit.Wait(1);
  // Choosing a lower level changes level alone; max_level keeps what has been opened.
  EXPECT_EQ(std::pair(FirstAttraction().level, FirstAttraction().max_level), std::pair(1, 2));
  EXPECT_EQ(visit.Text("EventAttraction/Head/Lv"), "Lv.1");
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());

  // It runs at that level already: nothing is asked.
  visit.Post("demo/fail", {{"path", "event_attraction/set_level"}, {"rc", "409"}});
  // A request to set_level would now be answered with 409 and end in a popup, so its absence shows
  // that none was sent.
  visit.Tap("LevelBtn");
  visit.Tap("Content/Level1");
  visit.Tap("ChangeBtn");
  visit.Wait(1);
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST(EventAreaPlay, PointsStayInTheGaugeWhateverLevelIsOpenedOrChosen) {
  Visit visit(Begin::Advanced);
  Enter(visit);
  OpenCharge(visit, 0);  // fills the deck
  for (const char* item : {"5101", "5102"})
    visit.Ask("debug/recieve", {{"type", "3"}, {"id", item}, {"amount", "999"}});
  const Pairs attraction{{"event_id", "4001"}, {"attraction_id", "400101"}};
  for (int level = 2; level <= 4; ++level) visit.Ask("event_attraction/level_up", attraction);
  visit.Ask("event_attraction/charge", {{"event_id", "4001"}, {"attraction_id", "400101"}, {"type", "1"}});
  const int gathered = FirstAttraction().charged_point;
  constexpr int kGaugeOfLevel1 = 2400;
  // The rest needs more points than level 1 can hold. If 3000 were gathered, they must survive
  // opening level 5 and choosing level 1, and the next charge then leaves 600.
  ASSERT_GT(gathered, kGaugeOfLevel1);

  visit.Ask("event_attraction/level_up", attraction);
  EXPECT_EQ(FirstAttraction().charged_point, gathered);
  visit.Ask("event_attraction/set_level", {{"event_id", "4001"}, {"attraction_id", "400101"}, {"level", "1"}});
  EXPECT_EQ(FirstAttraction().charged_point, gathered);
  // A charge at a low level takes no more than its gauge holds.
  visit.Ask("event_attraction/charge", {{"event_id", "4001"}, {"attraction_id", "400101"}, {"type", "1"}});
  EXPECT_EQ(FirstAttraction().charged_point, gathered - kGaugeOfLevel1);
}

TEST(EventAreaPlay, TheVisitorGivesItsGiftOnce) {
  Visit visit;
  Enter(visit);
  TapBonusGuest(visit);
  ASSERT_TRUE(PopUpManager::isExistOpenPopup());
  visit.Back();
  visit.Wait(2);
  // The gift is in hand once its popup is closed. Two more popups must follow in this order, and
  // the waits give them time to open.
  EXPECT_EQ(EventArea::HeldAmount(5101), 30);
  for (const char* earned : {"元気ドーナツ×3", "金魚すくい五連敗"}) {  // what waits in the present box, and a story
    EXPECT_EQ(visit.Text("EventAreaReceivesResultSingle(Clone)/Story"), earned);
    visit.Back();
    visit.Wait(2);
  }
  TapBonusGuest(visit);
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST(EventAreaPlay, WhatFloatsOverTraderAndVisitorIsPartOfThem) {
  Visit visit;
  Enter(visit);
  visit.Tap("Icons/Ordinary");
  visit.Wait(.5);
  EXPECT_TRUE(visit.CanTap("ExchangeBtn"));
  visit.Back();
  visit.Wait(1);
  // The balloon hangs in the scene and not on the canvas, so the spine camera has to turn its
  // position into a pixel to tap.
  const Vec3 gift = visit.See("AreaBonusBalloonSpineIcon(Clone)")->Position();
  visit.TapPixel(Common::SpineManager::instance()->Camera->ToScreen(gift));
  EXPECT_TRUE(visit.Sees("BonusReceive(Clone)"));
}

TEST(EventAreaPlay, CharactersBehindThePanelTakeNoneOfItsTaps) {
  Visit visit;
  Enter(visit);
  OpenCharge(visit, 0);
  for (const Ref<MyRoomUnit> unit : FindAll<MyRoomUnit>()) {
    const Vec3 body = unit->GetObject().Position() + Vec3{0, 0, .9f};
    const auto hits = Pointer::Hits(Vec2(Common::SpineManager::instance()->Camera->ToScreen(body)));
    // Two hits are needed, the panel and the character behind it; with one, the order would prove
    // nothing. The front one must belong to the UI.
    ASSERT_GE(hits.size(), 2u);
    EXPECT_EQ(hits.front().layer, Layer::UI) << hits.front().object->name;
  }
}

TEST(EventAreaPlay, AnEventThatEndsUnderThePlayersHandsChargesNothing) {
  Visit visit;
  Enter(visit);
  OpenCharge(visit, 0);
  SkipPastEnd(visit, 60);
  visit.Tap("GoBtn");
  visit.Wait(1);
  EXPECT_EQ(EventArea::CollectedItems(kEvent), 0);
  visit.Back();
  visit.WaitFor("the way out", {anyone, [] { return Scenes::Active() == "EventAreaTopScene"; }});
}

TEST(EventAreaPlay, TheFrontPageFollowsTheCalendar) {
  Visit visit;
  // This is a reference into the table, so the dates set below change the row itself.
  DB::Event& event = *TableManager<DB::Event>::Get(kEvent);
  const DateTime now = TimeInfo::NowData();
  event.open_start_date = now.AddDays(1);
  Enter(visit);
  EXPECT_TRUE(visit.Sees("Attraction1/Closed"));

  // The page stays open two days past open_end_date: an end one day ago gives a closing time one
  // day ahead. The end three days ago, further down, puts the closing time in the past too.
  event.open_start_date = now.AddDays(-9);
  event.open_end_date = now.AddDays(-1);
  EnterTop(visit);
  EXPECT_TRUE(visit.Sees("Period/Closed") && visit.Sees("Items/Over") && !visit.Sees("Items/Next"));
  EXPECT_EQ(visit.Text("Period/Until"), now.AddDays(1).Format("yyyy/MM/dd HH:mm") + "まで");

  event.open_end_date = now.AddDays(-3);
  Prefs().Remove("EventAreaInitialTransition");  // nobody has seen its opening, which is not told any more
  AppSceneManager::ReloadScene();
  visit.Wait(4);
  EXPECT_EQ(Scenes::Active(), "EventAreaTopScene");
  visit.Back();
  visit.WaitForScene("MyRoomScene");
}

TEST(EventAreaPlay, AnEventWithoutItsPicturesCanBeVisited) {
  Visit visit;
  BadLine::WithholdBundle(visit, "images/event/park");
  visit.Tap("Group/Park");
  visit.WaitForScene("AreaMapScene");
  visit.WaitToSee("Island/Event");
  Enter(visit);
  TapAttraction(visit, 0);
  visit.Tap("EventAttraction/ChargeBtn");
  visit.WaitToSee("ChargeSelect");
}

TEST(EventAreaPlay, ADoubleTapOnTheTradersBalloonLeavesHisMenuOpen) {
  Visit visit;
  Enter(visit);
  const Vec2 balloon = finger::Middle(visit.See("Icons/Ordinary"));
  // Two taps .15 seconds apart must leave the menu open. The second round taps once and expects it
  // closed, which shows that this spot does close an open menu and that the quick second tap alone
  // is ignored.
  for (const bool isOpen : {true, false}) {
    finger::Tap(balloon);
    visit.Wait(.15);
    if (isOpen) finger::Tap(balloon);
    visit.Wait(1);
    EXPECT_EQ(visit.Sees("ExchangeBtn"), isOpen);
  }
}

TEST(EventAreaPlay, TraderAndVisitorAnswerWithoutTheirFigures) {
  Visit visit;
  // The bundles are withheld before Enter, so that no figure is loaded already. The tap targets
  // must work without one, and the visitor's popup shows UnknownGuest in its place.
  for (const auto& guest : TableManager<DB::EventExchangeCharacter>::GetData())
    BadLine::WithholdBundle(visit, "spines/mobs/" + guest.spine_id);
  Enter(visit);
  TapTrader(visit);
  EXPECT_TRUE(visit.CanTap("ExchangeBtn"));
  visit.Back();
  visit.Wait(1);
  TapBonusGuest(visit);
  EXPECT_TRUE(visit.Sees("BonusReceive(Clone)/Visitor/UnknownGuest(Clone)"));
}

TEST(EventAreaPlay, TheClosingStoryPlaysOnceItHasOpened) {
  Visit visit;
  EnterTop(visit);
  visit.Ask("debug/recieve", {{"type", "10"}, {"id", "400105"}, {"amount", "1"}});
  // The story arrives while the top is already open, so the scene is loaded again to make it play.
  AppSceneManager::ReloadScene();
  visit.WaitForScene("AdvScene");
  Reader(visit).ReadToEnd("EventAreaTopScene");
  visit.Wait(2);
  EXPECT_TRUE(visit.Sees("StoryReceivesResult(Clone)"));
  visit.Back();
  visit.Wait(1);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_TRUE(visit.CanTap("EnterBtn"));
}
}  // namespace
