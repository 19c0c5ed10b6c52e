/*
 * Plays the tutorial as a new player taps through it, with kills, skips and failing connections,
 * and checks the stored step, the scene, the script and the number of logged errors. The fixture
 * starts the game before the first log-in; BeginAt moves the server to a later step and restarts,
 * because the game takes up the stored step when it begins. From there a Newcomer does the
 * tapping, and BadLine spoils the report that ends a step. Runs that reach the end are checked by
 * ExpectAFreePlayer, which wants nothing of the tutorial left. The tests of other suites need no
 * such start and use a plain Visit.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "app/team_info.h"
#include "assetfw/facade.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "engine/core/log_watch.h"
#include "engine/data/slow_line.h"
#include "home/shell/header_controller.h"
#include "net/error_pop_up_manager.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/area/area_info.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "scenario/tutorial/tutorial_adv_event.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "tools/bad_line.h"
#include "tools/battle_visit.h"
#include "tools/hasty_fingers.h"
#include "tools/newcomer.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"
#include "ui/touch_effect.h"

namespace {
constexpr std::int64_t kChosenCard = 140202001;  // whom a Newcomer takes
// Each post of this that the server takes moves the stored step on; a card_id in it tells which
// hero was chosen.
constexpr const char* kReport = "tutorial/update";
using BadLine::Mishap;

class Tutorial : public testing::Test {
 protected:
  // The server is moved on behind the game's back, and the program starts anew.
  void BeginAt(int step) {
    // The log-in comes first, so that there is a player to move. One post goes out for each stored
    // step up to the wanted one: BeginAt(2100) sends four, for 1200, 1500, 1600 and 2100. The
    // running game knows nothing of them, hence the restart.
    newcomer.LogIn();
    visit.WaitForScene("TutorialScene");
    for (int stored : {1200, 1500, 1600, 2100, 2200, 2300, 3000, 4000, 4100, 4200, 4300, 5000})
      if (stored <= step) visit.Post("tutorial/update");
    Kill();
  }

  void Kill() {
    visit.Restart();
    newcomer.LogIn();
  }

  void PlayUntilFinger() {
    newcomer.PlayUntil("the finger", {anyone, [this] { return visit.CanTap("Hole"); }});
    visit.Wait(.5);
  }

  void PlayUntilReportFails(Mishap mishap) {
    // Arranged before playing on, for the report goes out by itself when the step ends.
    BadLine::Arrange(visit, kReport, mishap);
    newcomer.PlayUntil("the failure", {anyone, [] { return ErrorPopUpManager::IsOpenPopup(); }});
    visit.Wait(1);
  }

  // So many taps and waits, or up to the report of the step, which the server does not take.
  void PlayIntoStep(int acts) {
    BadLine::Arrange(visit, kReport, Mishap::Refused);
    for (; acts > 0 && !ErrorPopUpManager::IsOpenPopup(); --acts) newcomer.Act();
  }

  bool Command(AdvEngine::COMMAND command, std::vector<std::string> words) {
    AdvEngine::ScenarioCommand line;
    line.m_commond = command;
    line.m_textList = std::move(words);
    // Hands the command to the guide as the script would. The answer tells whether reading goes on
    // at once: TUTORIAL_WAIT gives false.
    return Guide().OtherCommand(true, line);
  }

  void ExpectAFreePlayer(std::int64_t chosenCard = kChosenCard) {
    visit.ClearRoom();
    EXPECT_EQ(Step(), 9999);
    EXPECT_FALSE(TutorialManager::instance());
    // WithHidden, since a guide that was merely switched off would still be there.
    EXPECT_FALSE(FindObject("TAdv", WithHidden));
    EXPECT_FALSE(QuestDataManager::instance().IsTutorial);
    EXPECT_FALSE(*HeaderController::isTutorial);
    EXPECT_TRUE(Find<TouchEffect>()->PlayTouchEffect);
    EXPECT_EQ(Clock::scale, 1);
    EXPECT_TRUE(visit.CanTap("Group/Menu"));
    visit.Ask("card/get");
    // Exactly one: a report that is sent again after a lost reply must not give the card twice.
    EXPECT_EQ(OwnRows<DB::UserCard>([=](auto& card) { return card.card_id == chosenCard; }).size(), 1u);
    constexpr int kRead = 2;
    EXPECT_EQ(OwnRows<DB::UserStoryMain>([](auto& story) { return story.status == kRead; }).size(),
              2u);  // the openings
  }

  // Gives the attribution events tokens that can be read.
  void ListenToMilestones() {
    *Log::debug = true;
    for (std::string name : {"start", "1400", "1500", "4000", "4200", "5000", "finish"})
      Config::Set("event_tutorial_" + name, "tutorial:" + name);
    const Ref<Object> listener = Object::Create("Listener");
    listener->Persist();
    // With the tokens set above, a line reads "event tutorial:1400", and what stands behind the
    // first colon is kept. The listener persists because the scenes change while it listens.
    Log::written.Add({listener, [this](const std::string& line, bool) {
      if (line.starts_with("event tutorial:")) milestones += line.substr(line.find(':') + 1) + " ";
    }});
  }

  static int Step() { return TutorialManager::StoredSeqNo(); }

  // Needs a guide on the stage: what Find returns is used without a check.
  static TutorialAdv& Guide() { return *Find<TutorialAdv>(); }

  std::string milestones;
  Visit visit{Begin::Tutorial};
  Newcomer newcomer{visit};
  const int errorsBefore = Log::ErrorCount();
};

TEST_F(Tutorial, TapsAloneLeadToTheRoomAndOnToARealBattle) {
  visit.WaitForScene("TitleScene");  // the splash silences the log
  ListenToMilestones();
  newcomer.LogIn();
  newcomer.PlayToRoom();
  ExpectAFreePlayer();
  EXPECT_EQ(milestones, "start 1400 1500 4000 4200 5000 finish ");
  BattleVisit::Start(visit, 119001);
  BattleVisit::WinAtOnce(visit);
  BattleVisit::ReadResults(visit);
  EXPECT_EQ(Log::ErrorCount(), errorsBefore);
}

// With --gtest_random_seed 1 and 2 the kills come at other moments, and each step meets the other mishaps.
TEST_F(Tutorial, KilledInAnyStepOrFailingToReportItItGoesOnThere) {
  struct Stop {
    int step, acts;  // so many lead into its middle, and in a battle into the fight
    const char *scene, *script;
  };

  // In the order of the tutorial, since one player goes through them all without starting over.
  const Stop kStops[] = {
      {0, 1, "TutorialScene", nullptr},
      {1200, 2, "AdvScene", "Opening_01"},
      {1500, 2, "AdvScene", "Opening_02"},
      {1600, 20, "AreaMapScene", "MiniADV_01_01"},
      {2100, 20, "CommonAreaScene", "MiniADV_01_02"},
      {2200, 8, "CommonAreaScene", "MiniADV_01_03"},
      {2300, 6, "CommonAreaScene", "MiniADV_01_04"},
      {3000, 3, "CommonAreaScene", "MiniADV_01_05"},
      {4000, 5, "PrepareBattleScene", "MiniADV_01_06"},
      {4100, 20, "BattleScene", "MiniADV_01_07"},
      {4200, 20, "BattleScene", "MiniADV_01_08"},
      {4300, 36, "BattleScene", "MiniADV_01_09"},
      {5000, 20, "AreaMapScene", "MiniADV_01_10"},
  };

  const auto expectBeginning = [this](const Stop& stop) {
    visit.WaitForScene(stop.scene);
    EXPECT_EQ(Step(), stop.step);
    EXPECT_FALSE(visit.CanTap("Group/Menu"));
    if (stop.script) EXPECT_EQ(Find<AdvEngine::AdvPanelBase>()->m_scenario, stop.script);
  };
  const Mishap kMishaps[] = {Mishap::FalselyRefused, Mishap::Lost, Mishap::ReplyLost, Mishap::Emptied};
  const int seed = GTEST_FLAG_GET(random_seed);
  // The seed shifts the mishaps: with 0, step 1200 meets Lost, with 1 it meets ReplyLost.
  int turn = seed, losses = 0;

  newcomer.LogIn();
  for (const Stop& stop : kStops) {
    SCOPED_TRACE(stop.step);
    expectBeginning(stop);
    // Seed 0 takes the acts as they stand, 1 half as many again and 2 twice as many: 20, 30 or 40.
    // The report is refused meanwhile, so the same step must begin again after the kill.
    PlayIntoStep(stop.acts * (2 + seed) / 2);
    Kill();
    expectBeginning(stop);

    const Mishap mishap = kMishaps[turn++ % 4];
    PlayUntilReportFails(mishap);
    // These two are mended by another try. After the others the player gives up and logs in again,
    // and each time leaves one error in the log, which `losses` counts.
    if (mishap == Mishap::FalselyRefused || mishap == Mishap::Emptied) {
      BadLine::TryAgain(visit);
    } else {
      ++losses;
      BadLine::GiveUp(visit);
      EXPECT_FALSE(TutorialManager::instance());
      EXPECT_FALSE(FindObject("TAdv", WithHidden));
      EXPECT_TRUE(Find<TouchEffect>()->PlayTouchEffect);
      newcomer.LogIn();
    }
    // With Lost the server never had the report. With ReplyLost it has already moved on, so this
    // step does not begin again.
    if (mishap == Mishap::Lost) expectBeginning(stop);
    // Steps are not numbered one by one, so step + 1 stands for the next one there is: after 1200
    // that is 1500.
    newcomer.PlayUntilStep(stop.step + 1);
  }
  newcomer.PlayToRoom();
  ExpectAFreePlayer();
  EXPECT_EQ(Log::ErrorCount(), errorsBefore + losses);
}

TEST_F(Tutorial, KilledBehindTheChoiceItEndsWithThatHero) {
  BeginAt(5000);
  visit.WaitForScene("AreaMapScene");
  visit.Post(kReport, {{"card_id", std::to_string(kChosenCard)}});
  // No lesson is left at these steps: the tap on the title sends the missing report. All three
  // mishaps leave the game's own step as it was, but with ReplyLost the server has taken the
  // report. So the next restart finds 7000, and after the second round the tutorial is over.
  for (const int step : {6000, 7000}) {
    visit.Restart();
    visit.WaitForScene("TitleScene");
    for (const Mishap mishap : {Mishap::Refused, Mishap::Lost, Mishap::ReplyLost}) {
      BadLine::Arrange(visit, kReport, mishap);
      visit.Tap(Vec2{.5f, .4f});
      BadLine::GiveUp(visit);
      EXPECT_EQ(Step(), step);
    }
  }
  visit.EnterRoom();
  ExpectAFreePlayer();
}

TEST_F(Tutorial, WhoeverHasChosenAHeroKeepsHimWhenTheRestIsLeftOut) {
  BeginAt(5000);
  visit.Post(kReport, {{"card_id", std::to_string(kChosenCard)}});
  visit.Post(kReport, {{"skip", "9999"}, {"card_id", "140201001"}});  // as the title does with its switch off
  visit.Restart();
  visit.EnterRoom();
  ExpectAFreePlayer();
  // The second post names another card, which must not take the place of the first.
  EXPECT_EQ(OwnProfile()->favorite_card_id, kChosenCard);
}

TEST_F(Tutorial, AStepWithoutABeginningCountsAsTheOneBefore) {
  newcomer.LogIn();
  visit.WaitForScene("TutorialScene");
  // Set in the manager only, not on the server. 1400 has no beginning, so it starts as 1200 does,
  // and 2250 further down starts as 2200.
  TutorialManager::instance()->seq_no = 1400;
  TutorialManager::instance()->CallTutorailSeq();
  visit.WaitForScene("AdvScene");
  EXPECT_EQ(Find<AdvEngine::AdvPanelBase>()->m_scenario, "Opening_01");

  TutorialManager::instance()->seq_no = 2250;
  TutorialManager::instance()->CallTutorailSeq();
  newcomer.PlayUntilGuideTalks();
  EXPECT_EQ(Guide().m_scenario, "MiniADV_01_03");
}

TEST_F(Tutorial, SkippingLeadsToTheBattlesAndThenToTheChoice) {
  BeginAt(2300);
  ListenToMilestones();
  newcomer.PlayUntilGuideTalks();  // at a stop within a message
  visit.Tap("GuideSkipBtn");
  EXPECT_EQ(visit.Text("TutorialSkip(Clone)/Message"), "遊園地のチュートリアルを\nスキップしますか？");
  visit.Tap("TutorialSkip(Clone)/OkBtn");
  // One skip leaves out the rest of the lessons in the park, 2300 and 3000 together.
  visit.WaitForScene("PrepareBattleScene");
  EXPECT_EQ(Step(), 4000);

  newcomer.PlayUntilGuideTalks();
  EXPECT_EQ(newcomer.GuideSays(), "ここでショーとチームを選ぶのだ。");
  newcomer.PlayUntilStep(4200);
  visit.Wait(1);
  newcomer.PlayUntilGuideTalks();
  newcomer.Skip();
  EXPECT_EQ(Step(), 5000);
  // Listening began at step 2300, so the milestones before 4000 are missing.
  EXPECT_EQ(milestones, "4000 4200 4200 5000 ");
  newcomer.PlayUntilGuideTalks();
  EXPECT_FALSE(visit.CanTap("GuideSkipBtn"));
  newcomer.PlayToRoom();
  ExpectAFreePlayer();
  EXPECT_EQ(Log::ErrorCount(), errorsBefore);
}

TEST_F(Tutorial, ALessonThatIsSkippedBeforeItsFirstWordStaysSilent) {
  BeginAt(4000);
  visit.WaitForScene("PrepareBattleScene");
  // Slow replies keep the skip under way while the lesson could already begin. The first words
  // heard must then be those of the next lesson.
  Http::DelayReplies(1.2);
  newcomer.Skip();
  newcomer.PlayUntilGuideTalks();
  EXPECT_EQ(Scenes::Active(), "AreaMapScene");
  EXPECT_NE(newcomer.GuideSays(), "ここでショーとチームを選ぶのだ。");
  EXPECT_EQ(Log::ErrorCount(), errorsBefore);
  // This is a setting of the whole program and would slow the tests that follow.
  Http::DelayReplies(0);
}

TEST_F(Tutorial, ASkipThatIsTakenBackLeavesThePopupsOfTheLessonAlone) {
  BeginAt(2100);
  // The first finger points while no popup is open; the tap on it opens one, with which the second
  // round begins.
  for (int popups : {0, 1}) {
    PlayUntilFinger();
    for (bool byButton : {true, false}) {
      visit.Tap("GuideSkipBtn");
      visit.Wait(.5);
      // Once by the button, once by a tap beside the window. Either may close the question only.
      byButton ? visit.Tap("TutorialSkip(Clone)/CancelBtn") : visit.Tap(Vec2{.02f, .5f});
      visit.Wait(.5);
      EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), popups);
    }
    visit.Tap("Hole");
  }
  newcomer.PlayUntilStep(2200);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_EQ(Log::ErrorCount(), errorsBefore);
}

TEST_F(Tutorial, WhileTheFingerPointsNothingElseAnswers) {
  BeginAt(2200);
  FindObject("GuideSkipBtn", WithHidden)->Get<Button>()->interactable = false;  // it does, and asks
  for (int press = 1; press <= 3; ++press) {
    PlayUntilFinger();
    const int popups = PopUpManager::GetOpenPopUpCount();
    // A grid of 11 by 7 points, from .03 to .97 across and from .03 to .87 in height. Hits takes
    // pixels and Tap takes fractions, hence two forms of one point. Points on the hole are left
    // out, as a tap there would count.
    for (float x = .03f; x < 1; x += .094f) {
      for (float y = .03f; y < .9f; y += .14f) {
        const Vec2 point{x * float(Screen::Size().x), y * float(Screen::Size().y)};
        if (Pointer::Hits(point).front().object->name != "Hole") visit.Tap(Vec2{x, y});
      }
    }
    visit.Back();
    EXPECT_EQ(Scenes::Active(), "CommonAreaScene");
    EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), popups);
    // Had one of the taps counted, the guide would be an event further.
    EXPECT_EQ(Find<TutorialAdvEvent>()->eventCount, press);
    visit.Tap("Hole");
  }
}

// With --gtest_random_seed other fingers tap; those of an even seed find the skip button too.
TEST_F(Tutorial, BlindTapsFindNoDeadEnd) {
  constexpr int kRounds = 400;
  const auto seed = unsigned(GTEST_FLAG_GET(random_seed) + 1);
  HastyFingers fingers(visit, seed);
  BeginAt(1600);
  visit.WaitForScene("AreaMapScene");
  FindObject("GuideSkipBtn", WithHidden)->Get<Button>()->interactable = seed % 2 == 0;
  int rounds = 0;
  while (++rounds < kRounds && visit.Sees("TAdv")) fingers.TapBlindly(5);
  // Looked at before the second loop, which taps on without the guide. Both loops share the 400
  // rounds.
  EXPECT_EQ(Log::ErrorCount(), errorsBefore);
  while (++rounds < kRounds && TutorialManager::instance()) fingers.TapBlindly(5);
  EXPECT_EQ(Step(), 9999) << Loop::Report();
}

TEST_F(Tutorial, TheCommandsCutPointAndWait) {
  using enum AdvEngine::COMMAND;
  BeginAt(3000);  // a lesson without targets
  newcomer.PlayUntilGuideTalks();
  Command(TUTORIAL_FOCUS, {"0", "0", "1.5"});
  EXPECT_EQ(visit.See("Hole")->Get<Rect>()->Size().x, 300);

  // The word says where the finger points, so it stands on the opposite side of the hole: RIGHT at
  // its left (-254), LEFT at its right (156).
  const struct {
    const char *word, *finger;
    float x, y;
  } kFingers[] = {
      {"UP", "Up", 1, -254}, {"DOWN", "Down", 1, 256}, {"RIGHT", "Right", -254, 1}, {"LEFT", "Left", 156, 1}};

  for (const auto& finger : kFingers) {
    Command(TUTORIAL_TAP, {finger.word});
    EXPECT_TRUE(visit.Sees(std::string("Arrows/") + finger.finger));
    EXPECT_NEAR(visit.See("BgBackCanvas/Arrows")->LocalPosition().x, finger.x, .01);
    EXPECT_NEAR(visit.See("BgBackCanvas/Arrows")->LocalPosition().y, finger.y, .01);
  }
  Command(TUTORIAL_TAP, {"LEFT", "1"});
  EXPECT_FALSE(visit.Sees("Arrows/Left"));

  // The press that nobody expected is logged, and the script goes on.
  visit.Tap("Hole");
  EXPECT_TRUE(Guide().IsAnalys());
  EXPECT_EQ(Log::ErrorCount(), errorsBefore + 1);

  // The game's clock runs during the wait and stands still again once the script goes on: not yet
  // after 1.8 s, but after 2.2 s.
  EXPECT_FALSE(Command(TUTORIAL_WAIT, {"2", "quietly"}));
  visit.Wait(1.8);
  EXPECT_FALSE(Guide().IsAnalys());
  EXPECT_EQ(Clock::scale, 1);
  visit.Wait(.4);
  EXPECT_TRUE(Guide().IsAnalys());
  EXPECT_EQ(Clock::scale, 0);
  EXPECT_FALSE(visit.Sees("GuideSkipBtn"));
}

// The lessons in the park ask the server for nothing but the next step.
TEST_F(Tutorial, TheFirstReceiptsSayWhatTheHeaderSaysAndWhatIsThereAfterwards) {
  const auto playUntil = [this](const std::string& popup) {
    newcomer.PlayUntil(popup, {anyone, [this, popup] { return visit.Sees(popup); }});
  };
  const auto counter = [this](const std::string& name) { return visit.Text("01Canvas/Group/" + name + "/Num"); };
  BeginAt(2100);
  newcomer.PlayUntilGuideTalks();
  EXPECT_EQ(counter("Kiseki"), "0");
  playUntil("RequestResult(Clone)");
  EXPECT_EQ(visit.Text("Gains/Held/Num"), "0 → <color=#00a0e9>" + counter("Kiseki") + "</color>");
  // Read now, because this popup will be gone when the boost's receipt is compared with it.
  const int fromRequest = std::stoi(visit.Text("Gains/Exp/Num")), missing = std::stoi(visit.Text("Gains/Next"));

  playUntil("ReduceBoost(Clone)/Fact");
  EXPECT_EQ(visit.Text("ReduceBoost(Clone)/Held/Num"), counter("Diamond"));
  EXPECT_EQ(visit.Text("ReduceBoost(Clone)/Cost/Num"), "0");
  playUntil("BoostResult(Clone)");
  newcomer.PlayUntilGuideTalks();
  EXPECT_EQ(visit.Text("Gains/Held/Num"), counter("Kiseki"));
  // The boost brings exactly what the next level still lacked. If the request gave 30 and 70 were
  // missing, the boost would give 70 and the row end at 100.
  EXPECT_EQ(visit.Text("Gains/Exp/Num"), std::to_string(missing));
  const int untilThirdLevel = std::stoi(visit.Text("Gains/Next"));

  newcomer.PlayUntilStep(3000);
  const auto* area = OwnRow<DB::UserArea>([](auto& row) { return row.area_id == int(AreaId::PELMORA); });
  EXPECT_EQ(area->exp, fromRequest + missing);
  EXPECT_EQ(AreaInfo(TeamType::PELMORA, area->area_id).GetNextAreaExp(), untilThirdLevel);
}

TEST_F(Tutorial, AHeroCanBePutBackAndAnEarlyTapDoesNotEndThePresentation) {
  BeginAt(5000);
  newcomer.PlayUntil("the heroes", {anyone, [this] { return visit.Sees("TutorialLabel"); }});
  // This hero is looked at and put back. The choice then falls on Of8/Slot2, whose card 140802001
  // is made of 140, the hero's id 802 and 001.
  visit.Tap("Of5/Slot1");
  visit.Tap("TutorialBtn/BackBtn");
  visit.Tap("DistressTeam");
  visit.Wait(1);
  visit.Tap("Of8/Slot2");
  visit.Tap("TutorialBtn/SelectBtn");
  // Taps in the first moment of the presentation. That the step is still 5000 eight seconds later
  // shows that the tap did not end it.
  visit.Tap("TutorialScoutActUI(Clone)/Fade");
  visit.Wait(8);
  EXPECT_EQ(Step(), 5000);
  for (int tap = 0; tap < 3; ++tap) visit.Tap(Vec2{.5f, .5f});
  newcomer.PlayToRoom();
  ExpectAFreePlayer(140802001);
}

TEST(TutorialGuide, LeadsIntoTheFerrisWheelAndFreesTheScreenThere) {
  Visit visit;
  Newcomer newcomer(visit);
  for (const char* key : {"CurrentRank", "PreParkRank"}) Prefs().Set(key, 3);
  Prefs().Set("FerrisWheelStatus", 0);
  visit.Ask("debug/area_exp", {{"exp", "100"}});
  visit.Tap("Group/Park");
  visit.WaitForScene("AreaMapScene");
  visit.Wait(3);
  visit.Tap("ScreenBtn");
  newcomer.PlayUntilGuideTalks();
  // Back must not lead out while the guide talks: the script still goes on to the Ferris wheel.
  visit.Back();
  newcomer.PlayUntil("the guide's leave", {anyone, [&] { return !visit.Sees("TAdv"); }});
  EXPECT_EQ(Scenes::Active(), "FerrisWheelScene");
  EXPECT_EQ(Clock::scale, 1);
  EXPECT_TRUE(HeaderController::instance()->backButton->interactable);
  visit.Back();
  visit.WaitForScene("AreaMapScene");
  EXPECT_TRUE(visit.CanTap("Group/Menu"));
}

TEST(TutorialGuide, PlaysAScriptInItsOwnScene) {
  Visit visit;
  Newcomer newcomer(visit);
  // Set before the change of scene, since the new scene takes its script from there.
  SceneInfoManager::GetSceneInfo<AdvInfo>().ScenariFileName = "MiniADV_01_05";
  AppSceneManager::ChangeScene("TutorialAdvScene", false);
  newcomer.PlayUntilGuideTalks();
  EXPECT_TRUE(newcomer.GuideSays().starts_with("おねがい、屋台、ブースト。"));
}
}  // namespace

TEST_F(Tutorial, BegunAnewAtTheChoiceItOffersNoWayOutOfIt) {
  BeginAt(5000);
  // Waits until the guide is gone and not merely hidden, so that the buttons below are shut by the
  // screen itself and not by the guide's cover.
  newcomer.PlayUntil(
      "the heroes", {anyone, [] { return !FindObject("TAdv", WithHidden) && Scenes::Active() == "HeroProfileScene"; }});
  visit.Wait(1);
  for (const char* way : {"Group/Menu", "Group/Home", "BackBtn"}) EXPECT_FALSE(visit.CanTap(way)) << way;
  visit.Back();
  visit.Wait(1);
  EXPECT_EQ(Scenes::Active(), "HeroProfileScene");
}

TEST(TutorialChoice, EveryHeroHasACardToOfferWithItsPictures) {
  Visit visit;
  int heroes = 0;
  for (const DB::Unit& hero : TableManager<DB::Unit>::GetData()) {
    if (TeamInfo::GetTeamType(&hero) == TeamType::NONE) continue;
    ++heroes;
    const DB::Card* card = TableManager<DB::Card>::Get(std::stoll(fmt::format("140{}001", hero.id)));
    ASSERT_TRUE(card) << hero.id;
    EXPECT_EQ(card->rarity, 4) << hero.id;  // the server gives no other
    for (const char* picture : {"Card/L/CardL", "Scout/ActText/ScoutActText"}) {
      const std::string path = fmt::format("Assets/AssetBundle/Images/{}{}_0.png", picture, card->asset_id);
      EXPECT_TRUE(Brisklet::AssetBundle_IsAssetExist(path)) << path;
    }
  }
  // Keeps the test from passing on an empty table, where the loop would check nothing.
  EXPECT_GT(heroes, 20);
}
