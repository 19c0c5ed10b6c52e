// A trader's menu and its popups, over the room and against the local server.
#include <gtest/gtest.h>
#include "app/time_info.h"
#include "events/area/event_area_rules.h"
#include "events/exchange/bonus_popups.h"
#include "events/exchange/event_ex_change_menu_view.h"
#include "events/exchange/event_trade_item_popup.h"
#include "events/exchange/exchange_list.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "net/local_rows.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "tools/area_visit.h"
#include "tools/event_area_visit.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

namespace {
using namespace EventArea;
using PopUpType = PopUpManager::PopUpType;
using Utility::Const::ItemType;

constexpr std::int64_t Festival = 4001, Balloon = 5101, Sparkler = 5102;
constexpr std::int64_t Mitsuko = 400201, Pen = 400202, Take = 400203, Fuka = 400204;

// The constructor asks for the attraction first, because Area() needs the player's area row to be
// there. The menu is built by the first Meet and used again until a change of scene destroys it.
class Trading : public testing::Test {
 protected:
  Trading() { player.Ask("event_attraction/get", {{"event_id", std::to_string(Festival)}}); }

  void Give(std::int64_t id, int amount, int type = 3) {
    player.Ask("debug/recieve",
               {{"type", std::to_string(type)}, {"id", std::to_string(id)}, {"amount", std::to_string(amount)}});
  }

  // As many as the player may hold.
  void GiveAll(std::int64_t id, int type) {
    Give(id, Utility::ItemManager::GetLimitNum(Utility::Const::ItemType(type), id), type);
  }

  void Do(const std::string& button) {
    player.Tap(button);
    player.Wait(.8);
  }

  // A destroyed menu leaves the Ref empty, so the next Meet builds a new one under its own canvas.
  // Otherwise the same menu is shown again, which is how tests make it read rows that they have
  // just changed.
  void Meet(std::int64_t trader) {
    if (!menu) {
      const Ref<Object> canvas = Object::Create("MenuCanvas", player.See("Canvas"));
      Anchors::Parse("fill", canvas->Add<Rect>()->at);
      menu = Copy(Templates::Get("Events/Exchange/Menu"), canvas)->Get<EventExChangeMenuView>();
    }
    menu->Show(*TableManager<DB::EventExchangeCharacter>::Get(trader));
    player.Wait(.5);
  }

  // A row of the open list, from 0.
  Ref<Object> Goods(std::size_t index) { return FindAll<EventAreaExchangePopupList>().at(index)->GetObject(); }

  // This calls the row's handler directly, so it opens the popup even where a finger could not
  // reach the row.
  void OpenTrade(std::size_t index) {
    Goods(index)->Get<EventAreaExchangePopupList>()->OnReceiveButton();
    player.Wait(.8);
  }

  // The reference is to the held row itself: what a test assigns to it is seen by the code under
  // test at once. Without a row, at(0) throws.
  static DB::UserEventArea& Area() { return *OwnRows<DB::UserEventArea>().at(0); }

  static void SetLineup(std::int64_t trader, std::string lineup) {
    OwnRow<DB::UserEventExchange>([trader](auto& row) { return row.character_id == trader; })->lineup = lineup;
  }

  Visit player;
  Ref<EventExChangeMenuView> menu;
};

TEST(Lineup, ItIsReadWithOrWithoutBackslashes) {
  // A stock of 0 keeps its entry. In the last case the backslashes and the empty part between the
  // commas are skipped, and of two entries for 12 the first one wins, so -1 stays and 5 is
  // ignored.
  const std::pair<const char*, Exchange::Lineup> cases[] = {
      {"{}", {}}, {R"({"12":3,"13":0})", {{12, 3}, {13, 0}}}, {R"({\"12\":-1,,\"12\":5})", {{12, -1}}}};
  for (auto& [text, lineup] : cases) {
    DB::UserEventExchange row;
    row.lineup = text;
    EXPECT_EQ(Exchange::ParseLineup(&row), lineup) << text;
  }
  // A trader for whom the player has no row gives an empty lineup, not a crash.
  EXPECT_TRUE(Exchange::ParseLineup(nullptr).empty());
}

TEST_F(Trading, TheMostTradesFollowCostsAndStock) {
  Give(Balloon, 10);
  Give(Sparkler, 12);

  // The scarcest cost decides: 10 / 3 allows 3 trades and 12 / 5 allows 2, so the most is 2. A
  // stock of -1 sets no limit, and with no costs either the cap is 9999. A cost of 0 must not be
  // divided by; there the stock of 7 decides.
  const struct {
    int left;
    std::vector<EventTradeCostParam> costs;
    int most;
  } cases[] = {{-1, {{Balloon, 3}, {Sparkler, 5}}, 2},
               {1, {{Balloon, 3}}, 1},
               {-1, {}, 9999},
               {7, {{Balloon, 0}}, 7},
               {-1, {{Balloon, 11}}, 0},
               {0, {{Balloon, 1}}, 0}};

  for (auto& [left, costs, most] : cases) {
    EventTradeParam trade(2, 0, 100, left, Festival, 40020405);
    trade.SetCostParams(costs);
    EXPECT_EQ(trade.MostTrades(), most);
    PopUpManager::OpenPopUp<EventTradeItemPopup>(PopUpType::EventTradeItem)->Initialize(trade, {});
    player.Wait(.5);
    // With just one trade possible there is nothing to add, so the plus is off while the decision
    // is still on.
    EXPECT_EQ(player.Sees("Count/PlusBtn/On"), most > 1);
    EXPECT_EQ(player.Sees("DecideBtn/On"), most > 0);
    Do("TradeItem(Clone)/CancelBtn");
  }
}

TEST_F(Trading, SoldOutGoodsSinkAndTheHoldingsFollow) {
  Give(Balloon, 160);
  Meet(Mitsuko);
  Do("ExchangeBtn");
  EXPECT_EQ(Goods(2)->Get<Text>("Warning")->text, "アイテムが足りません");
  OpenTrade(1);
  // A short hold counts as a single step from 1 to 2. A long one runs on by itself and stops at
  // the most trades, 5.
  player.Hold("Count/PlusBtn", .3);
  EXPECT_EQ(player.Text("Count/Num"), "2");
  player.Hold("Count/PlusBtn", 2);
  EXPECT_EQ(player.Text("Count/Num"), "5");

  const Ref<EventTradeItemPopup> popup = Find<EventTradeItemPopup>();
  // Two calls in a row stand for a double tap. The second must not send another trade; the
  // holdings below show that five trades were paid once: 160 - 5 * 30 = 10.
  popup->OnTradeButton();
  popup->OnTradeButton();
  player.Wait(1.5);
  EXPECT_NE(player.Text("ItemDetailText").find("×15"), std::string::npos);
  player.Back();
  player.Wait(.8);
  // The goods opened as row 1 are now row 3, the last of four, because sold-out rows move to the
  // end.
  EXPECT_EQ(Goods(3)->Get<Text>("Left/Text")->text, "あと0回");
  EXPECT_TRUE(Goods(3)->Child("SoldOut")->Active());
  Do("ExchangePopup(Clone)/CloseBtn");
  EXPECT_EQ(player.Text("Board/Holdings/1/Num"), "10");
}

TEST_F(Trading, CopiesOfACardTellAllThatTheyHaveBrought) {
  constexpr std::int64_t kCard = 130203002;
  const auto feathers = [] {
    return Utility::ItemManager::GetNum(ItemType::ITEM, Utility::ItemManager::VelkwinWhiteID);
  };
  // The funds suffice for exactly five trades: 400 / 80 and 200 / 40.
  Give(Balloon, 400);
  Give(Sparkler, 200);
  Give(kCard, 2, int(ItemType::CARD));  // one limit break
  // This is read after the gifts, so that only what the trade brings is counted.
  const int before = feathers();

  EventTradeParam trade(int(ItemType::CARD), kCard, 1, 5, Festival, 40020401);
  trade.SetCostParams({{Balloon, 80}, {Sparkler, 40}});
  PopUpManager::OpenPopUp<EventTradeItemPopup>(PopUpType::EventTradeItem)->Initialize(trade, {});
  player.Wait(.5);
  player.Hold("Count/PlusBtn", 2);
  Do("DecideBtn");
  player.Wait(1);
  // Each receipt must be closed before the next one appears, so their order is tested too. The
  // ASSERT ends the test at the first that is missing.
  for (const std::string receipt :
       {"ShopTradeResult", "LimitBreakMultiple", "ConversionMultiple", "ReceivesResultSingle"}) {
    ASSERT_TRUE(player.Sees(receipt + "(Clone)")) << receipt;
    Do(receipt + "(Clone)/CloseBtn");
  }
  // Two copies were held and five are bought, seven in all: one is the card, four are its limit
  // breaks, and the two left over become 10 feathers each.
  EXPECT_EQ(feathers(), before + 2 * 10);
}

TEST_F(Trading, OnlyTheStayingTraderTradesAndAFixedOneHasNoTabs) {
  Give(Balloon, 500);
  Give(Sparkler, 500);
  // Filling these two up to their limits makes rows 2 and 3 refuse the trade, although the
  // currency would suffice.
  GiveAll(1201, 3);
  GiveAll(31002, 4);
  Meet(Fuka);
  EXPECT_TRUE(player.Sees("LotteryBtn/Off"));
  Do("ExchangeBtn");
  EXPECT_FALSE(player.Sees("ExchangePopup(Clone)/Tabs"));
  for (const int full : {2, 3}) EXPECT_EQ(Goods(full)->Get<Text>("Warning")->text, "所持上限を超えます");
  EXPECT_EQ(Goods(4)->Get<Text>("Left/Text")->text, "無制限");
  EXPECT_TRUE(Goods(4)->Child("TradeBtn/On")->Active());
  Do("ExchangePopup(Clone)/CloseBtn");

  Meet(Mitsuko);
  Do("ExchangeBtn");
  EXPECT_EQ(FindAll<EventAreaExchangePopupList>().size(), 4u);
  EXPECT_TRUE(player.CanTap("TradeBtn"));
  // The player could pay for these goods. It is the absence of their trader that takes the buttons
  // away.
  Do("Tabs/2");
  EXPECT_TRUE(player.Sees("List/Away"));
  EXPECT_FALSE(player.CanTap("TradeBtn"));
  EXPECT_EQ(player.Text("ExchangePopup(Clone)/Name"), "おすそわけのミツコさん");
}

TEST_F(Trading, TheDrawNeedsDrawsLeftAndTradersWithGoods) {
  Meet(Mitsuko);
  EXPECT_EQ(player.Text("DrawsLeft"), "あと5回可能!");

  // Each step takes goods away from the traders who could still be drawn. While Fuka has any, the
  // draw stays possible.
  SetLineup(Pen, "{}");
  SetLineup(Take, "{}");
  SetLineup(Fuka, R"({"40020405":-1})");  // goods without a limit are goods
  Meet(Mitsuko);
  EXPECT_TRUE(player.Sees("LotteryBtn/On"));

  SetLineup(Fuka, "{}");
  Meet(Mitsuko);
  // The button is off for want of goods, not of draws, so the number of draws left is still shown.
  EXPECT_TRUE(player.Sees("LotteryBtn/Off"));
  EXPECT_TRUE(player.Sees("DrawsLeft"));
  EXPECT_FALSE(player.Sees("Board/Stay"));

  // All five draws are used up, and now the line about them disappears as well.
  Area().exchange_character_lot_count = 5;
  Meet(Mitsuko);
  EXPECT_FALSE(player.Sees("DrawsLeft"));
}

TEST_F(Trading, SoldOutTradersOfAnotherFestivalPreventNoDraw) {
  // These traders have rows without a lineup, so they count as sold out. Since they belong to
  // event 4002, they must not influence whether a draw is possible at 4001.
  for (const int id : {400301, 400302, 400303}) {
    DB::EventExchangeCharacter trader;
    trader.id = id;
    trader.event_id = 4002;
    LocalRows::Add(trader);
    DB::UserEventExchange soldOut;
    soldOut.id = id;
    soldOut.user_id = APIManager::UserId();
    soldOut.character_id = id;
    LocalRows::Add(soldOut);
  }
  Meet(Mitsuko);
  EXPECT_TRUE(player.Sees("LotteryBtn/On"));
}

TEST_F(Trading, ADrawCostsItsPriceOnceAndBringsAnotherTraderAlsoOnTheDaysAfterTheEvent) {
  const auto kiseki = [] { return Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI); };
  // Makes one whole draw and checks the price shown, the price paid and the change of trader. The
  // amount and the trader must be read before the draw.
  const auto draw = [&](int price) {
    const int before = kiseki();
    const std::int64_t trader = Area().exchange_character_id;
    Meet(trader);
    Do("LotteryBtn");
    EXPECT_EQ(player.Text("Cost/Num"), std::to_string(price));
    // The button is fetched once and clicked twice, so that the second click comes before the
    // popup can react. Were it to count, the price would be paid twice.
    const Ref<Button> button = player.See("DrawBtn")->Get<Button>();
    button->clicked();
    button->clicked();
    // The draw reloads the scene. That destroys the menu, and the Ref becomes empty.
    player.WaitFor("the new scene", {anyone, [this] { return !menu; }});
    EXPECT_EQ(kiseki(), before - price);
    EXPECT_NE(Area().exchange_character_id, trader);
  };
  // The first draw of a day costs 300 and the second 600. After the jump in time the price is back
  // at 300.
  draw(300);
  player.ClearRoom();
  draw(600);
  player.ClearRoom();
  EventAreaVisit::SkipPastEnd(player, 60);
  player.Ask("event_attraction/check", {{"event_id", std::to_string(Festival)}});
  draw(300);  // it is another day
}

TEST_F(Trading, NobodyPaysForAnotherTraderOnceTheStayIsOver) {
  const auto kiseki = [] { return Utility::ItemManager::GetNum(ItemType::KISEKI); };
  const int before = kiseki();
  // The stay can run out at two moments: with the draw popup already open, or before it is opened.
  // Both must end in the same message and a new scene.
  for (const bool isAsked : {true, false}) {
    Meet(Area().exchange_character_id);
    if (isAsked) Do("LotteryBtn");
    Area().exchange_character_end_time = TimeInfo::NowData();
    Do(isAsked ? "DrawBtn" : "LotteryBtn");
    EXPECT_NE(player.Text("Window/Body/Message").find("滞在期間が切れました"), std::string::npos);
    player.Back();
    player.WaitFor("the new scene", {anyone, [this] { return !menu; }});
    player.ClearRoom();
  }
  // The draw is also requested directly, past the menu, and must cost nothing either. The final
  // comparison covers both rounds of the loop and this request.
  AreaVisit::Skip(player, 9 * 3600);
  player.Ask("event_attraction/lottery", {{"event_id", std::to_string(Festival)}});
  EXPECT_EQ(kiseki(), before);
}

TEST_F(Trading, WhenAllDrawnTradersAreSoldOutTheFixedOneComes) {
  Give(Balloon, 9000);
  Give(Sparkler, 9000);
  // Each trader's stock is emptied by requests: furniture is filled up to its limit, and
  // everything else is bought in the full count at once.
  for (const std::int64_t trader : {Mitsuko, Pen, Take})
    for (auto* goods : Exchange::GoodsOf(trader))
      if (goods->reward_type == 4)
        GiveAll(goods->reward_id, 4);  // of furniture that cannot be taken nothing is left either
      else
        player.Ask("event_attraction/trade", {{"event_id", std::to_string(Festival)},
                                              {"trade_id", std::to_string(goods->id)},
                                              {"num", std::to_string(goods->exchange_count)}});
  // Meeting a trader who has nothing left reloads the scene without any tap. The check after it
  // brings the fixed trader.
  Meet(Area().exchange_character_id);
  player.WaitFor("the new scene", {anyone, [this] { return !menu; }});
  player.Ask("event_attraction/check", {{"event_id", std::to_string(Festival)}});
  EXPECT_EQ(Area().exchange_character_id, Fuka);
}

TEST_F(Trading, NothingIsTradedAfterTheStayOrTheEvent) {
  Give(Balloon, 100);
  Meet(Mitsuko);
  Do("ExchangeBtn");
  OpenTrade(3);
  // The stay ends while the popup is already open, so the popup itself has to notice it when the
  // button is tapped.
  Area().exchange_character_end_time = TimeInfo::NowData();
  Do("DecideBtn");
  EXPECT_FALSE(player.CanTap("DecideBtn"));

  // The stay is made valid again, so that only the event's end can stop the trade. Three days ago
  // is beyond the two days on which an area still gives rewards.
  Area().exchange_character_end_time = TimeInfo::NowData().AddDays(1);
  TableManager<DB::Event>::Get(Festival)->open_end_date = TimeInfo::NowData().AddDays(-3);
  // The handler is called directly because the button can no longer be tapped. The unchanged 100
  // proves that neither attempt was paid.
  Find<EventTradeItemPopup>()->OnTradeButton();
  player.Wait(1);
  EXPECT_EQ(EventArea::HeldAmount(Balloon), 100);
}

TEST_F(Trading, ARefusedTradeIsExplainedAndCanBeChanged) {
  Give(Balloon, 100);
  Meet(Mitsuko);
  Do("ExchangeBtn");
  OpenTrade(3);
  // The refusal is ordered before the tap and meets one trade only; the second attempt goes
  // through.
  player.Post("demo/fail", {{"path", "event_attraction/trade"}, {"rc", "409"}});
  Do("DecideBtn");
  EXPECT_NE(player.Text("Window/Body/Message").find("交換できませんでした"), std::string::npos);
  // This closes the message alone. The trade popup below it stays open and can be used again.
  player.Back();
  player.Wait(1);
  Do("DecideBtn");
  EXPECT_LT(EventArea::HeldAmount(Balloon), 100);
}

TEST_F(Trading, ALastLimitBreakShowsItsDecorationOverTheList) {
  constexpr std::int64_t Card = 130201002;
  Give(Balloon, 200);
  // Four copies are three limit breaks, so the copy that is traded for brings the fourth and last.
  Give(Card, 4, 5);
  DB::Card& card = *TableManager<DB::Card>::Get(Card);
  // The table's own record is changed, because the popups look the decoration up there.
  card.over_limit_decoration_id = 21003;
  Meet(Mitsuko);
  Do("ExchangeBtn");
  OpenTrade(0);
  EXPECT_TRUE(player.Sees("LimitBreakNote"));
  Do("DecideBtn");
  player.Back();
  player.Wait(1);
  EXPECT_TRUE(player.Sees("ReceivesResultSingle(Clone)"));
  // The list and the receipt are the two; the trade popup has closed.
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 2);

  player.Back();
  player.Wait(1);
  OpenTrade(0);
  // No limit is left to break, so a further copy would be converted and the popup announces that
  // instead.
  EXPECT_TRUE(player.Sees("ConversionNote"));
}

TEST_F(Trading, TheBonusPopupShowsTheVisitorOfEachGift) {
  // A copy, so that giving it another trader below leaves the table as it was.
  DB::EventExchangeBonus gift = *TableManager<DB::EventExchangeBonus>::Get(1);
  // Shows the gift and returns the id of the picture that stands for its visitor. It is read
  // before the popup closes and takes the picture away. Exactly one child is expected.
  const auto visitorOf = [this](const DB::EventExchangeBonus& bonus) {
    PopUpManager::OpenPopUp<EventAreaBonusReceivePopup>(PopUpType::EventBonusReceive)->Show(bonus);
    player.Wait(1);
    const Ref<Object> place = player.See("BonusReceive(Clone)/Visitor");
    EXPECT_EQ(place->ChildCount(), 1);
    EXPECT_EQ(player.Text("Gifts/1/Held"), "0 → <color=#00a0e9>30</color>");
    const auto id = place->Child(0)->Id();
    Do("BonusReceive(Clone)/CloseBtn");
    return id;
  };
  const auto first = visitorOf(gift);
  EXPECT_EQ(visitorOf(gift), first);
  gift.event_exchange_character_id = Pen;
  EXPECT_NE(visitorOf(gift), first);
}
}  // namespace
