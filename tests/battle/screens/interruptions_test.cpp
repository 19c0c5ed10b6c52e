// What holds a battle up: its loading screen, the pause, a defeat, the end of the program.
#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "app/scenes.h"
#include "around_battle.h"
#include "battle/screens/pause/menu_ui_panel.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "tools/bad_line.h"
#include "ui/pop_up_manager.h"

namespace {
// Steps for breaking a battle off and taking it up again. A paid continue leaves a save on the
// device, and the room offers to resume from it until the battle is won or given up.
class Interruptions : public AroundBattle {
 protected:
  static constexpr const char* kMenuButton = "Cmn_BattleMenuBtnOn01";

  // Reads the storage afresh each time, so it tells what a restarted program would find, not what
  // the running battle remembers.
  static bool IsSaved() { return CommonUtility::LoadData<BattleSaveData>("BattleSave").has_value(); }

  // What this battle has collected, not what the player owns. The two are compared separately
  // after a victory.
  static int Kiseki() { return Battle().DropItemMgr->GetOwnedItemNum(2, 0); }

  // Needs 50 diamonds. The tap only sets the continue going, so the wait keeps the caller from
  // acting on a battle that still counts as finished.
  static void LoseAndContinue(Visit& visit) {
    BattleVisit::StrikeDown(visit, true);
    visit.Tap("ContinueBtn");
    visit.WaitFor("the revival", [] { return !Battle().IsGameFin(); });
  }

  // Works only after a continue, since without a save there is no ResumeBattle window to tap.
  static void RestartAndResume(Visit& visit) {
    visit.Restart();
    visit.EnterRoom();
    visit.Tap("ResumeBattle/Window/ResumeBtn");
    visit.WaitForScene("BattleScene");
    BattleVisit::WaitFor(visit, Flow::BATTLE);
  }
};
}  // namespace

TEST_F(Interruptions, ThreeHeroesTransformInTheMiddleOfTheStage) {
  Visit visit;
  visit.Ask("deck/get");
  DeckEditManager::instance().UpdateDeckData();
  // A reference, so emptying two slots changes the manager's own deck. Three of the five heroes
  // remain, and it has to happen before the scene loads them.
  DeckData& deck = DeckEditManager::instance().GetDeckData(0);
  deck.CardIDList[0] = deck.CardIDList[3] = 0;
  QuestDataManager::instance().CurrentStageInst = kSortie;
  AppSceneManager::ChangeScene<BattleScene>();
  visit.WaitToSee("SortieBattle");
  EXPECT_FALSE(visit.Sees("ShowBattle"));
  visit.WaitFor("the transformation", {anyone, [&] { return visit.Text("ProgressNum") == "80％"; }});

  const Ref<Object> stage = visit.See("Battle/Heroes");
  std::vector<float> places;
  for (Ref<Figure> hero : stage->AllBelow<Figure>()) {
    places.push_back(hero->GetObject().LocalPosition().x);
    EXPECT_FALSE(hero->hero.ends_with("A001")) << "still in everyday clothes";
  }
  // Children need not stand in the order of their places. Three heroes must be centred with equal
  // gaps, at -190, 0 and 190.
  std::ranges::sort(places);
  EXPECT_EQ(places, (std::vector<float>{-190, 0, 190}));
  visit.WaitForScene("BattleScene");
  EXPECT_EQ(stage->ChildCount(), 0);
}

TEST_F(Interruptions, ABattleBeginsWithAllItsFightersOrNotAtAll) {
  Visit visit;
  const std::string figures = "as//main_assets/Android/1.0.0/spines/";
  const std::string enemy = figures + "enemies/018/spine", stranger = figures + "units/battle/808_b001/spine";
  // A thousand times, so that repeated attempts fail too until the fault is lifted.
  for (const std::string& path : {enemy, stranger})
    visit.Post("demo/fail", {{"path", path}, {"status", "500"}, {"times", "1000"}});
  // Taken before the start, so the later comparison shows that a battle which never began costs no
  // battle points.
  const int battlePoints = StageDataManager::instance().GetBp();
  visit.Ask("battle/start", {{"quest_id", std::to_string(kFirstShow)}, {"no", "1"}});
  visit.Ask("deck/get");
  DeckEditManager::instance().UpdateDeckData();
  QuestDataManager::instance().CurrentStageInst = kFirstShow;
  // One for each failed load: the first, its repeat, and the one after the second start.
  errorsExpected = 3;
  AppSceneManager::ChangeScene<BattleScene>();
  BadLine::TryAgain(visit);
  visit.Wait(.3);
  BadLine::WaitForFailure(visit);
  visit.Tap("ErrorPopup(Clone)/Window/Buttons/CancelBtn");
  visit.WaitForScene("PrepareBattleScene");
  EXPECT_EQ(OwnRows<DB::UserBattle>().at(0)->quest_id, 0);
  EXPECT_EQ(StageDataManager::instance().GetBp(), battlePoints);

  visit.Ask("battle/start", {{"quest_id", std::to_string(kFirstShow)}, {"no", "1"}});
  AppSceneManager::ChangeScene<BattleScene>();
  BadLine::WaitForFailure(visit);
  // Only the enemy's file is mended. The other keeps failing, and the battle must begin all the
  // same, with a figure for each unit.
  visit.Post("demo/fail", {{"path", enemy}});  // no more
  BadLine::TryAgain(visit);
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  for (Ref<BattleUnit> unit : Battle().WaveBattle->AllUnits()) EXPECT_TRUE(unit->UnitGo->GetBelow<Figure>());
}

TEST_F(Interruptions, EveryWayOutOfThePauseBringsThePlayersSpeedBack) {
  Visit visit;
  BattleVisit::Start(visit, kFirstShow);
  Battle().SetSkillAuto(false);
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  // Sets 1.5, so that a way out which merely fell back to normal speed would be noticed.
  visit.Tap("SpeedBtn/Speed1");
  const Callback<void()> waysOut[] = {{anyone, [&] { visit.Tap("ResumeBtn"); }},
                                      {anyone, [&] { visit.Back(); }},
                                      {anyone, [&] { visit.Tap(Vec2{.03f, .5f}); }},
                                      {anyone, [&] {
    // Opens and closes the windows on top of the pause before leaving it. None of them may resume
    // the game early or leave a pop-up behind.
    for (const char* button : {"SettingBtn", "CancelBtn", "SettingBtn", "OkBtn", "LeaveBtn", "CancelBtn", "Cross"})
      visit.Tap(button);
  }}};
  for (const auto& leave : waysOut) {
    visit.Back();
    const float time = Battle().BattleElapsedTime;
    visit.Wait(1);
    // Exactly equal, not nearly: the battle's clock must not move at all during the pause.
    EXPECT_EQ(Battle().BattleElapsedTime, time);
    EXPECT_EQ(visit.Text("ChallengeList/List02"), "スキルを2回使ってクリア");
    EXPECT_EQ(visit.See("CardScrollView/Content")->ChildCount(), 5);
    leave();
    visit.Wait(.3);
    EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
    EXPECT_EQ(Clock::scale, 1.5f);
    EXPECT_FALSE(Battle().IsGameStop);
  }
}

TEST_F(Interruptions, TheMenusOwnMotionsEndWhileTheGameStandsStill) {
  Visit visit;
  BattleVisit::Start(visit, kFirstShow);
  visit.WaitFor("the fight", [] { return Battle().IsIn(Flow::BATTLE); }, 60);
  visit.Tap(kMenuButton);
  const Ref<MenuUIPanel> menu = Find<MenuUIPanel>();
  const Ref<Animator> animator = menu->Get<Animator>();
  // Puts the animator on the game's clock, which stands still during the pause. The motion must
  // run nevertheless: about half done after .1 s, over after .3 s.
  animator->unscaled = false;
  const TaskHandle motion = menu->StartTask(menu->playSwitchPopupAnimation());
  visit.Wait(.1);
  EXPECT_NEAR(animator->State().time, .5f, .2f);
  visit.Wait(.2);
  EXPECT_FALSE(motion.Running());
  EXPECT_EQ(animator->State().time, 1);
}

TEST_F(Interruptions, ARetreatClosesTheBattleAndKeepsThePlayersSpeed) {
  Visit visit;
  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  Battle().SetSpeed(2);
  for (const char* button : {kMenuButton, "LeaveBtn", "RetreatBtn"}) visit.Tap(button);
  visit.Wait(2);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_EQ(OwnRows<DB::UserBattle>().at(0)->quest_id, 0);
  // Read from storage. The retreat happens during the pause, so the stopped game's speed must not
  // have been saved in place of 2.
  EXPECT_EQ(CommonUtility::LoadData<BattleSettingSaveData>("BattleSettingSaveData")->Speed, 2);
  visit.Tap(Vec2{.5f, .5f});
  visit.WaitForScene("PrepareBattleScene");
  EXPECT_TRUE(visit.CanTap("HardBtn"));
}

TEST_F(Interruptions, TheTapThatAnswersALostReportDoesNotAlsoEndTheDefeat) {
  Visit visit;
  errorsExpected = 1;
  BattleVisit::Start(visit, kFirstShow);
  // Arranged before the defeat, so that it is the report sent by GiveUpBtn that gets lost.
  BadLine::Arrange(visit, "battle/giveup", BadLine::Mishap::Lost);
  BattleVisit::StrikeDown(visit, true);
  visit.Tap("GiveUpBtn");
  visit.Wait(3);
  BadLine::GiveUp(visit);
  // If the same tap also counted as the one that closes the defeat, the battle would lead to
  // PrepareBattleScene instead.
  EXPECT_EQ(Scenes::Active(), "TitleScene");
}

TEST_F(Interruptions, TheLastFiftyDiamondsPayForOneContinue) {
  Visit visit;
  const std::string quest = std::to_string(kFirstShow);
  visit.Ask("battle/start", {{"quest_id", quest}, {"no", "1"}});
  while (Diamonds() > 50) visit.Ask("battle/continue", {{"wave", "1"}});
  // Each continue takes 50, so the loop stops at exactly 50 only from a multiple of it: from 120
  // it would end at 20, and the first continue below could not be paid.
  ASSERT_EQ(Diamonds(), 50);

  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::StrikeDown(visit, true);
  visit.WaitToSee("ContinueBtn");
  EXPECT_EQ(visit.Text("Held/Change"), "50 → <color=#00a0e9>0</color>");
  visit.Tap("ContinueBtn");
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  EXPECT_EQ(Battle().WaveBattle->HeroAliveNum, 5);
  EXPECT_EQ(OwnRows<DB::UserBattle>().at(0)->suspend_wave, 1);
  EXPECT_TRUE(IsSaved());

  BattleVisit::StrikeDown(visit, true);
  visit.WaitToSee("Attention");
  // Gives the button time to become usable, so that its refusal is not just a window still
  // opening.
  visit.Wait(1);
  EXPECT_FALSE(visit.CanTap("ContinueBtn"));
  EXPECT_EQ(visit.See("Portrait/Character")->ChildCount(), 1);
  visit.Tap("GiveUpBtn");
  EXPECT_TRUE(Battle().IsIn(Flow::RESULT));
  EXPECT_FALSE(IsSaved());
}

TEST_F(Interruptions, AContinuedBattleOutlivesTheProgramTwiceWithAllItsDropsAndBonuses) {
  Visit visit(Begin::Advanced);
  BattleVisit::Start(visit, kFirstShow);
  Battle().SetSkillAuto(false);
  BattleVisit::StrikeDown(visit, false);
  // MOVE has to be seen first. Waiting for BATTLE alone could be satisfied by the wave that has
  // just been struck down.
  BattleVisit::WaitFor(visit, Flow::MOVE);
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  const Ref<BattleUnit> first = Battle().WaveBattle->EnemyBattleUnitList.front();
  // Leaves the second wave partly beaten, so the comparison also covers a wave that is neither
  // fresh nor finished.
  first->HPChange(-first->CurrentHP(), BattleUnit::DamageType::NORMAL_DAMAGE, false);
  LoseAndContinue(visit);

  // Returns copies, because a restart replaces the battle they are read from. Drops, the special
  // gauge and the hero's values are included, so a bonus applied twice or a drop lost on resuming
  // shows up as a difference.
  const auto standing = [] {
    const WaveBattle& wave = *Battle().WaveBattle;
    const BattleUnit& hero = *wave.HeroBattleUnitList.front();
    return std::tuple(Battle().CurrentWaveIndex, wave.EnemyAliveNum, Kiseki(), Battle().SpecialAttackValue(),
                      hero.CurrentMaxHP, hero.CurrentAttack, hero.CurrentDefense, *BattleManager::linkBonus);
  };
  const auto before = standing();
  // With no link bonus, the comparison of bonuses would prove nothing.
  ASSERT_NE(*BattleManager::linkBonus, "");
  RestartAndResume(visit);
  EXPECT_EQ(standing(), before);
  EXPECT_TRUE(Battle().ChallengeSys->UseContinuous);
  EXPECT_EQ(StageDataManager::instance().QuestCost, 5);
  // The second round starts from a battle that was itself resumed, and must end at the same
  // standing, not at one with the bonuses added again.
  LoseAndContinue(visit);
  RestartAndResume(visit);
  EXPECT_EQ(standing(), before);

  BattleVisit::WinAtOnce(visit);
  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  EXPECT_EQ(Kiseki(), 300);
  EXPECT_FALSE(IsSaved());
}

TEST_F(Interruptions, AContinueWithoutAReplyIsOfferedInTheRoomOnlyIfItWasPaid) {
  Visit visit;
  // The mishap is arranged after the defeat, so it strikes the continue itself. ReplyLost means
  // the server has taken the payment and only the answer is missing, while Lost means the request
  // never arrived.
  const auto loseAndContinue = [&visit](BadLine::Mishap mishap) {
    BattleVisit::StrikeDown(visit, true);
    BadLine::Arrange(visit, "battle/continue", mishap);
    visit.Tap("ContinueBtn");
    BadLine::GiveUp(visit);
    visit.EnterRoom();
  };
  errorsExpected = 2;
  const int diamonds = Diamonds();
  BattleVisit::Start(visit, kFirstShow);
  Battle().SetSkillAuto(false);
  BattleVisit::StrikeDown(visit, false);
  // Past the first wave, so the resumed battle has to come back at index 1 and not at the start.
  BattleVisit::WaitFor(visit, Flow::MOVE);
  loseAndContinue(BadLine::Mishap::ReplyLost);
  EXPECT_EQ(Diamonds(), diamonds - 50);

  visit.Tap("ResumeBattle/Window/ResumeBtn");
  visit.WaitForScene("BattleScene");
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  EXPECT_EQ(Battle().CurrentWaveIndex, 1);
  EXPECT_EQ(Battle().WaveBattle->HeroAliveNum, 5);
  for (Ref<BattleUnit> hero : Battle().WaveBattle->HeroBattleUnitList) EXPECT_EQ(hero->CurrentHP(), hero->CurrentMaxHP);
  EXPECT_TRUE(Battle().ChallengeSys->UseContinuous);

  // The server still holds the battle as continued, for the first payment.
  loseAndContinue(BadLine::Mishap::Lost);
  // Still only one payment: the lost request must not have cost another 50.
  EXPECT_EQ(Diamonds(), diamonds - 50);
  EXPECT_FALSE(visit.Sees("ResumeBattle"));
}

TEST_F(Interruptions, AVictoryAfterAContinueIsKeptUntilTheServerHasHeardOfItAndPaysOnce) {
  Visit visit;
  // Wins, lets the report go wrong, gives up on the connection and returns to the room, where an
  // unreported victory should be waiting.
  const auto winWith = [&visit](BadLine::Mishap mishap) {
    BadLine::Arrange(visit, "battle/result", mishap);
    BattleVisit::WinAtOnce(visit);
    BadLine::GiveUp(visit);
    visit.EnterRoom();
  };
  errorsExpected = 2;
  BattleVisit::Start(visit, kFirstShow);
  LoseAndContinue(visit);
  const int kiseki = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI);
  winWith(BadLine::Mishap::Lost);
  // The report never arrived, so the room still offers the battle. Resuming leads straight to the
  // results, and only then do the 300 reach the player.
  visit.Tap("ResumeBattle/Window/ResumeBtn");
  visit.WaitForScene("BattleScene");
  ASSERT_TRUE(ReadUpTo(visit, "Summary")) << "all enemies have fallen already";
  EXPECT_EQ(Kiseki(), 300);
  EXPECT_EQ(Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI), kiseki + 300);
  EXPECT_FALSE(IsSaved());

  BattleVisit::ReadResults(visit);
  BattleVisit::Start(visit, kFirstShow);
  LoseAndContinue(visit);
  winWith(BadLine::Mishap::ReplyLost);
  // Two victories at 300 each. Here the server had paid although its reply was lost, so there is
  // nothing left to resume. Paying the first one twice would give 900.
  EXPECT_EQ(Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI), kiseki + 600);
  EXPECT_FALSE(visit.Sees("ResumeBattle"));
}

TEST_F(Interruptions, TheNextDayGreetsThePlayerBeforeItAsksAboutThePaidBattle) {
  constexpr std::int64_t kDay = 24 * 3600;
  Visit visit;
  BattleVisit::Start(visit, kFirstShow);
  LoseAndContinue(visit);
  visit.PassTime(kDay);
  visit.Restart();
  visit.WaitForScene("TitleScene");
  visit.Tap(Vec2{.5f, .4f});

  visit.WaitToSee("LoginPrompt");
  // There can be several greetings, one after another, and the question about the battle must stay
  // away during each.
  while (visit.Sees("LoginPrompt")) {
    EXPECT_FALSE(visit.Sees("ResumeBattle"));
    visit.Tap("LoginPrompt");
    visit.Wait(1);
  }
  visit.WaitToSee("Notice/Popup");
  // Long enough for a question that came late, on top of the notice, to be caught.
  visit.Wait(3);
  EXPECT_FALSE(visit.Sees("ResumeBattle"));
  visit.Tap("Notice/Popup/PopupCanvas/Window/CloseBtn");

  visit.WaitToSee("ResumeBattle");
  // Back neither closes the question nor opens the way to the title: ResumeBtn must still be there
  // to tap.
  visit.Back();
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("BackTitle(Clone)"));
  visit.Tap("ResumeBattle/Window/ResumeBtn");
  visit.WaitForScene("BattleScene");
}

TEST_F(Interruptions, AResumedEventBattleCountsOnlyItsOwnPoints) {
  Visit visit(Begin::Advanced);
  Call(visit, kEventBoss);
  visit.Ask("battle/start", {{"quest_id", std::to_string(kEventBoss)}, {"no", "1"}});
  // Finishes one event battle beforehand, so the player already has a result in this event. The
  // boss is then called again for the battle under test.
  visit.Ask("event_battle/result", {{"event_id", std::to_string(kTeaParty)}, {"challenge", "{}"}});
  Call(visit, kEventBoss);
  BattleVisit::Start(visit, kEventBoss, kTeaParty);
  LoseAndContinue(visit);
  RestartAndResume(visit);
  BattleVisit::WinAtOnce(visit);
  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  // 280 % of 200 is 560, and 200 + 560 = 760. Points from the earlier battle would make it more.
  EXPECT_EQ(visit.Text("EventPoint/Group/Gain/Num"), "+ 760");  // 200, and the cards' 280 %
}

TEST_F(Interruptions, ABattleThatIsGivenUpInTheRoomIsGoneAlsoWithoutTheServer) {
  Visit visit;
  BattleVisit::Start(visit, kFirstShow);
  LoseAndContinue(visit);
  visit.Restart();
  visit.EnterRoom();
  // Set only once the room is open, so it is the giving up that meets the failure. The save and
  // the window must go anyway, or the player would be asked about the same battle again.
  visit.Post("demo/fail", {{"path", "battle/giveup"}, {"status", "500"}});
  errorsExpected = 1;
  visit.Tap("GiveUpBtn");
  visit.Wait(1);
  EXPECT_FALSE(IsSaved());
  EXPECT_FALSE(visit.Sees("ResumeBattle"));
}
