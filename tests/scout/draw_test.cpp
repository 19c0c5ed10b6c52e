// Draws against the local server, from the tap to the result.
#include <gtest/gtest.h>

#include "app/time_info.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "engine/core/log_watch.h"
#include "net/error_pop_up_manager.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "scout/draw/scout_act_scene.h"
#include "scout/popups/scout_select_card_info.h"
#include "scout/result/scout_result_panel.h"
#include "scout/result/scout_result_popup_panel.h"
#include "scout/top/gacha_btn_ui.h"
#include "scout/top/scout_top_panel.h"
#include "support/rows.h"
#include "tools/finger.h"
#include "tools/scout_visit.h"
#include "tools/visit.h"

namespace {
using Utility::Const::ItemType;
using Utility::ItemManager::GetNum;

// Tests here play a draw through the screens: ask for an option, confirm it, then tap through the
// show or skip it. Those that need particular prizes make one real draw first and then call
// Replay.
class Draw : public testing::Test {
 protected:
  // Stops before the confirmation, so a test can still change the time, the scout or the server's
  // answer before paying. Options count from 0: for scout 2001, 0 costs 500 diamonds for ten cards
  // and 1 costs 50.
  void Ask(std::uint32_t scout, int option) {
    scouts.Enter();
    scouts.Choose(scout);
    scouts.TapOption(option);
  }

  void TapScreen(double thenWait = .1) {
    visit.Tap(Vec2{.5f, .5f});
    visit.Wait(thenWait);
  }

  void DrawAgain() {
    visit.Tap("AgainBtn");
    visit.Wait(.5);
    scouts.Confirm();
    scouts.SkipToResult();
  }

  // Shows these prizes in the draw scene, without the server.
  void Replay(std::vector<Scout::Prize> prizes) {
    // The scene must already exist, so a real draw has to reach it first. The prizes go in before
    // Initialize, which sets up the show again from them.
    ScoutActInfo::Current().Result = std::move(prizes);
    Find<ScoutActScene>()->Initialize();
    visit.WaitFor("the show", {anyone, [this] { return visit.CanTap("SkipBtn"); }});
  }

  // A reference to the shared result, not a copy: after another draw or Replay it shows the new
  // prizes.
  static const std::vector<Scout::Prize>& Prizes() { return ScoutActInfo::Current().Result; }

  // Declared before scouts, which is built from it; members are initialised in the order of their
  // declaration.
  Visit visit{Begin::Rich};
  ScoutVisit scouts{visit};
};

TEST_F(Draw, TapsHurryTheShowAndEachCardIsShownOnce) {
  const auto errors = Log::ErrorCount();
  const int diamonds = GetNum(ItemType::DIA);
  Ask(2001, 0);
  scouts.Confirm();
  visit.WaitToSee("Scout/Call");
  TapScreen(.6);  // starts the ride
  TapScreen(.2);  // to the gate
  EXPECT_FALSE(visit.Sees("Cast/Result10"));
  TapScreen(.2);  // to the final pose
  EXPECT_TRUE(visit.Sees("Cast/Result10"));

  scouts.WaitForCards();
  EXPECT_TRUE(AudioManager::IsPlayingSound("BGM_Park", "CMN_BGM_004"));
  EXPECT_FALSE(AudioManager::IsPlayingSound("BGM_Park", "CMN_BGM_003"));
  EXPECT_FALSE(AudioManager::IsPlayingSound("SE_Scout", "GAME_SE_04SCO_0004_Cart_Run"));
  ASSERT_EQ(Prizes().size(), 10u);
  // The title is compared before the tap that turns the card, so a card left out or shown twice
  // would put the names out of step. An SSR takes two taps, one for its face and one to go on.
  for (const Scout::Prize& prize : Prizes()) {
    EXPECT_EQ(visit.See("Bg01")->Get<Text>("Plate/CardTitle")->text, Scout::CardOf(prize)->name);
    EXPECT_FALSE(Find<ScoutResultPanel>());
    if (Scout::GetRare(prize) == Scout::SSR) TapScreen(.5);  // brings its face
    TapScreen();
  }
  EXPECT_TRUE(Find<ScoutResultPanel>());
  EXPECT_EQ(GetNum(ItemType::DIA), diamonds - 500);
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(Draw, AnImpatientFingerStillSeesWhoTheSsrIs) {
  Ask(2001, 1);
  scouts.Confirm();
  scouts.SkipToResult();
  // The SSR stands in the middle: one tap leads from 2001040 to 2001001, three quick ones must
  // leave it there, and after a further .4 seconds one more reaches 2001041.
  Replay({{2001040}, {2001001}, {2001041}});
  visit.WaitToSee("Scout/Call");
  TapScreen();
  scouts.WaitForCards();
  const auto shown = [this] { return visit.See("Bg01")->Get<Text>("Plate/CardTitle")->text; };
  const std::string ssr = Scout::CardOf({2001001})->name;
  TapScreen();
  ASSERT_EQ(shown(), ssr);
  for (int tap = 0; tap < 3; ++tap) {
    finger::Tap(Vec2{640, 360});
    visit.Wait(.1);
    EXPECT_EQ(shown(), ssr);
    EXPECT_TRUE(visit.Sees("Bg01/MaskCharacter_SSR"));
  }
  visit.Wait(.4);
  TapScreen();
  EXPECT_EQ(shown(), Scout::CardOf({2001041})->name);
}

TEST_F(Draw, ASkipAtTheStationLeavesNothingRunningAndOneCanDrawAgainAndAgain) {
  const int diamonds = GetNum(ItemType::DIA);
  Ask(2001, 1);
  scouts.Confirm();
  visit.WaitToSee("Scout/Call");
  scouts.SkipToResult();
  // Twelve seconds give a step of the skipped show that is still pending time to run and change
  // the state.
  visit.Wait(12);
  EXPECT_EQ(Find<ScoutActPanel>()->scoutActState, ScoutActPanel::ScoutActState::NONE);
  DrawAgain();
  DrawAgain();
  EXPECT_EQ(GetNum(ItemType::DIA), diamonds - 150);

  visit.Tap("Panel/OkBtn");
  visit.WaitForScene("ScoutTopScene");
  visit.Wait(2);
  EXPECT_EQ((*ScoutTopPanel::LastUseScout)->ScoutID, 2001u);
}

TEST_F(Draw, ALimitedDrawIsOfferedAgainOnlyUntilItIsUsedUp) {
  Ask(1001, 1);  // three times
  scouts.Confirm();
  scouts.SkipToResult();
  DrawAgain();
  DrawAgain();
  EXPECT_FALSE(visit.Sees("AgainBtn"));
  EXPECT_TRUE(visit.CanTap("OkOnlyBtn"));
}

TEST_F(Draw, BoxesAndTicketsArePaidTheirWay) {
  Ask(6001, 0);
  scouts.Confirm();
  scouts.SkipToResult();
  EXPECT_EQ(Prizes().size(), 5u);
  DrawAgain();
  visit.Tap("Panel/OkBtn");
  visit.WaitForScene("ScoutTopScene");

  const int tickets = GetNum(ItemType::ITEM, 4301);
  scouts.Choose(2001);
  scouts.TapOption(3);
  visit.Tap("UseBtn");
  scouts.Confirm();
  scouts.SkipToResult();
  EXPECT_EQ(GetNum(ItemType::ITEM, 4301), tickets - 1);
  EXPECT_FALSE(visit.Sees("AgainBtn"));
}

TEST_F(Draw, TheCoinMachineCountsOnlyWhatItHasGivenItself) {
  // The doubled braces are fmt's escape for literal ones, and {0} is the player's id. Of the two
  // counts, only the one for limit 30113 lowers a stock here, from 9 to 8.
  Has("user_gacha_apply", fmt::format(R"({{"id":901,"user_id":{0},"limit_id":60017,"count":1}})", APIManager::UserId()),
      fmt::format(R"({{"id":902,"user_id":{0},"limit_id":30113,"count":1}})", APIManager::UserId()));
  scouts.Enter();
  scouts.Choose(3011);
  EXPECT_EQ(visit.Text("FeaturedProductList3/List02/OnNumText"), "9/9");  // the box has given the same card
  EXPECT_EQ(visit.Text("FeaturedProductList3/List03/OnNumText"), "8/9");
}

TEST_F(Draw, ACommonCardThatIsFullyGrownIsNeitherNewNorALimitBreak) {
  for (const DB::GachaTable& prize : TableManager<DB::GachaTable>::GetData())
    if (prize.gacha_id == 3010)
      visit.Ask("debug/recieve", {{"type", "5"}, {"id", std::to_string(prize.prize_id)}, {"amount", "5"}});
  Ask(3010, 1);
  scouts.Confirm();
  scouts.SkipToResult();
  int common = 0;
  for (const Scout::Prize& prize : Prizes())
    if (prize.velkwin_count == 0) {
      ++common;
      EXPECT_FALSE(Scout::BrokeLimit(prize) || Scout::IsNew(prize));
    }
  // Guards the loop above: with no prize whose velkwin_count is 0, nothing would have been checked
  // and the test would still pass.
  EXPECT_GT(common, 0);
}

TEST_F(Draw, ASelectionBringsTheChosenCardAlsoWhenDrawnAgain) {
  const auto choose = [this] {
    visit.Wait(.6);
    visit.Tap("Cell(Clone)/Card");
    visit.Tap("ChooseBtn");
    visit.Wait(.6);
  };
  Ask(5001, 0);
  // ChooseBtn is not there until a card is tapped. The first Back takes that choice away and the
  // second closes the selection, so the reopened option needs a new choice.
  EXPECT_FALSE(visit.Sees("ChooseBtn"));
  choose();
  visit.Back();
  visit.Wait(.6);
  EXPECT_FALSE(visit.Sees("ChooseBtn"));
  visit.Back();
  visit.Wait(1);
  EXPECT_FALSE(visit.Sees("Select/Host"));
  scouts.TapOption(0);
  choose();
  scouts.Confirm();
  scouts.SkipToResult();
  EXPECT_EQ(Prizes().at(0).gacha_table_id, 5001001);

  Find<ScoutResultPanel>()->OnClickContinueButton();  // tickets have no button for it
  choose();
  // The first draw made the chosen card the player's own, so choosing it again is announced as a
  // limit break before anything is confirmed.
  EXPECT_TRUE(visit.Sees("Confirm/LimitBreak"));
  scouts.Confirm();
  EXPECT_EQ(Prizes().at(0).limit_over_count, 1);
}

TEST_F(Draw, TheServerKeepsTheTicketWhenNoCardIsChosen) {
  const int tickets = GetNum(ItemType::ITEM, 4302);
  const std::string reply =
      visit.Post("gacha/select_gacha", {{"gacha_consume_id", "50011"}, {"selected_gacha_table_id", "0"}});
  EXPECT_NE(reply.find("\"rc\":400"), std::string::npos) << reply;
  // The tickets are counted after a fresh start and entry, so the number is not just what was left
  // from before the request.
  visit.Restart();
  visit.EnterRoom();
  EXPECT_EQ(GetNum(ItemType::ITEM, 4302), tickets);
}

TEST_F(Draw, AScoutThatHasEndedMeanwhileSaysSoAndLeadsToThoseThatAreOpen) {
  const int diamonds = GetNum(ItemType::DIA);
  // The scout is still open when the option is tapped. Its end is then moved to now, so it is
  // first met at ScoutBtn.
  Ask(4001, 0);
  (*ScoutTopPanel::LastUseScout)->EndTime = TimeInfo::NowData();
  visit.Tap("ScoutBtn");
  visit.Wait(2);
  EXPECT_EQ(visit.Text("ErrorPopupPanel/PopupCanvas/Popup/CommonError/Text"),
            "このスカウトは終了しました\nスカウト一覧に戻ります");
  EXPECT_EQ(GetNum(ItemType::DIA), diamonds);
  visit.Back();
  // Having no selected scout counts as not ready yet, and that is tested first so that the end
  // time is not read through an empty pointer.
  visit.WaitFor("the scouts", {anyone, [] {
    return *ScoutTopPanel::LastUseScout && (*ScoutTopPanel::LastUseScout)->EndTime > TimeInfo::NowData();
  }});
  EXPECT_EQ(Scenes::Active(), "ScoutTopScene");
}

TEST_F(Draw, AfterALateRefusalTheScoutsAreReadAnew) {
  Ask(1001, 0);  // once
  visit.Post("demo/fail", {{"path", "gacha/gacha"}, {"rc", "410"}});
  visit.Tap("ScoutBtn");
  visit.WaitFor("the refusal", {anyone, &ErrorPopUpManager::IsOpenPopup});
  visit.Back();
  // The draw was asked for in ScoutTopScene, so WaitForScene alone could be satisfied by the old
  // scene. This wait gives the change time to begin.
  visit.Wait(1);
  visit.WaitForScene("ScoutTopScene");
  visit.Wait(1);
  EXPECT_EQ(FindAll<GachaBtnUI>().size(), 2) << "the refused one is still there";
}

TEST_F(Draw, ATicketThatRunsOutOnTheScreenCannotBeUsedAndIsNotListedAgain) {
  scouts.Enter();
  scouts.Choose(2001);
  // Set before the option is opened, so the tickets can still be used at first. The four seconds
  // run out during the five-second wait, which leaves the button in view but disabled.
  for (int ticket : {4201, 4301})
    TableManager<DB::Item>::Get(ticket)->expire_day = TimeInfo::NowData() + TimeSpan::OfSeconds(4);
  scouts.TapOption(3);
  EXPECT_TRUE(visit.CanTap("UseBtn"));
  visit.Wait(5);
  EXPECT_EQ(visit.Text("Date/Time"), "00:00:00");
  EXPECT_FALSE(visit.See("UseBtn")->Get<Button>()->interactable);

  visit.Back();
  visit.Wait(1);
  scouts.TapOption(3);
  EXPECT_FALSE(visit.Sees("UseBtn"));
}

TEST_F(Draw, ASelectionShowsItsCardAlsoWhenItsTicketIsUnknown) {
  Ask(5001, 0);
  (*ScoutTopPanel::LastUseScout)->CachaInfoList.at(0)->ItemID = {987654};
  visit.Tap("Cell(Clone)/Card");
  visit.Tap("ChooseBtn");
  visit.Wait(.6);
  EXPECT_TRUE(visit.CanTap("Confirm/CancelBtn"));
}

TEST_F(Draw, WhatWasPaidIsShownBeforeANewDayLeadsToTheTitle) {
  Ask(2001, 1);
  // The day changes between asking and confirming. The draw still runs to its result, and the
  // notice of the new day comes once OkBtn has been tapped.
  visit.PassTime(24 * 60 * 60);
  scouts.Confirm();
  scouts.SkipToResult();
  visit.Tap("Panel/OkBtn");
  visit.WaitFor("the new day", {anyone, [] { return ErrorPopUpManager::IsOpenPopup(); }});
}

TEST_F(Draw, TheBackKeyInMidRequestLosesNoDraw) {
  Ask(2001, 1);
  scouts.Confirm();
  scouts.SkipToResult();
  const int diamonds = GetNum(ItemType::DIA);
  visit.Tap("AgainBtn");
  visit.Wait(.6);
  Ref<Button> draw = visit.See("Check/ScoutBtn")->Get<Button>();
  // Both clicks and the back key come with no time passing between them. Paying 50 means that just
  // one draw was made, and the call shows that the back key did not lose it.
  draw->clicked();
  draw->clicked();
  UnityAndroid::ExecuteEscape();
  visit.WaitToSee("Scout/Call");
  EXPECT_EQ(GetNum(ItemType::DIA), diamonds - 50);
}

TEST_F(Draw, ADrawThatWasUsedUpElsewhereIsToldAndTheOthersGoOn) {
  Ask(2001, 2);  // once a day
  // Uses up the daily draw after the option was opened, so the screen still offers it and learns
  // the truth from the refusal.
  visit.Post("gacha/gacha", {{"gacha_consume_id", "20013"}});
  visit.Tap("ScoutBtn");
  visit.Wait(2);
  EXPECT_TRUE(ErrorPopUpManager::IsOpenPopup());
  visit.Back();
  visit.Wait(1);
  scouts.TapOption(1);
  scouts.Confirm();
}

TEST_F(Draw, AFeaturedHeroMakesRoomForTheNextAndGoesWithItsScout) {
  scouts.Enter();
  scouts.Choose(2001);
  EXPECT_EQ(visit.Text("Front/CardName"), Scout::CardOf({2001030})->name);
  visit.Wait(5);
  EXPECT_EQ(visit.Text("Front/CardName"), Scout::CardOf({2001031})->name);
  // Kept across both checks: one child means the earlier hero went when the next one came, and
  // none means that choosing another scout cleared the place.
  Ref<Object> place = visit.See("Front/Place");
  EXPECT_EQ(place->ChildCount(), 1);
  scouts.Choose(4001);
  EXPECT_EQ(place->ChildCount(), 0);
}

TEST_F(Draw, EveryPageGivesTheBackKeyBack) {
  scouts.Enter();
  // The count must come back to this value after every page, or a later Back would reach an entry
  // whose page has gone.
  const int entries = UnityAndroid::EscapeCallbackCount();
  for (const std::string button : {"DetailBtn", "CardsBtn", "DrawBtn(Clone)"}) {
    visit.Tap(button);
    visit.Wait(.6);
    if (button == "CardsBtn") visit.Tap("ProvisionPercentageBtn");
    visit.Wait(.6);
    visit.Back();
    visit.Wait(1);
    EXPECT_FALSE(visit.Sees("Top/Host")) << button;
    EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), entries) << button;
  }
}

TEST_F(Draw, APageThatIsLeftBeforeItsContentHasComeLeavesTheScreenClear) {
  scouts.Enter();
  // The click and the back key come with no frame between them, before the content can arrive.
  // Twenty steps of .1 then give anything late two seconds to show itself.
  visit.See("DetailBtn")->Get<Button>()->clicked();
  UnityAndroid::ExecuteEscape();
  for (int frame = 0; frame < 20; ++frame) Loop::Step(.1);
  for (const Ref<Camera>& camera : FindAll<Camera>()) EXPECT_EQ(camera->blur, 0);
}

TEST_F(Draw, ATapBesideALeavingPageDoesNotLockItsNextOpening) {
  scouts.Enter();
  for (const std::string button : {"DetailBtn", "CardsBtn", "DetailBtn", "CardsBtn"}) {
    visit.Tap(button);
    visit.Wait(.6);
    // Taps go on while the page is closing. The limit of 20 ends the loop if it never goes, and
    // the check below then names the button. Both pages are opened twice to show that they stay
    // usable.
    for (int tap = 0; tap < 20 && visit.Sees("Top/Host"); ++tap) finger::Tap(Vec2{20, 360});
    visit.Wait(1);
    ASSERT_FALSE(visit.Sees("Top/Host")) << button;
  }
}

TEST_F(Draw, ADoubleTapOpensTheDetailsAndLeavesThemOpen) {
  scouts.Enter();
  const Ref<Object> button = visit.See("DetailBtn");
  finger::Tap(button);
  visit.Wait(.25);
  finger::Tap(button);
  visit.Wait(1);
  EXPECT_TRUE(Find<WebView>());
}

TEST_F(Draw, ATabTappedOnALeavingPageLeavesNoPageBehind) {
  scouts.Enter();
  visit.Tap("DetailBtn");
  visit.Wait(1);
  // Looked up while the page is open, because the tap has to follow the back key at once, with no
  // search or wait between them.
  const Ref<Object> tab = visit.See("RatesTab");
  finger::Key(SDLK_ESCAPE);
  finger::Tap(tab);
  visit.Wait(1);
  EXPECT_FALSE(Find<WebView>());
}

TEST_F(Draw, WithoutAnOpenScoutTheScreenIsEmptyAndCanBeLeft) {
  // The loop takes references, so the table itself is changed. An end equal to the start leaves no
  // time in which a scout is open.
  for (DB::GachaTop& slot : TableManager<DB::GachaTop>::GetData()) slot.close_at = slot.open_at;
  visit.Tap("Group/Scout");
  visit.WaitForScene("ScoutTopScene");
  visit.WaitToSee("Panel/Empty");
  visit.Wait(1);
  visit.Back();
  visit.WaitForScene("MyRoomScene");
}

TEST_F(Draw, AMissingMascotIsReplacedAndOtherPrizesArePassedOver) {
  Ask(2001, 1);
  scouts.Confirm();
  scouts.SkipToResult();
  ScoutActInfo::Current().ScoutData->SpineID = "none";
  DB::GachaTable* diamonds = TableManager<DB::GachaTable>::Get(2001001);
  diamonds->prize_type = int(ItemType::DIA);
  // Prize 2001001 now gives diamonds, so only the middle entry is shown as a card, and two taps
  // lead from it to the result. The changes come before Replay because Initialize sets up the
  // show, with velquin riding for the unknown mascot.
  Replay({{2001001}, {2001002}, {2001001}});
  EXPECT_TRUE(visit.Sees("Riders/velquin"));
  visit.WaitToSee("Scout/Call");
  TapScreen();
  scouts.WaitForCards();
  TapScreen(.5);
  TapScreen();
  ASSERT_TRUE(Find<ScoutResultPanel>());
  EXPECT_TRUE(visit.Sees("Face(Clone)/Item"));
}

TEST_F(Draw, CostumesComeBeforeTheDecorationAndTheBonusComesLast) {
  Ask(2001, 1);
  scouts.Confirm();
  scouts.SkipToResult();
  Replay({{2001030}, {2001031}, {2001001, 4}, {2001002, 3}, {2001003, 4}});  // the two complete ones bring the same
  visit.Tap("SkipBtn");
  // The two new cards bring two costumes, which share the multiple receipt; the decoration and the
  // bonus follow in single ones. AgainBtn stays blocked until the last is closed.
  for (const std::string receipt : {"ReceivesResultMultipleEvent", "ReceivesResultSingle", "ReceivesResultSingle"}) {
    EXPECT_FALSE(visit.CanTap("AgainBtn")) << receipt;
    visit.WaitToSee(receipt + "(Clone)");
    visit.Wait(1);
    visit.Tap("CloseBtn");
    visit.Wait(1);
  }
  EXPECT_TRUE(visit.CanTap("AgainBtn"));

  Ref<ScoutResultPopupPanel> views = Find<ScoutResultPopupPanel>(WithHidden);
  views->OpenCostumeMulti();
  visit.Wait(.5);
  EXPECT_EQ(visit.Text("Dress/Name"), TableManager<DB::Dress>::Get(Scout::CardOf({2001030})->dress_id)->name);
  visit.Tap("Costumes/CloseBtn");
  views->OpenBonus();
  EXPECT_TRUE(visit.Text("Bonus/Detail").ends_with(" X1"));
  EXPECT_FALSE(views->IsFinish());
}

TEST_F(Draw, NoWayOutLeadsPastAReceiptAndTheBackKeyServesTheResultAfterwards) {
  Ask(2001, 1);
  scouts.Confirm();
  scouts.SkipToResult();
  Replay({{2001030}});
  visit.Tap("SkipBtn");
  // Both ways out are tried before the receipt has come, and neither may skip it. Afterwards Back
  // closes the tapped card's view and BackBtn leaves the scene.
  visit.Tap("Title/BackBtn");
  visit.Back();
  visit.WaitToSee("ReceivesResultSingle(Clone)");  // the new card's costume
  scouts.CloseReceipts();
  visit.Wait(1);

  visit.Tap("Single/Face/Card");
  visit.Wait(1);
  visit.Back();
  visit.Wait(1);
  visit.Tap("Title/BackBtn");
  visit.WaitForScene("ScoutTopScene");
}

TEST_F(Draw, ACellOfAnOwnCardReportsItsTap) {
  Ref<Object> cell = Copy(Templates::Read(R"(<object name="Cell"><Rect size="148, 148"/><ScoutSelectCardInfo/>
      <Canvas order="90"/><TouchCatcher/><object name="Card"><Rect/></object></object>)",
                                          "Cell"));
  const std::int64_t own = OwnRows<DB::UserCard>().at(0)->id;
  Answer<std::int64_t> tapped;
  // The cell reports its tap through the object passed in here, so the test needs no panel around
  // it.
  cell->Get<ScoutSelectCardInfo>()->Initialize(own, Templates::Get("Prefabs/Common/CommonCardS"), tapped);
  EXPECT_EQ(cell->FindBelow("Lv")->Get<Text>("NumText")->text, "Lv.1");
  Pointer::Send(cell, PointerKind::click, {});
  EXPECT_TRUE(tapped.Given());
}
}  // namespace
