// The player's account as a player meets it: profile, friends, likes, another device, registration.
#include <gtest/gtest.h>

#include <fmt/format.h>
#include <unistd.h>
#include <memory>

#include "app/app_scene_manager.h"
#include "app/time_info.h"
#include "cards/card_data_manager.h"
#include "cards/widgets/common_card_s.h"
#include "home/account/drum_scroll.h"
#include "home/friends/like_pop_up.h"
#include "net/api_manager.h"
#include "net/db_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/item_manager.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "support/demo_server.h"
#include "tools/finger.h"
#include "tools/player.h"

namespace {
// These tests drive one simulated player against one demo server through the account pages. Both
// live for the whole suite, so follows, names and open scenes left by one test are the starting
// point of the next. The folder has a part for the game service's account, one for the first
// device and one for each further device. UseAnotherDevice replaces only the player; the server
// stays, and that is how an account can be moved. The process id in the name keeps runs at the
// same time apart.
const std::string folder = testing::TempDir() + "/funfair-account-" + std::to_string(getpid());

// One player for all tests: the opening has to be played only once.
struct Account : testing::Test {
  // Static, because gtest makes a new Account object for each test and plain members would start
  // empty every time.
  static inline std::unique_ptr<DemoServer> server;
  static inline std::unique_ptr<Player> player;

  // gtest runs this once, before the first test. The order matters: the environment is set before
  // a player exists, and the server has to be there first because the player is given its url.
  static void SetUpTestSuite() {
    Screen::Open({1280, 720}, true);
    // The path lies beside the device folders, not inside one, so that a second device meets the
    // same service account. The 1 replaces a value that the environment may already have.
    setenv("FUNFAIR_PHONE", (folder + "/games").c_str(), 1);  // the game service's account, on whatever device
    server = std::make_unique<DemoServer>();
    player = std::make_unique<Player>(server->url(), folder + "/old");
    Begin();
  }

  // The player goes before the server it talks to, and the folder goes last, when neither of them
  // is left to use it.
  static void TearDownTestSuite() {
    player.reset();
    server.reset();
    RemoveFile(folder);
  }

  static void Begin() {  // from the title to the home screen
    player->WaitForScene("TitleScene");
    player->Tap(Vec2{.5f, .4f});
    // A fresh device stops at the terms, while one that has agreed already may go straight home.
    // Waiting for either lets the same method serve the first start and the start after a
    // transfer.
    player->WaitFor("the terms or the home screen",
                    {anyone, [] { return player->See("AgreeBtn") || Scenes::Active() == "MyRoomScene"; }});
    if (player->See("AgreeBtn")) player->Tap("AgreeBtn");
    // The opening may lie between the title and the room, so this wait gets a limit of its own.
    player->WaitForScene("MyRoomScene", 600);
    player->ClearRoom();
  }

  // Of the same person, who has begun another park there and is back at the title.
  static void UseAnotherDevice(const std::string& name) {
    // Emptied first on purpose: the assignment alone would build the new player while the old one
    // is still alive.
    player.reset();
    player = std::make_unique<Player>(server->url(), folder + "/" + name);
    Begin();
    Visit("TitleScene");
  }

  // The decks stand for the data of the account: a row left over from the park that was begun on
  // this device would carry another user_id. Without rows the loop checks nothing, and only the id
  // is compared.
  static void ExpectOnlyTheAccount(const std::string& id) {
    EXPECT_EQ(APIManager::userId(), id);
    for (auto& deck : TableManager<DB::UserDeck>::GetData()) EXPECT_EQ(std::to_string(deck.user_id), id);
  }

  // Goes there directly instead of tapping through the menus, and returns only when the scene has
  // been reached.
  static void Visit(const std::string& scene) {
    AppSceneManager::ChangeScene(scene);
    player->WaitForScene(scene);
  }

  // The tap comes first to give the field the keys. The 70 presses are an upper bound: of a longer
  // text the rest would stay and mix with the new one.
  static void Write(const std::string& field, const std::string& text) {  // in place of what it holds
    player->Tap(field);
    for (int i = 0; i < 70; ++i) finger::Key(SDLK_BACKSPACE);
    player->Type(text);
  }
};
}  // namespace

TEST_F(Account, AProfileThatCannotBeHadLeadsBack) {
  // Leaves no profile from an earlier visit at hand when the server refuses to send one.
  TableManager<DB::UserProfile>::Clear();
  // Has to be posted before the scene changes, or the request could be answered normally. Visit is
  // not used next because it would wait for the page itself, while the popup is what counts here.
  server->post("demo/fail", {{"path", "my_profile/get"}, {"rc", "60100"}});
  AppSceneManager::ChangeScene("MyProfileScene");
  player->WaitFor("the popup", {anyone, [] { return ErrorPopUpManager::IsOpenPopup(); }});
  player->Wait(1);
  player->Back();
  player->WaitForScene("MyRoomScene");
}

TEST_F(Account, ANewNameIsShownAndAForbiddenOneIsNot) {
  Visit("MyProfileScene");
  player->Tap("UserName/EditBtn");
  Write("Field", "ほしくず園長");
  player->Tap("OkBtn");
  player->Wait(1);
  EXPECT_EQ(player->Text("UserName/Text"), "ほしくず園長");

  // The refusal is shown as a message in the dialog, which stays open. It has to be cancelled
  // before the page can show that the former name still stands.
  player->Tap("UserName/EditBtn");
  Write("Field", "ばか園長");
  player->Tap("OkBtn");
  player->Wait(1);
  EXPECT_EQ(player->Text("Message"), "使用できない単語が含まれています");
  player->Tap("CancelBtn");
  EXPECT_EQ(player->Text("UserName/Text"), "ほしくず園長");

  player->Tap("HeroineName/EditBtn");
  Write("Field", "ながいなまえ");  // one too many
  // The name has six characters, so five is the most that fits. The button is withheld, and
  // nothing is sent.
  EXPECT_FALSE(player->See("OkBtn"));
  player->Tap("CancelBtn");
}

TEST_F(Account, TheFavouriteIsChosenAmongAllFormsOfTheCards) {
  Visit("MyProfileScene");
  const auto* comet = CardDataManager::instance().GetUserCardByCardID(110201001);
  // A row in the form of a server reply, which makes one card bloom: its road id is the card's id,
  // 110201001, followed by 01. The doubled braces are fmt's way to write single ones.
  const std::string road = fmt::format(R"({{"id":1,"user_id":{},"user_card_id":{},"hero_road_id_csv":"11020100101"}})",
                                       APIManager::userId(), comet->id);
  // SetList is a task that runs over frames, hence the short wait before the list is opened.
  DBManager::Instance().StartTask(DBManager::SetList("{\"user_hero_road\":[" + road + "]}", false));
  player->Wait(.1);
  player->Tap("ChangeBtn");
  player->Wait(1);
  const auto cards = player->See("ListPopup(Clone)/List/View/Content")->AllBelow<CommonCardS>();
  // Nine plain cards give one entry each and the bloomed one gives two, 9 + 2 = 11. This is an
  // ASSERT because the lines below index into the list.
  ASSERT_EQ(cards.size(), 11u) << "ten, and one of them has bloomed";
  EXPECT_EQ(cards[1]->CardId, comet->card_id);
  EXPECT_FALSE(cards[0]->IsBloom);
  EXPECT_TRUE(cards[1]->IsBloom);
  player->Tap("OrderBtn");
  // Collected anew, since the vector above holds the order from before OrderBtn was tapped.
  finger::Tap(player->See("ListPopup(Clone)/List/View/Content")->AllBelow<CommonCardS>()[7]->GetObject());
  player->Wait(1);
  EXPECT_TRUE(player->Sees("Card/Accessories/HeroName/Cmn_HeroName202L"));
}

TEST_F(Account, TheEnlargedFavouriteCoversThePageUntilItGoesBack) {
  Visit("MyProfileScene");
  player->Tap("Front/Grow");
  player->Wait(1);
  // Asks CanTap and not See, because it matters whether a finger reaches the button, not whether
  // the button exists.
  EXPECT_FALSE(player->CanTap("UserName/EditBtn"));
  EXPECT_FALSE(player->CanTap("Title/BackBtn"));
  player->Back();
  player->Wait(1);
  EXPECT_TRUE(player->CanTap("UserName/EditBtn")) << "the back key has put the card back, and no more";
}

TEST_F(Account, WhoIsFollowedCanBeLikedOnceADay) {
  using namespace Utility;
  Visit("FriendScene");
  player->Tap("Main/Search");
  player->Wait(1);
  EXPECT_TRUE(player->CanTap("Content/0"));
  // Whom the search finds is random, so the same first name after the next tap shows that the list
  // was left alone.
  const std::string found = player->Text("Content/0/Name");
  player->Tap("SearchTabs/Random");
  player->Wait(1);
  EXPECT_EQ(player->Text("Content/0/Name"), found) << "the lit tab does not search anew";
  player->Tap("Main/Follower");  // whom the search finds is chance: the next test likes the first follower
  player->Wait(1);
  player->Tap("Content/0/ReleaseBtn");
  player->Tap("Main/Follower");
  player->Wait(1);
  EXPECT_TRUE(player->Sees("Main/ReleaseBtn")) << "the lit tab forgets nobody who was chosen";
  player->Tap("Content/1");
  player->Wait(1);
  player->Tap("UserProfile(Clone)/Follow/On");
  player->Wait(1);
  player->Tap("Main/Follow");
  player->Wait(1);
  EXPECT_EQ(player->Text("Count/Num"), "1/99");

  // Read before the like, so that the reward of 100 is checked as a difference and not against a
  // fixed balance.
  const int kiseki = ItemManager::GetNum(Const::ItemType::KISEKI);
  player->Tap("LikeBtn");
  player->Wait(1);
  EXPECT_EQ(ItemManager::GetNum(Const::ItemType::KISEKI), kiseki + 100);
  player->Tap("CancelBtn");
  player->Wait(1);
  // Opening the scene again builds the list afresh, so the used-up button has to come from what
  // was remembered and not from the tap.
  Visit("FriendScene");
  EXPECT_FALSE(player->See("LikeBtn/On")->Active()) << "also when the list is opened again";

  Prefs().Remove("UserLikeList");  // as on the device to which the account has moved
  // Going to another tab and back draws the list again, now without the remembered like. The
  // button can be tapped once more, and the limit of one a day has to show as a message instead of
  // a second reward.
  player->Tap("Main/Follower");
  player->Wait(1);
  player->Tap("Main/Follow");
  player->Wait(1);
  player->Tap("LikeBtn");
  player->Wait(1);
  EXPECT_EQ(player->Text("Body/Message"), "同じ人に送れるのは、\n1日に1回までです。");
  player->Back();

  // Brings the count back to zero. The next test depends on it: it follows one person, releases
  // that one and expects 0/99.
  player->Tap("0");
  player->Wait(1);
  player->Tap("UserProfile(Clone)/Follow/Release");
  player->Tap("Unfollow(Clone)/OkBtn");
  player->Wait(1);
  EXPECT_EQ(player->Text("Count/Num"), "0/99");
}

TEST_F(Account, AFriendIsLikedAndLeftInTheRoom) {
  Visit("FriendScene");
  player->Tap("Main/Follower");  // some follow every newcomer
  player->Tap("0");
  player->Wait(1);
  player->Tap("UserProfile(Clone)/Follow/On");
  player->Wait(1);
  Visit("MyRoomScene");
  player->Wait(2);
  player->Tap("LikeBtn");
  player->Tap("Window/Friend");
  // Kept as text and only compared for a change, so this test does not depend on the size of the
  // reward.
  const std::string kiseki = player->Text("Group/Kiseki/Num");
  player->Tap("Row(Clone)/LikeBtn");
  player->Wait(1);
  EXPECT_NE(player->Text("Group/Kiseki/Num"), kiseki) << "the counter goes on";
  player->Tap("LikeRemuneration(Clone)/CancelBtn");
  player->Tap("Row(Clone)");
  player->Tap("UserProfile(Clone)/Follow/Release");  // the question takes the place of the profile
  player->Tap("Unfollow(Clone)/OkBtn");
  player->Wait(1);
  EXPECT_FALSE(player->See("Unfollow(Clone)"));
  EXPECT_EQ(player->Text("ListNum/NumText"), "0/99");
  player->Tap("Window/CloseBtn");
}

TEST_F(Account, ALikeIsRememberedForADay) {
  // The memory has two parts: a list of ids, and for each id a key of that name holding the time
  // of the like. A test that sets up one has to set up the other.
  Prefs().Set("UserLikeList", "15,25");
  for (auto id : {"15", "25"}) Prefs().Set(id, TimeInfo::NowData().Print());
  LikeMemory::Add(5);
  EXPECT_EQ(Prefs().Text("UserLikeList"), "15,25,5");
  // A like 86395 seconds old still counts and one of 86405 does not. The five seconds on either
  // side keep the test's own running time from tipping the result.
  Prefs().Set("5", (TimeInfo::NowData() - TimeSpan::OfSeconds(86400 - 5)).Print());
  EXPECT_TRUE(LikeMemory::Has(5));
  Prefs().Set("5", (TimeInfo::NowData() - TimeSpan::OfSeconds(86400 + 5)).Print());
  // A time that cannot be read is treated like one that has run out, so 15 has to go together with
  // 5.
  Prefs().Set("15", "yesterday");
  EXPECT_FALSE(LikeMemory::Has(7)) << "looks nothing up for a stranger";
  EXPECT_EQ(Prefs().Text("UserLikeList"), "15,25,5");
  // Asking for a listed id tidies the whole list, not just that id: 5 is too old and 15
  // unreadable, which leaves 25. The question about 7 changed nothing, because 7 is not in the
  // list.
  EXPECT_FALSE(LikeMemory::Has(5));
  EXPECT_EQ(Prefs().Text("UserLikeList"), "25");
  EXPECT_FALSE(Prefs().Has("5"));
}

TEST_F(Account, TheAccountMovesToAnotherDevice) {
  // Kept now, because the next device first has an id of its own.
  const std::string id = APIManager::userId();
  Visit("MenuTopScene");
  player->Tap("TakeOverBtn");
  player->Tap("SettingBtn");
  Write("Field", "hikkoshi-5");  // the dash does not get in
  player->Tap("SendBtn");
  player->Wait(1);
  const std::string code = player->Text("CodeConfirmation(Clone)/Code");
  // Nine stars for the nine characters of hikkoshi5, which also shows that the dash was dropped.
  EXPECT_EQ(player->Text("CodeConfirmation(Clone)/Pass"), "*********");
  player->Tap("EyeBtn");
  EXPECT_EQ(player->Text("CodeConfirmation(Clone)/Pass"), "hikkoshi5");
  player->Tap("CodeConfirmation(Clone)/CancelBtn");
  player->Tap("SettingBtn");
  EXPECT_TRUE(ErrorPopUpManager::IsOpenPopup()) << "one password a day";

  UseAnotherDevice("code");
  player->Tap("TakeOverBtn");
  player->Tap("CodeBtn");
  player->Wait(1);
  // Without its first character the code is wrong while the password is right, so the popup can
  // only be about the code.
  Write("CodeField", code.substr(1));
  Write("PassField", "hikkoshi5");
  player->Tap("CodeInput(Clone)/SendBtn");
  EXPECT_TRUE(ErrorPopUpManager::IsOpenPopup()) << "a mistyped code is not met with silence";
  player->Back();
  // Only the code is written again; the password is still in its field from the first attempt.
  Write("CodeField", code);
  player->Tap("CodeInput(Clone)/SendBtn");
  player->Tap("DataMigrationCompletion(Clone)/OkBtn");
  player->Wait(2);
  // The transfer ends at the title. Going through it once more loads the data of the moved
  // account, which is then compared.
  Begin();
  ExpectOnlyTheAccount(id);
}

TEST_F(Account, TheGameServiceBringsTheAccountBack) {
  // Here no code is carried over. What joins the two devices is the service account in the folder
  // named by FUNFAIR_PHONE, which both players share.
  const std::string id = APIManager::userId();
  Visit("MenuTopScene");
  player->Tap("TakeOverBtn");
  player->Tap("Platform/Btn");
  player->Tap("InCooperation(Clone)/SendBtn");
  player->Wait(1);
  EXPECT_TRUE(player->See("Platform/Btn/Linked")->Active());

  UseAnotherDevice("service");
  player->Tap("TakeOverBtn");
  player->Tap("PlatformBtn");
  player->Tap("DataMigrationCompletion(Clone)/CloseBtn");  // left by the cross instead of OK
  player->Wait(2);
  Begin();
  ExpectOnlyTheAccount(id);
}

TEST_F(Account, ANewPlayerRegisters) {
  Visit("TutorialScene");
  player->Tap("BirthBtn");
  player->Wait(1);
  // Month and day are each possible alone, but 30 February is no date. The drums are set directly,
  // as flicking them is not what is tested here.
  for (auto [drum, number] : {std::pair{"Month", 2}, {"Day", 30}}) {
    auto turned = player->See(std::string("AgeVerification(Clone)/") + drum)->Get<DrumScroll>();
    turned->num = number;
    turned->Default();
  }
  player->Tap("AgeVerification(Clone)/OkBtn");
  player->Wait(1);
  Write("Name", "さんじゅうにちうまれのひと");  // cut to ten
  Write("LastName", "霧野");
  Write("FirstName", "紗月");
  player->Tap("Form/OkBtn");
  // The date is judged when the form is sent, not when the drums are closed: their OK button went
  // through with the same values.
  EXPECT_EQ(player->Text("NameError(Clone)/Message"), "無効な生年月日です");
  player->Tap("NameError(Clone)/CancelBtn");
  player->Tap("BirthBtn");
  player->Wait(1);
  auto day = player->See("AgeVerification(Clone)/Day")->Get<ScrollView>();
  // 1 is the top of the scroll range, so 1.01 is where a finger may hold it for a moment. The day
  // must still be read as 01 and not as a number before the first.
  day->SetPosition({0, 1.01f});  // pulled beyond its top
  player->Tap("AgeVerification(Clone)/OkBtn");
  EXPECT_EQ(player->Text("BirthBtn/Day"), "01");
  player->Wait(1);
  // Makes the next edit fail. The second OK below goes through, provided that the refusal has not
  // left the form locked.
  server->post("demo/fail", {{"path", "my_profile/edit"}, {"rc", "60100"}});  // refused, and the player gives up
  player->Tap("Form/OkBtn");
  player->Wait(1);
  player->Back();
  player->Wait(1);
  player->Tap("Form/OkBtn");
  player->Wait(.5);
  EXPECT_TRUE(player->See("Stamp")) << "the form can be sent again";
  Visit("MyProfileScene");
  EXPECT_EQ(player->Text("UserName/Text"), "さんじゅうにちうまれ");
  EXPECT_EQ(player->Text("Birthday/Text"), "02/01");
}
