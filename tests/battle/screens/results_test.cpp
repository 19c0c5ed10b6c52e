// From the last blow back to the list of stages.
#include <fmt/format.h>
#include <malloc.h>
#include <sanitizer/allocator_interface.h>
#include <algorithm>

#include "around_battle.h"
#include "battle/screens/battle_scene.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/battle_win_ui.h"
#include "battle/screens/results/result_steps.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "cards/card_data_manager.h"
#include "net/models.h"
#include "net/own_rows.h"

namespace {
using Utility::Const::ItemType;

// Brings battles to their end and reads the screens that follow by name: ReadUpTo stops at one,
// NextResult fetches the next, ReadResults goes through the rest and lists them. What a test adds
// on the server after a win must be there before the screen that tells of it. Ranks, stars and
// event points build up over the battles of a test, so the order of its wins matters. The heap
// count here serves only the long run at the end, and takes the sanitizer's figure where that
// allocator stands in for malloc.
std::size_t AllocatedBytes() {
#if __has_feature(address_sanitizer)
  return __sanitizer_get_current_allocated_bytes();
#else
  return mallinfo2().uordblks;
#endif
}

class Results : public AroundBattle {
 protected:
  static std::vector<bool> Stars(Visit& visit) {
    return {visit.Sees("Row1/On"), visit.Sees("Row2/On"), visit.Sees("Row3/On")};
  }

  // The battle that was started last.
  static bool WillDrop(ItemType type) {
    // The battle lists only ids; what kind of thing each prize is stands in its QuestPrize row.
    for (const std::int64_t id : NumbersIn(TableManager<DB::UserBattle>::GetData()[0].prize_csv))
      if (ItemType(TableManager<DB::QuestPrize>::Get(id)->type) == type) return true;
    return false;
  }

  // Goes to the manager that is in place at the call, so a test that swaps it must do so first.
  static void Drop(int type, std::uint32_t id, int amount) {
    Battle().DropItemMgr->AddItem({}, {.ItemID = id, .ItemNum = amount, .ItemType = type, .Rank = 3});
  }
};
}  // namespace

TEST_F(Results, AShowPaysWhatTheServerGaveAndItsStarsAddUp) {
  Visit visit;
  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  const Ref<BattleUnit> fallen = Battle().WaveBattle->HeroBattleUnitList[1];
  // Takes away the star for nobody having fallen; with automatic skills off, the one for two
  // skills stays out too.
  fallen->HPChange(-fallen->CurrentHP(), BattleUnit::DamageType::NORMAL_DAMAGE, false);
  Battle().SetSkillAuto(false);
  // Gives the check of Clock::scale below its meaning: the results must run at 1 again after a
  // battle at 2.
  Battle().SetSpeed(2);
  BattleVisit::WinAtOnce(visit);

  ASSERT_EQ(BattleVisit::NextResult(visit)->name, "Cards");
  EXPECT_EQ(Clock::scale, 1);
  EXPECT_EQ(visit.Text("Top/Rank/Gain"), "+25");
  // 25 gained and 15 to go make a first rank of 40, so the second victory, at 50, brings rank 2.
  EXPECT_EQ(visit.Text("Top/Rank/Next"), "次のRANKまで15");
  EXPECT_EQ(visit.Text("Cell2/CardExp/LvText"), "Lv.2");
  EXPECT_TRUE(fallen->UnitGo->Active());
  EXPECT_EQ(fallen->GetCurrentUnitState(), UnitState::WIN);
  EXPECT_NEAR(fallen->Position().y, Battle().WaveBattle->HeroBattleUnitList[0]->Position().y, .01f);

  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  EXPECT_EQ(visit.Text("Lines/Kiseki/Gain/Num"), "+ 300");
  EXPECT_EQ(visit.Text("Lines/Kiseki/Held"), "（ 　所持数　10300）");
  EXPECT_EQ(visit.Text("ShowTitle/Team2"), "前から十列めの勇気");
  EXPECT_FALSE(visit.Sees("EventPoint"));
  EXPECT_EQ(Stars(visit), (std::vector{false, false, true}));  // nobody fell; two skills; no continue
  EXPECT_EQ(visit.Text("Row3/Prize"), "×1");
  EXPECT_FALSE(visit.Sees("Row1/Prize"));
  BattleVisit::ReadResults(visit);
  EXPECT_TRUE(visit.CanTap("HardBtn"));

  // The second victory brings the other stars, the reward for all three, and the next rank.
  const int diamonds = Diamonds();
  BattleVisit::Start(visit, kFirstShow);
  // Set by hand, this meets the star for two skills without a cast.
  Battle().ChallengeSys->UseSkillNum = 2;
  BattleVisit::WinAtOnce(visit);
  ASSERT_EQ(BattleVisit::NextResult(visit)->name, "RankUp");
  EXPECT_EQ(visit.Text("UserRankUp/Window/Ranks/After"), "2");
  ASSERT_TRUE(ReadUpTo(visit, "Reward"));
  EXPECT_EQ(Diamonds(), diamonds + 20);
  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  EXPECT_EQ(Stars(visit), (std::vector{true, true, true}));
  BattleVisit::ReadResults(visit);

  // All three stars are held by now, so a third win has no reward to tell of.
  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::WinAtOnce(visit);
  EXPECT_EQ(std::ranges::count(BattleVisit::ReadResults(visit), "Reward"), 0);
}

TEST_F(Results, TheTapThatEndsTheGaugeDoesNotCloseTheRankUp) {
  Visit visit;
  // These two requests win a battle without playing it: 25 of the 40 points are there when the
  // played one begins.
  visit.Ask("battle/start", {{"quest_id", std::to_string(kFirstShow)}, {"no", "1"}});
  visit.Ask("battle/result", {{"challenge", "{}"}});
  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::WinAtOnce(visit);
  // The gauge starts with 15 to go, so 14 shows that it has begun to move; an earlier tap would
  // not be the one that ends it.
  const auto gaugeRuns = [&] { return visit.Sees("Top/Rank") && visit.Text("Top/Rank/Next") == "次のRANKまで14"; };
  visit.WaitFor("the gauge", {anyone, gaugeRuns}, 60);
  visit.Tap(Vec2{.5f, .5f});
  EXPECT_TRUE(visit.Sees("UserRankUp"));
  EXPECT_EQ(visit.Text("Top/Rank/Num"), "2");
}

TEST_F(Results, HeroesWhoseTrustRisesComeForwardInTurn) {
  Visit visit;
  for (int win = 0; win < 4; ++win) {  // two points each; the first rank ends at ten
    visit.Ask("battle/start", {{"quest_id", std::to_string(kFirstShow)}, {"no", "1"}});
    visit.Ask("battle/result", {{"challenge", "{}"}});
  }
  // Four wins bring 8 points and this fifth makes 10, so the whole team rises in one battle and
  // has to come forward in the order of the hero list.
  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::WinAtOnce(visit);
  for (Ref<BattleUnit> hero : Battle().WaveBattle->HeroBattleUnitList) {
    ASSERT_TRUE(ReadUpTo(visit, "TrustUp"));
    EXPECT_EQ(visit.Text("TrustRankUp/Window/Heart/Rank"), "2");
    EXPECT_TRUE(visit.See("Hero(Clone)")->Get<Figure>()->hero.starts_with(std::to_string(hero->BattleUnitData.HeroID)));
    visit.Tap(Vec2{.5f, .5f});
  }
  EXPECT_EQ(BattleVisit::NextResult(visit)->name, "Cards");
}

TEST_F(Results, ANewSortieIsOfferedAndLeadsToItsList) {
  Visit visit(Begin::Advanced);
  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::WinAtOnce(visit);
  // Posted after the win, so that the sortie is new to these results; battle/get then brings it to
  // the client ahead of the screen that offers it.
  visit.Post("debug/raid", {{"quest_id", std::to_string(kSortie)}});
  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  visit.Ask("battle/get");
  ASSERT_TRUE(ReadUpTo(visit, "Sortie"));
  visit.Tap("ToBattleBtn");
  EXPECT_EQ(*PrepareBattleScene::ToQuestID, kSortie);
  visit.WaitForScene("PrepareBattleScene");
  EXPECT_FALSE(visit.Sees("HardBtn"));

  // The sortie itself has no challenges, and calls nothing. Drops of one thing share an icon.
  BattleVisit::Start(visit, kSortie);
  BattleVisit::WinAtOnce(visit);
  visit.Wait(1);
  // An empty manager takes the place of the one this battle filled, so only the three drops below
  // are counted.
  Destroy(std::exchange(Battle().DropItemMgr, new DropItemManager));
  // 3101 comes twice with 2 each, which makes the ×4 of the first icon; 3102 has the other.
  for (const std::uint32_t item : {3101, 3102, 3101}) Drop(3, item, 2);
  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  EXPECT_FALSE(visit.Sees("Challenges"));
  EXPECT_EQ(visit.Text("BossTitle/LvText"), "Lv.1");
  const Ref<Object> icons = visit.See("ItemRoot");
  ASSERT_EQ(icons->ChildCount(), 2);
  EXPECT_EQ(icons->Child(0)->Get<Text>("Num")->text, "×4");
  EXPECT_FALSE(visit.Sees("NoListText"));
  EXPECT_EQ(BattleVisit::ReadResults(visit), Names{"Summary"});
}

TEST_F(Results, AnEventBossGivesPointsAndTheirRewardsAndMayCallTheSpecialBoss) {
  Visit visit(Begin::Advanced);
  Call(visit, kEventBoss);
  BattleVisit::Start(visit, kEventBoss, kTeaParty);
  BattleVisit::WinAtOnce(visit);
  visit.Post("debug/raid", {{"quest_id", std::to_string(kSpecialBoss)}});
  ASSERT_TRUE(ReadUpTo(visit, "Reward"));
  EXPECT_TRUE(visit.Sees("ReceivesResultMultipleEvent(Clone)"));  // for four steps up to 700 points
  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  // The bonus comes on top of the base: 200 + 560 = 760.
  EXPECT_EQ(visit.Text("EventPoint/Group/Gain/Num"), "+ 760");  // 200, and the cards' 280 %
  EXPECT_FALSE(visit.Sees("BossTitle/LvText"));
  visit.Ask("battle/get");
  EXPECT_EQ(BattleVisit::ReadResults(visit), (Names{"Summary", "SpecialBoss"}));

  // One that was there before is no news.
  Call(visit, kEventBoss);
  BattleVisit::Start(visit, kEventBoss, kTeaParty);
  BattleVisit::WinAtOnce(visit);
  ASSERT_TRUE(ReadUpTo(visit, "Reward"));
  // 760 twice is 1520, which passes the step at 1100 while those up to 700 are already paid, so a
  // single reward is left.
  EXPECT_TRUE(visit.Sees("ReceivesResultSingle(Clone)"));  // for 1100
  EXPECT_EQ(BattleVisit::ReadResults(visit), (Names{"Reward", "Summary"}));
}

TEST_F(Results, AWonCardIsFollowedByItsCostumeAndWhatFindsNoRoomIsToldOf) {
  Visit visit;
  // Fills the stock of each item this boss can give, so that such a drop has to go to the present
  // box.
  for (const DB::QuestPrize& prize : TableManager<DB::QuestPrize>::GetData())
    if (prize.quest_id == kSpecialBoss && ItemType(prize.type) == ItemType::ITEM)
      visit.Post("debug/recieve", {{"type", "3"}, {"id", std::to_string(prize.prize_id)}, {"amount", "99999"}});
  Call(visit, kSpecialBoss);
  do  // each start draws anew
    visit.Ask("battle/start", {{"quest_id", std::to_string(kSpecialBoss)}, {"no", "1"}});
  while (!WillDrop(ItemType::CARD));
  // Enter takes up the battle just drawn; another battle/start would draw other prizes and could
  // lose the card.
  BattleVisit::Enter(visit, kSpecialBoss, kTeaParty);
  BattleVisit::WinAtOnce(visit);
  while (ReadUpTo(visit, "Reward") && !visit.Sees("Names/Costume")) BattleVisit::Dismiss(visit, {"Reward", "CloseBtn"});
  EXPECT_EQ(visit.Text("Names/Costume/Name"), "お茶会の菓子職人・白銀×1");
  EXPECT_TRUE(visit.Sees("Items/PresentBox"));
  EXPECT_EQ(BattleVisit::ReadResults(visit), (Names{"Reward", "Summary"}));
}

TEST_F(Results, AReportThatSucceedsAtTheSecondTryGoesOn) {
  Visit visit;
  BattleVisit::Start(visit, kFirstShow);
  // Posted once the battle has started, so that the failure meets the report; OkBtn then sends it
  // again.
  visit.Post("demo/fail", {{"path", "battle/result"}, {"status", "502"}, {"rc", "50000"}});
  errorsExpected = 1;
  BattleVisit::WinAtOnce(visit);
  visit.Tap("OkBtn");
  ASSERT_TRUE(ReadUpTo(visit, "Summary"));
  // The points of one win: a second try must not pay twice.
  EXPECT_EQ(ResultSteps::Player().rank_point, 25);
}

TEST_F(Results, TheTutorialReportsNothingAndGoesOnToItsSortie) {
  Visit visit;
  QuestDataManager& quests = QuestDataManager::instance();
  quests.IsTutorial = true;
  // With this failure waiting, a report sent by mistake would not go by unnoticed.
  visit.Post("demo/fail", {{"path", "battle/result"}, {"status", "500"}});
  // Wins, waits until the panel is there to take its animator from, and then until TutorialIn has
  // played out.
  const auto takeABow = [&] {
    BattleVisit::WinAtOnce(visit);
    visit.WaitToSee("ResultPanel/Win");
    const Ref<Animator> animator = visit.See("ResultPanel/Win")->Get<Animator>();
    visit.WaitFor("the bow", {anyone, [=] { return animator->State().name == "TutorialIn" && animator->Finished(); }});
  };
  BattleVisit::Enter(visit, QuestDataManager::TUTORIAL_QUEST_ID);
  takeABow();
  const Ref<BattleResultPanel> panel = Find<BattleResultPanel>();
  panel->OnBattleWinFin();
  visit.Wait(.5);
  EXPECT_TRUE(visit.CanTap("ToBattleBtn"));

  // The sortie is fought in the same scene, so the panel, the news and the data of the first
  // battle are cleared by hand and the stage is changed before BattleSceneInit runs again.
  panel->Hide();
  panel->BattleWinUI->Get<BattleRankUpUI>()->EncountGo->SetActive(false);
  panel->BattleWinUI->GetObject().SetActive(false);
  Battle().RemoveData();
  quests.CurrentStageInst = QuestDataManager::SORTIE_TUTORIAL_QUEST_ID;
  const Ref<BattleScene> scene = AppFw::SceneBase::Current<BattleScene>();
  scene->StartTask(scene->BattleSceneInit());
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  EXPECT_TRUE(visit.CanTap("Cmn_BattleMenuBtnOn01"));
  takeABow();
  EXPECT_TRUE(visit.Sees("Top/Sortie"));
}

// Takes a minute or two: run it with --gtest_also_run_disabled_tests.
TEST_F(Results, DISABLED_ThirtyBattlesInARowLeaveNothingBehind) {
  Visit visit(Begin::Advanced);
  // The third battle is the measure, so what the first ones load once and keep does not count as
  // left behind.
  std::size_t bytesAfterThird = 0, componentsAfterThird = 0;
  for (int battle = 1; battle <= 30; ++battle) {
    visit.PassTime(30 * 60);  // battle points come back
    BattleVisit::Start(visit, kFirstShow);
    BattleVisit::FightToEnd(visit);
    BattleVisit::ReadResults(visit);
    visit.Wait(12);  // notices of missions come and go
    const std::size_t bytes = AllocatedBytes();
    // WithHidden takes in inactive objects, which could otherwise pile up uncounted.
    const std::size_t components = FindAll<Component>(WithHidden).size();
    fmt::print("after battle {}: {} kB, {} components\n", battle, bytes / 1000, components);
    if (battle == 3) std::tie(bytesAfterThird, componentsAfterThird) = std::tie(bytes, components);
    // Earlier battles are only printed; the thirtieth alone is judged.
    if (battle < 30) continue;
    // Components may not grow at all, but the heap may by a fiftieth: 50,000 kB may become 51,000.
    EXPECT_LE(components, componentsAfterThird);
    EXPECT_LE(bytes, bytesAfterThird + bytesAfterThird / 50);
  }
}
