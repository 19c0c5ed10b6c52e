// Purchases with real money.
#include <climits>

#include "app/account.h"
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "home/account/drum_scroll.h"
#include "in_shop.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "shop/cells/shop_diamond_item_list.h"
#include "shop/purchaser.h"
#include "support/rows.h"
#include "tools/area_visit.h"
#include "tools/bad_line.h"
#include "tools/first_days.h"
#include "ui/pop_up_manager.h"

namespace {
const std::string kConfirm = "ShopBuyDiamond(Clone)/BuyBtn";
const std::string kResult = "ShopBuyResult(Clone)";
const std::string kError = "NameError(Clone)/Message";

int PaidDiamonds() { return BalanceOf(PurchaseType::COMPENSATION_DIAMOND); }

// How many purchases the store still holds as not confirmed.
int OpenInStore(Player& player) {
  int open = 0;
  // Kept under a name because the same callback has to be removed again: it refers to the local
  // counter, which ends with this function.
  const Callback<void(const Product&)> count{anyone, [&open](const Product&) { ++open; }};
  Phone::Shop().delivered.Add(count);
  // Setting up the purchaser again makes the store deliver once more whatever was not confirmed;
  // the second of waiting gives those deliveries time to arrive.
  Purchase::Purchaser::Instance()->EntryPurchase(Purchase::Purchaser::StoreProducts());
  player.Wait(1);
  Phone::Shop().delivered.Remove(count);
  return open;
}

// Open purchases are made up for on the way into the room, so balances are checked after this and
// not right after the restart.
void StartAgain(InShop& shop) {
  shop.Restart();
  shop.EnterRoom();
  shop.Wait(1);
}

TEST(Purchase, KilledInAnyFrameItIsDeliveredOnceOrNotCharged) {
  InShop shop;
  int expected = PaidDiamonds();
  bool wasThrough = false;
  // Each round lets one more frame pass between the press and the restart, until the result is
  // already on the screen when the game is cut off.
  for (int frames = 0; !wasThrough; ++frames) {
    ASSERT_LT(frames, 30) << "the result never comes";
    bool charged = false;
    shop.Choose(1001);
    Phone::Shop().delivered.Add({anyone, [&charged](const Product&) { charged = true; }});
    // Press lets no time pass, so the frames counted below start exactly at the confirmation.
    shop.Press(kConfirm);
    for (int i = 0; i < frames; ++i) Loop::Step(1 / 60.0);
    wasThrough = shop.Sees(kResult);
    StartAgain(shop);
    // The store's own delivery decides what is owed. A round cut before the charge must add
    // nothing, one cut after it exactly 60.
    if (charged) expected += 60;
    EXPECT_EQ(PaidDiamonds(), expected) << "killed after " << frames << " frames";
    EXPECT_EQ(OpenInStore(shop), 0);
    shop.Enter();
  }
  // A new player starts at 0 and the last round brings 60, so 120 needs at least one earlier round
  // that was charged and then cut.
  EXPECT_GE(expected, 120) << "it was also cut between the charge and the result";
}

TEST(Purchase, AnOfferThatEndsOnTheOpenPageIsRefusedAndGoesWithTheDay) {
  constexpr std::int64_t kWeek = 7 * 24 * 60 * 60;
  InShop shop;
  shop.Tab(ShopType::SPECIAL_SHOP);
  shop.Tap("Row/EventBtn");
  // One minute past the week, so the offer has surely ended while the open page still lists it.
  shop.PassTime(kWeek + 60);  // the device does not know yet
  shop.Choose(5031);          // for a player's first week
  shop.Expect("NameError(Clone)");
  EXPECT_NE(shop.Text(kError).find("期間外"), std::string::npos);
  shop.Back();
  AreaVisit::Skip(shop, kWeek);
  // Nothing is tapped here: the page has to drop the ended offer by itself.
  shop.WaitFor("the end", {anyone, [&] { return !shop.Sees("Product5031"); }});
}

TEST(Purchase, AnOfferThatWasBoughtOnAnotherDeviceIsRefusedAndListedAsSoldOut) {
  InShop shop;
  shop.Tab(ShopType::SPECIAL_SHOP);
  shop.Tap("Row/EventBtn");
  // Sends a receipt straight to the server, as a second device would, so this page knows nothing
  // of it. The receipt is JSON in a string, and its Payload is a further JSON string inside that,
  // hence the doubled escapes. It has to name this player's id.
  shop.Post(
      "purchacing/verification",
      {{"receipt", R"({"Store":"demo","TransactionID":"1","Payload":"{\"product\":\"funfair.set11\",\"player\":)" +
                       std::to_string(OwnUser()->id) + R"(}"})"}});
  shop.Choose(5031);  // once
  shop.Expect("NameError(Clone)");
  shop.Back();
  // Closing the refusal is enough to bring the list up to date.
  shop.Expect("Product5031/Accessories/SoldOut");
}

TEST(Purchase, ALostVerificationIsMadeUpForInTheRoomAndPaysOnce) {
  InShop shop;
  // In the first case the request is lost, in the second the reply. The server may then have paid
  // already, so the repeated verification must not pay again: both end at 60 more.
  for (const auto mishap : {BadLine::Mishap::Lost, BadLine::Mishap::ReplyLost}) {
    const int before = PaidDiamonds();
    BadLine::Arrange(shop, "purchacing/verification", mishap);
    shop.Choose(1001);
    shop.Tap(kConfirm);
    BadLine::WaitForFailure(shop);
    EXPECT_FALSE(shop.Sees(kResult));
    BadLine::GiveUp(shop);
    // The store still holds the purchase, and entering the room is what sends its receipt again.
    shop.EnterRoom();
    EXPECT_EQ(PaidDiamonds(), before + 60) << int(mishap);
    EXPECT_EQ(FirstDays::CompareCounters(shop), "");
    EXPECT_EQ(OpenInStore(shop), 0);
    shop.Enter();
  }
}

TEST(Purchase, AReceiptThatIsRefusedTwiceWaitsForTheNextStartAndBarsNoWay) {
  InShop shop;
  // The first refusal meets the purchase itself, the second the new attempt in the room.
  shop.Post("demo/fail", {{"path", "purchacing/verification"}, {"rc", "400"}, {"times", "2"}});
  shop.Choose(1001);
  shop.Tap(kConfirm);
  BadLine::GiveUp(shop);
  shop.Tap(Vec2{.5f, .4f});
  BadLine::GiveUp(shop);  // in the room
  shop.EnterRoom();
  shop.Enter();
  // No refusal is left by now, so a third attempt would have paid. The 0 shows that none was made
  // before the restart.
  EXPECT_EQ(PaidDiamonds(), 0);
  StartAgain(shop);
  EXPECT_EQ(PaidDiamonds(), 60);
}

TEST(Purchase, OneOfAnotherAccountWaitsUntilThatIsBack) {
  InShop shop;
  // Kept here because Forget drops the account, and the test has to return to it.
  const std::string payer = APIManager::userId(), password = APIManager::passwd();
  bool charged = false;
  shop.Choose(1001);
  Phone::Shop().delivered.Add({anyone, [&charged](const Product&) { charged = true; }});
  shop.Press(kConfirm);
  while (!charged) Loop::Step(1 / 60.0);
  Account::Forget();
  StartAgain(shop);  // a failed check would stand in the way
  EXPECT_NE(APIManager::userId(), payer);
  // The new account neither receives the diamonds nor confirms the purchase, so it stays open in
  // the store for the one who paid.
  EXPECT_EQ(OpenInStore(shop), 1);

  Account::Keep(std::stoll(payer), password);
  StartAgain(shop);
  EXPECT_EQ(PaidDiamonds(), 60);
  EXPECT_EQ(OpenInStore(shop), 0);
}

TEST(Purchase, ASceneChangeDoesNotCutItAndLeavesNothingForTheNextOne) {
  InShop shop;
  shop.Choose(1001);
  shop.Press(kConfirm);
  // Leaves in the same frame as the press, so the purchase has to finish without the page that
  // began it.
  AppSceneManager::ChangeScene<MyRoomScene>(false);
  shop.WaitForScene("MyRoomScene");
  shop.ClearRoom();
  EXPECT_EQ(PaidDiamonds(), 60);

  shop.Enter();
  // Both answers of the store are told in the same words, and neither may leave a popup behind or
  // change the balance.
  for (const char* answer : {"cancel", "fail"}) {
    Config::Set("store", answer);
    shop.Choose(1001);
    shop.Tap(kConfirm);
    EXPECT_EQ(shop.Text(kError), "購入をキャンセルしました");
    EXPECT_FALSE(shop.Sees(kResult));
    shop.Back();
    shop.Wait(.5);
    EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  }
  EXPECT_EQ(PaidDiamonds(), 60);

  Config::Set("store", "buy");
  shop.Choose(1001);
  EXPECT_EQ(shop.Text("ShopBuyDiamond(Clone)/Paid/Num"), "60 → <color=#00a0e9>120");
  // Two presses in one frame must start one purchase: 120 and not 180.
  shop.Press(kConfirm);
  shop.Press(kConfirm);
  shop.Expect(kResult);
  shop.Wait(1);
  EXPECT_EQ(PaidDiamonds(), 120);
}

TEST(Purchase, ARefusedStartSaysSoFreesTheButtonAndIsNotEndedByAnotherProduct) {
  InShop shop;
  shop.Choose(1001);
  // Keeps the purchaser busy with another product, so that the confirmation below cannot start its
  // own.
  ASSERT_TRUE(Purchase::Purchaser::Instance()->PurchaseButtonClick("funfair.set02"));
  shop.Press(kConfirm);
  shop.Wait(1);
  EXPECT_NE(shop.Text(kError).find("購入を開始できません"), std::string::npos);
  EXPECT_FALSE(shop.Sees(kResult));
  // The other product has arrived with its 300. That delivery must not pass for the result of the
  // one being confirmed, which is why no result popup may show.
  EXPECT_EQ(shop.Text("Money/Paid/Num"), "300");
  shop.Back();
  // The same confirmation is still open and its button works again: 300 and 60 make 360.
  shop.Tap(kConfirm);
  shop.Expect(kResult);
  EXPECT_EQ(PaidDiamonds(), 360);
}

TEST(Purchase, TheResultComesAlsoWhenTheConfirmationWasClosed) {
  InShop shop;
  shop.Choose(1001);
  shop.Press(kConfirm);
  // The popup that started the purchase is gone before the store answers, so the result cannot
  // depend on it.
  PopUpManager::CloseAllPopUp();
  shop.Tap(kResult + "/CloseBtn");
  shop.Wait(.5);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
}

TEST(Purchase, TheTabIsEmptyUntilTheStoreIsThere) {
  InShop shop;
  // Starting the purchaser anew puts it back to where the store has not answered yet.
  Purchase::Purchaser::Instance()->EntryPurchase(Purchase::Purchaser::StoreProducts());
  // Called directly because Tab would wait a tenth of a second, in which the store could already
  // answer.
  Find<ShopPanel>()->onSideMenuBtnClicked(ShopType::DIAMOND_SHOP);
  EXPECT_TRUE(shop.Sees("Other/Shelf/Empty"));
  shop.Expect("Product1001");
  EXPECT_FALSE(shop.Sees("Other/Shelf/Empty"));
}

TEST(Purchase, TheDateOfBirthIsAskedOnceAndAChildStopsAtTheCap) {
  InShop shop;
  Prefs().Remove("dateBirth");
  shop.Choose(1001);
  shop.Wait(.5);
  const auto turn = [&](const char* drum, int number) {
    const Ref<DrumScroll> scroll = shop.See(std::string("ShopAgeVerification(Clone)/") + drum)->Get<DrumScroll>();
    // The drums count from 1: month 4 is April, and year 1 is 1920.
    scroll->num = number;
    scroll->Default();
  };
  turn("Month", 4);
  // April has 30 days, so this date is refused and must not be stored.
  turn("Day", 31);
  shop.Tap("EnterBtn");
  EXPECT_EQ(shop.Text(kError), "無効な生年月日です");
  EXPECT_FALSE(Prefs().Has("dateBirth"));
  shop.Back();
  const int year = TimeInfo::NowData().Year() - 10;
  turn("Year", year - 1919);
  turn("Day", 7);
  shop.Tap("EnterBtn");
  EXPECT_EQ(Prefs().Text("dateBirth"), std::to_string(year) + "-4-7");

  // The cap at this age is 5000 yen. Reaching it exactly is allowed; the 100 yen of the next
  // product would make 5100.
  shop.Choose(1005);  // exactly 5000 yen
  shop.Tap(kConfirm);
  shop.Tap("ShopBuySetItemResult(Clone)/CloseBtn");
  shop.Choose(1001);
  EXPECT_EQ(shop.Text(kError), "今月の購入可能金額を超えるため\n購入出来ません");
}

class Age : public RowsTest {};  // on 2020-09-13

TEST_F(Age, TheCapRisesOnTheBirthday) {
  // On 2020-09-13 the first turns 16 tomorrow and the second today, which lifts the cap from 5000
  // to 10000. The third is still 19, the fourth turns 20 today and has no cap. Without a date
  // nothing may be bought.
  const std::pair<const char*, int> caps[] = {
      {"2004-9-14", 5000}, {"2004-9-13", 10000}, {"2000-10-1", 10000}, {"2000-9-13", INT_MAX}, {"None", 0}};
  for (auto [born, cap] : caps) EXPECT_EQ(ShopDiamondItemList::GetPurchaseLimit(born), cap) << born;
}

TEST_F(Age, OnlyDaysThatHaveBeenAreTaken) {
  // 2000 and 1920 are leap years and 2019 is not. Today itself still counts as a day that has
  // been, tomorrow does not.
  for (BirthDate day : {BirthDate{2000, 2, 29}, {1920, 2, 29}, {1990, 12, 31}, {2020, 9, 13}})
    EXPECT_TRUE(day.IsPossible()) << day.year;
  for (BirthDate day : {BirthDate{2019, 2, 29}, {1990, 4, 31}, {2020, 9, 14}})
    EXPECT_FALSE(day.IsPossible()) << day.year;
}
}  // namespace
