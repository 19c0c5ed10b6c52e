// The tabs of the shop, and buying with what the player has.
#include <algorithm>
#include <set>

#include "app/game_const.h"
#include "in_shop.h"
#include "net/error_pop_up_manager.h"
#include "net/item_manager.h"
#include "shop/popups/result_popups.h"
#include "tools/area_visit.h"
#include "ui/pop_up_manager.h"

namespace {
using SubTab = ShopPanel::SpecialShopType;
const std::string kBuy = "ShopBuyItem(Clone)/";
const std::string kTrade = "ShopTradeItem(Clone)/";

TEST(ShopScreen, TheTimeUntilTheLimitsStartAnew) {
  const auto at = [](int day, int hour, int minute = 0) {
    return DateTime::Of(2024, 9, day, hour, minute);
  };  // 1: Sunday

  // Limits start anew at 3:00: each day, on Mondays, or on the 1st. The rest is rounded down to
  // one unit, so Monday 12:00 has 6 days and 15 hours left and shows 06. A daily limit shows 24
  // hours, not one day, and events show nothing.
  const struct {
    SubTab tab;
    DateTime now;
    const char* text;
  } cases[] = {{SubTab::DAILY, at(3, 3), "残り24時間"},     {SubTab::DAILY, at(3, 2, 15), "残り45分"},
               {SubTab::WEEKLY, at(1, 4), "残り23時間"},    {SubTab::WEEKLY, at(2, 2, 30), "残り30分"},
               {SubTab::WEEKLY, at(2, 12), "残り06日"},     {SubTab::WEEKLY, at(7, 12), "残り01日"},
               {SubTab::MONTHLY, at(1, 2, 30), "残り30分"}, {SubTab::MONTHLY, at(1, 3), "残り30日"},
               {SubTab::MONTHLY, at(30, 20), "残り07時間"}, {SubTab::EVENT, at(1, 0), ""}};

  for (auto& c : cases) EXPECT_EQ(ShopPanel::RemainingText(c.tab, c.now), c.text) << c.now.Print();
}

TEST(ShopScreen, NewOffersAreMarkedUntilEverySubTabWasSeenAndLinksAreUsedOnce) {
  InShop shop;
  const std::string mark = "/Cmn_AttentionIcon01_Footer";
  // A link that matches no sub-tab must fall back to the daily one, where product 5001 stands.
  ShopDataManager::instance().SpecialShopLink = 9;
  shop.Tab(ShopType::SPECIAL_SHOP);
  EXPECT_TRUE(shop.Sees("Product5001"));
  EXPECT_TRUE(shop.Sees("WeeklyBtn" + mark));
  // Opening the tab has shown the daily goods alone, so the mark has to stay until the other three
  // were opened too.
  EXPECT_EQ(Prefs().Integer(Common::Global::SPECIAL_SHOP_NEWITEM_ALL_WATCHED), 0);
  for (const std::string tab : {"Weekly", "Monthly", "Event"}) shop.Tap("Row/" + tab + "Btn");
  EXPECT_FALSE(shop.Sees("Side/SpecialBtn" + mark));
  EXPECT_EQ(Prefs().Integer(Common::Global::SPECIAL_SHOP_NEWITEM_ALL_WATCHED), 1);

  // The waiting link overrides the button: the first tap on the item tab lands in the special
  // shop, the second one where it says. That proves the link was cleared.
  ShopDataManager::instance().directLinkShopType = ShopType::SPECIAL_SHOP;
  ShopDataManager::instance().SpecialShopLink = 3;
  shop.Tap("Side/ItemBtn");
  shop.Expect("Product5021");
  shop.Tap("Side/ItemBtn");
  shop.Expect("Product2001");
  HeaderController::instance()->OnclickShop("Diamond");
  shop.Expect("Product1001");
}

TEST(ShopScreen, AShelfHoldsAsManyGoodsInARowAsTheWindowIsWide) {
  InShop shop;
  shop.Tab(ShopType::ITEM_SHOP);
  shop.Expect("Product2001");
  const auto inFirstRow = [&](Vec2i window) {
    Screen::Resize(window);
    shop.Wait(.2);
    const auto cells = shop.See("Product2001")->Parent()->Children();
    // Cells in one row get the same y, so those level with the first cell are the first row.
    const float top = cells[0]->Get<Rect>()->pos.y;
    return std::ranges::count_if(cells, [&](auto& cell) { return cell->template Get<Rect>()->pos.y == top; });
  };
  // The number does not simply follow the pixels: 960 and 1280 both give four.
  EXPECT_EQ(inFirstRow({1600, 720}), 6);
  EXPECT_EQ(inFirstRow({960, 720}), 4);
  EXPECT_EQ(inFirstRow({1280, 720}), 4);
}

TEST(ShopScreen, EveryDecorationStandsInExactlyOneCategory) {
  using Flow = ShopPanel::decoFlowType;
  InShop shop;
  shop.Tab(ShopType::DECORATION_SHOP);
  EXPECT_EQ(shop.Text("Product3008/BackBase/Text"), "＜購入条件＞\n遊園地RANK [F] 以上");
  EXPECT_FALSE(shop.CanTap("Product3008/BuyBtn"));
  // A multiset, because a plain set would hide a piece that is listed in two categories.
  std::multiset<std::string> listed;
  for (const Flow category : AllOf<Flow>()) {
    // The values before DESK are not among the categories that share out the pieces, and counting
    // them would list pieces twice.
    if (category < Flow::DESK) continue;
    Find<ShopPanel>()->onDecoFlowTypeBtnClicked(category);
    for (Ref<Object> cell : shop.See("Deco/Shelf/View/Content")->Children()) listed.insert(cell->name);
    if (category == Flow::POSTER) EXPECT_TRUE(shop.Sees("Product3003"));
  }
  // Goes by the catalogue and not by the page, so a piece that no category shows is found as well.
  for (const ShopData* piece : ShopDataManager::instance().GetShopDataList(ShopType::DECORATION_SHOP))
    EXPECT_EQ(listed.count("Product" + std::to_string(piece->ShopDataID)), 1u) << piece->ItemName;
}

TEST(ShopScreen, OneRequestForAConfirmationAndTheLimitCountsWhatWasBoughtToday) {
  InShop shop;
  shop.Tab(ShopType::ITEM_SHOP);
  const int kiseki = BalanceOf(PurchaseType::KISEKI);
  shop.Choose(2011);  // 600 kiseki, five a day
  // The quantity starts at 1, so two taps make 3, and 3×600 = 1800.
  shop.Tap(kBuy + "Quantity/PlusBtn");
  shop.Tap(kBuy + "Quantity/PlusBtn");
  EXPECT_EQ(shop.Text(kBuy + "Sum/Price/Num"), "1800");
  // Both presses fall in the same frame, before any reply. A second request would take another
  // 1800 or raise an error, and both are ruled out below.
  shop.Press(kBuy + "BuyBtn");
  shop.Press(kBuy + "BuyBtn");
  shop.Expect("ShopBuyResult(Clone)");
  EXPECT_NE(shop.Text("ShopBuyResult(Clone)/ItemText").find("×9<"), std::string::npos);  // three bundles of three
  shop.Tap("ShopBuyResult(Clone)/CloseBtn");
  EXPECT_EQ(BalanceOf(PurchaseType::KISEKI), kiseki - 1800);
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  EXPECT_EQ(shop.Text("Product2011/Tags/Remaining"), "あと2回");

  shop.Choose(2011);
  // Five a day less the three just bought leaves 2. The quantity stops there however often plus is
  // pressed.
  for (int i = 0; i < 4; ++i) shop.Press(kBuy + "Quantity/PlusBtn");
  EXPECT_EQ(shop.Text(kBuy + "Quantity/NumText"), "2");
  shop.Tap(kBuy + "BuyBtn");
  shop.Expect("Product2011/Accessories/SoldOut");
  EXPECT_TRUE(shop.Sees("Product2011/BuyBtn/Off/Purchased"));
}

TEST(ShopScreen, TheBillShowsWhatIsLeftAndAGreyButtonBuysNothing) {
  InShop shop;
  // Gives 50 paid diamonds, the left-hand number on the bills below.
  shop.Ask("debug/recieve", {{"type", "99"}, {"amount", "50"}});
  const int free = Utility::ItemManager::GetDaiamondNums().free;
  // Changes the price in the catalogue itself, then opens the tab again so the cell is built from
  // it. Popups of the previous offer are closed first.
  const auto offer = [&](PurchaseType currency, int price) {
    PopUpManager::CloseAllPopUp();
    InShop::Listed(2003).ItemCost = currency;
    InShop::Listed(2003).ItemCostNum = price;
    shop.Tab(ShopType::ITEM_SHOP);
    shop.Choose(2003);
  };
  // Free diamonds are spent first: they go to 0, and the missing 20 come from the paid ones, 50 -
  // 20 = 30.
  offer(PurchaseType::DIAMOND, free + 20);
  EXPECT_EQ(shop.Text(kBuy + "Sum/Free/Num"), std::to_string(free) + " → <color=#00a0e9>0</color>");
  EXPECT_EQ(shop.Text(kBuy + "Sum/Paid/Num"), "50 → <color=#00a0e9>30</color>");
  // This currency takes paid diamonds alone, so the free ones are shown without a change.
  offer(PurchaseType::COMPENSATION_DIAMOND, 50);
  EXPECT_EQ(shop.Text(kBuy + "Sum/Free/Num"), std::to_string(free));
  EXPECT_EQ(shop.Text(kBuy + "Sum/Paid/Num"), "50 → 0");

  offer(PurchaseType::KISEKI, BalanceOf(PurchaseType::KISEKI) + 1);
  EXPECT_EQ(shop.Text(kBuy + "Warning"), "キセキが足りません");
  // One kiseki is missing. Press calls the button's handler even though it is grey, so the handler
  // too must refuse.
  shop.Press(kBuy + "BuyBtn");
  shop.Wait(.5);
  EXPECT_EQ(Utility::ItemManager::GetDaiamondNums().free, free);

  // With 51 wanted and 50 held, a way to the diamonds takes the place of the buying button.
  offer(PurchaseType::COMPENSATION_DIAMOND, 51);
  EXPECT_FALSE(shop.Sees(kBuy + "BuyBtn"));
  shop.Tap(kBuy + "ToShopBtn");
  EXPECT_TRUE(shop.Sees("Product1001"));
}

TEST(ShopScreen, AnOfferThatHasEndedMeanwhileIsToldAndTheListStaysWhereItWas) {
  InShop shop;
  shop.Tab(ShopType::ITEM_SHOP);
  const Ref<ScrollView> list = shop.See("Other/Shelf")->GetBelow<ScrollView>();
  const auto buy = [&] {
    // The middle of the list, so that a jump to either end would be noticed.
    list->SetPosition({0, .5f});
    // Choose would move the cell to the front of the list and so disturb the position under test.
    shop.Press("Product2011/BuyBtn");
    shop.Wait(.5);
    shop.Tap(kBuy + "BuyBtn");
    shop.Wait(1);
  };
  const int kiseki = BalanceOf(PurchaseType::KISEKI);
  // Refuses one purchase as ended; the second buy below goes through.
  shop.Post("demo/fail", {{"path", "shop/purchase"}, {"rc", "410"}});
  buy();
  // An ended offer is an expected answer, told in the shop's own message and not in the general
  // error popup.
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  EXPECT_NE(shop.Text("NameError(Clone)/Message").find("期間外"), std::string::npos);
  shop.Back();
  shop.Wait(.5);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);

  buy();
  shop.Tap("ShopBuyResult(Clone)/CloseBtn");
  // The refused attempt cost nothing: 600 are gone, not 1200.
  EXPECT_EQ(BalanceOf(PurchaseType::KISEKI), kiseki - 600);
  EXPECT_NEAR(list->Position().y, .5f, .01f);
}

TEST(ShopScreen, ThePageFollowsTheClockIntoTheNextDay) {
  InShop shop;
  const auto buy = [&shop] {
    shop.Choose(5001);  // once a day
    shop.Tap(kBuy + "BuyBtn");
    shop.Tap("ShopBuyResult(Clone)/CloseBtn");
    shop.Expect("Product5001/Accessories/SoldOut");
  };
  shop.Tab(ShopType::SPECIAL_SHOP);
  buy();
  // At one o'clock just under two hours remain until 3:00, which are rounded down to 01.
  AreaVisit::SkipToHour(shop, 1);
  shop.Wait(2);
  EXPECT_EQ(shop.Text("Period/Remaining"), "残り01時間");
  // Passes 3:00 with the page open, so the sold out product must become available without leaving
  // the tab.
  AreaVisit::SkipToHour(shop, 4);
  shop.Expect("Product5001/Tags/Remaining");

  buy();
  shop.Back();  // to the menu
  shop.Wait(1);
  // Now the limit starts anew while the shop is closed, and the page must not come back with
  // yesterday's state.
  AreaVisit::SkipToHour(shop, 3);
  shop.Tap("Buttons/ShopBtn");
  shop.Tap("Side/SpecialBtn");
  shop.Expect("Product5001/Tags/Remaining");
}

TEST(ShopScreen, ASetForDiamondsListsWhatItBrought) {
  InShop shop;
  shop.Tab(ShopType::ITEM_SHOP);
  const int diamonds = BalanceOf(PurchaseType::DIAMOND);
  shop.Choose(2010);
  shop.Tap("ShopBuyItemSetDiamond(Clone)/BuyBtn");
  shop.Expect("ShopBuySetItemResult(Clone)");
  EXPECT_EQ(shop.Text("ShopBuySetItemResult(Clone)/Contents/View/Content"), "・元気ドーナツ×5");
  // The price is taken once for the set, not for each of its five doughnuts.
  EXPECT_EQ(BalanceOf(PurchaseType::DIAMOND), diamonds - 80);
}

TEST(ShopScreen, ACardIsNewThenBreaksItsLimitAndTheLastBreakBringsItsDecoration) {
  InShop shop;
  shop.Ask("debug/recieve", {{"type", "3"}, {"id", "4203"}, {"amount", "999"}});
  const std::string result = "ShopTradeResult(Clone)/";
  std::string held;
  // Makes one trade and tells whether a further popup announced something received. The amount
  // held is read before the result closes, and the words about conversion must show in that case
  // and no other.
  const auto trade = [&](int product, const std::string& view) {
    shop.Choose(product);
    EXPECT_TRUE(shop.Sees(kTrade + view)) << view;
    shop.Tap(kTrade + "BuyBtn");
    shop.Expect(result + "CloseBtn");
    held = shop.Text(result + "Held/Num");
    EXPECT_EQ(shop.Sees(result + "Words/ConversionDetailText"), view == "Conversion");
    shop.Tap(result + "CloseBtn");
    shop.Wait(.5);
    const bool announced = shop.Sees("ReceivesResultSingle(Clone)");
    if (announced) shop.Back();
    return announced;
  };
  shop.Tab(ShopType::TRADE_SHOP);
  EXPECT_FALSE(trade(4003, "NewCard"));
  // The first trade brought the card and these are two more copies. Two trades then complete the
  // limit breaks, so the fourth break brings the decoration and the next copy is converted.
  shop.Ask("debug/recieve", {{"type", "5"}, {"id", "130301002"}, {"amount", "2"}});
  EXPECT_FALSE(trade(4003, "LimitBreak"));
  EXPECT_TRUE(trade(4003, "LimitBreak"));
  EXPECT_FALSE(trade(4003, "Conversion"));

  // Paid with the same feathers that the card turns into.
  shop.Ask("debug/recieve", {{"type", "5"}, {"id", "140404001"}, {"amount", "5"}});
  shop.Ask("debug/recieve", {{"type", "3"}, {"id", "4202"}, {"amount", "200"}});
  const int feathers = BalanceOf(PurchaseType::VELKWIN_WHITE);
  EXPECT_FALSE(trade(4002, "Conversion"));
  // The price of 100 is taken off first and the 50 from the conversion are added after it. The
  // left number is thus the balance after paying, not the one before the trade.
  EXPECT_EQ(held, fmt::format("{} → <color=#00a0e9>{}</color>", feathers - 100, feathers - 50));

  auto popup = PopUpManager::OpenPopUp<PopUpShopBuyResult>(PopUpManager::PopUpType::ShopTradeResult);
  // An ordinary item instead of a card. The 8 is filled up with a wide space to stand under two
  // digits.
  popup->TradeInitialize(
      {.id = 1202, .type = 3, .itemName = "穴", .beginHoldAmount = 8, .holdAmount = 10, .tradeNum = 2});
  EXPECT_FALSE(shop.Sees(result + "Words/ConversionDetailText"));
  EXPECT_EQ(shop.Text(result + "Words/ItemDetailText"), "<color=#00a0e9>穴×2</color>を\n交換しました");
  EXPECT_EQ(shop.Text(result + "Held/Num"), "　8 → <color=#00a0e9>10</color>");
}
}  // namespace
