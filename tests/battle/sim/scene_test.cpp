// Battles of the demo world in their own scene, with HUD and server.
#include <gtest/gtest.h>
#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "assets/loading_manager.h"
#include "battle/screens/battle_scene.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/skills/skill_manager.h"
#include "battle/sim/start/battle_setup.h"
#include "decks/deck_data.h"
#include "engine/core/log_watch.h"
#include "net/local_rows.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "tools/battle_visit.h"
#include "tools/visit.h"

namespace {
using Flow = BattleFSM::BattleState;

// Quest and event rows of the demo world, used below both as numbers and, through std::to_string,
// as request fields.
constexpr std::int64_t firstShow = 119001, specialBoss = 441004, battleEvent = 3001;

BattleManager& Battle() { return *BattleManager::instance(); }

class BattleWorld : public testing::Test {
 protected:
  // Runs after the test body, whose local Visit is already destroyed by then, so errors logged
  // while a visit closes count as well. Errors of earlier tests do not, because errorsBefore is
  // read anew when each fixture is built.
  ~BattleWorld() override { EXPECT_EQ(Log::ErrorCount(), errorsBefore); }

  int errorsBefore = Log::ErrorCount();
};
}  // namespace

TEST_F(BattleWorld, TheStartingDeckWinsTheFirstShowAndPicksUpWhatTheServerDrew) {
  Visit visit;
  BattleVisit::Start(visit, firstShow);
  int kiseki = 0;
  // The expected sum comes from the player's own battle row, so the test holds whichever prizes
  // were drawn for this battle. Prizes of another type than 2 are left out, as the check after the
  // fight asks for type 2 alone.
  for (std::int64_t id : NumbersIn(OwnRows<DB::UserBattle>().at(0)->prize_csv))
    if (const auto* prize = TableManager<DB::QuestPrize>::Get(id); prize->type == 2) kiseki += prize->num;
  // With nothing drawn, the comparison after the fight would be 0 against 0 and prove nothing.
  ASSERT_GT(kiseki, 0);
  EXPECT_TRUE(BattleVisit::FightToEnd(visit));
  EXPECT_EQ(Battle().DropItemMgr->GetOwnedItemNum(2, 0), kiseki);
  EXPECT_GE(Battle().ChallengeSys->UseSkillNum, 2);  // a challenge of this show
}

TEST_F(BattleWorld, EveryAttackAndSkillOfTheWorldHasAHitKey) {
  Visit visit;
  visit.WaitFor("the figures", [] { return BattleUtility::IsInit(); });
  const auto check = [](const BattleUnitAnimationData& motions, std::int64_t skillID, std::int64_t card) {
    std::vector needed{BattleAnimType::ATTACK, BattleAnimType::Attack2};
    // A card whose skill has no data needs just the two attack motions. Otherwise motion 1 asks
    // for SKILL_ATTACK and every other number for SKILL_RECOVER.
    if (const DB::Skill* skill = SkillManager::instance().GetSkillData(skillID))
      needed.push_back(skill->skill_motion_id == 1 ? BattleAnimType::SKILL_ATTACK : BattleAnimType::SKILL_RECOVER);
    for (BattleAnimType motion : needed) {
      // Either key will do: a blow may land by HIT or set something off by START_TO_ATTACK. A
      // motion with neither would play without effect.
      const auto hits = BattleUnitAnimation::GetAllBattleAnimKeyData(
          motions, {BattleAnimKeyType::HIT, BattleAnimKeyType::START_TO_ATTACK}, {motion});
      EXPECT_FALSE(hits.empty()) << "card " << card << " " << ToText(motion);
    }
  };
  constexpr int firstEnemyType = 5;
  for (const DB::Card& card : TableManager<DB::Card>::GetData()) {
    // Types below 5 are looked up as heroes, 5 itself as an ordinary enemy, and 6 or more as a
    // boss. The kind has to fit the unit, since both together select the motions.
    const BattleUnitPathType kind = card.type < firstEnemyType    ? BattleUnitPathType::HERO
                                    : card.type == firstEnemyType ? BattleUnitPathType::ENEMY
                                                                  : BattleUnitPathType::BOSS;
    check(BattleUtility::GetBattleUnitAnimData(std::to_string(card.unit_id), kind), card.skill_id, card.id);
  }
}

TEST_F(BattleWorld, ALastBlowOfTheSpecialAttackLeadsStraightToTheResult) {
  Visit visit;
  BattleVisit::Start(visit, firstShow);
  // The index is below zero until the first wave has begun, so the loop also covers the way there.
  // It ends with the last wave current and still unbeaten.
  while (Battle().CurrentWaveIndex < 0 || Battle().HaveNextWave()) {
    BattleVisit::StrikeDown(visit, false);
    BattleVisit::WaitFor(visit, Flow::MOVE);
  }
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  // One point each, so that the special attack fells the whole last wave at once and the battle
  // has to find its way from there to the result.
  for (Ref<BattleUnit> enemy : Battle().WaveBattle->EnemyBattleUnitList) enemy->SetCurrentHP(1);
  Battle().SetSpeed(2);
  Battle().SetSpecialAttackValue(100);
  EXPECT_TRUE(BattleVisit::FightToEnd(visit));
  EXPECT_TRUE(Battle().IsIn(Flow::RESULT));
  // The speed chosen before the special attack has to be the one that is saved, not one that held
  // while it played.
  EXPECT_EQ(CommonUtility::LoadData<BattleSettingSaveData>("BattleSettingSaveData")->Speed, 2);
}

TEST_F(BattleWorld, TheSpecialBossKeepsItsWoundsFromFightToFight) {
  Visit visit(Begin::Advanced);
  // Looks the row up anew at each call and gives something false while no raid has status 1. That
  // is why it can serve as loop condition and as a source of fresh health values.
  const auto raid = [] { return OwnRow<DB::UserSpecialRaid>([](auto& row) { return row.status == 1; }); };
  const std::string event = std::to_string(battleEvent);
  for (int tries = 0; !raid() && tries < 12; ++tries) {  // it shows up after one win in three
    visit.Ask("event_battle/encount_raid", {{"event_id", event}, {"quest_id", "441001"}});
    visit.Ask("battle/start", {{"quest_id", "441001"}, {"no", "1"}});
    visit.Ask("event_battle/result", {{"event_id", event}, {"challenge", "{}"}});
  }
  ASSERT_TRUE(raid());

  const int health = raid()->health;
  // The first fight begins at full health and the second 500 lower, while the maximum stays the
  // same in both. After them the row holds health - 500 and then health - 1000.
  for (int fight = 0; fight < 2; ++fight) {
    BattleVisit::Start(visit, specialBoss, battleEvent);
    BattleVisit::WaitFor(visit, Flow::START);
    const auto& enemies = Battle().WaveBattle->EnemyBattleUnitList;
    const Ref<BattleUnit> boss = *std::ranges::find_if(enemies, [](auto enemy) { return enemy->IsBoss; });
    EXPECT_EQ(boss->CurrentHP(), health - 500 * fight);
    EXPECT_EQ(boss->CurrentMaxHP, health);
    boss->HPChange(-500, BattleUnit::DamageType::NORMAL_DAMAGE, false);
    // Ends the fight with the boss still alive. The wound has to reach the server even so, and the
    // second round depends on it.
    Battle().OnBattleFinish(false, Flow::RESULT);
    visit.Wait(1);
    EXPECT_EQ(raid()->health, health - 500 * (fight + 1));
  }
}

TEST_F(BattleWorld, ABossOfTheFirstWaveIsNotAnnouncedBehindTheLoadingScreen) {
  Visit visit;
  bool announced = false;
  // The hook has to be in place before Enter, because the announcement could come during the waits
  // inside it.
  visit.whileWaiting = [&] {
    if (!visit.Sees("03Canvas/SpecialBoss")) return;
    announced = true;
    EXPECT_FALSE(*LoadingManager::inLoading);
  };
  BattleVisit::Enter(visit, specialBoss, battleEvent);
  BattleVisit::WaitFor(visit, Flow::MOVE);
  // Without this the test would also pass if the announcement never came, as the check in the hook
  // would not have run.
  EXPECT_TRUE(announced);
}

TEST_F(BattleWorld, AnEventBossHasTheLevelOfItsRaidWheneverTheQuestsWereBuilt) {
  Visit visit;
  constexpr std::int64_t hardBoss = 441003;
  // Asks the manager again at each call instead of keeping the quest, so that a level changed in
  // the rows in between can show.
  const auto level = [] {
    return QuestDataManager::instance().GetQuestData(hardBoss)->QuestInfo.WaveList[0].BattleUnitDataList[0].Level;
  };
  const int levelOfItsRows = level();
  ASSERT_GT(levelOfItsRows, 1);
  // Now a raid of this boss exists and the battle data is fetched again. The level must be the
  // same as before there was a raid.
  visit.Post("debug/raid", {{"quest_id", std::to_string(hardBoss)}});
  visit.Ask("battle/get");
  EXPECT_EQ(level(), levelOfItsRows);

  // The rows are changed in place and nothing is fetched or built afterwards, so the level has to
  // be taken from the raid when the quest is asked for.
  for (DB::UserRaid* raid : TableManager<DB::UserRaid>::GetList()) raid->level = 30;
  EXPECT_EQ(level(), 30);
}

TEST_F(BattleWorld, TheTutorialBuildsItsSecondBattleInTheSameScene) {
  Visit visit;
  // The flag lives in the shared manager, not in the scene, so it has to be set before the scene
  // is entered and is taken back by hand further down.
  QuestDataManager::instance().IsTutorial = true;
  BattleVisit::Enter(visit, QuestDataManager::TUTORIAL_QUEST_ID);
  EXPECT_TRUE(BattleVisit::FightToEnd(visit));

  // Order matters: the first battle's data goes, then the next quest is named, and then the
  // scene's own start is run again. There is no scene change that would clear anything in between.
  Battle().RemoveData();
  QuestDataManager::instance().CurrentStageInst = QuestDataManager::SORTIE_TUTORIAL_QUEST_ID;
  const Ref<BattleScene> scene = AppFw::SceneBase::Current<BattleScene>();
  scene->StartTask(scene->BattleSceneInit());
  BattleVisit::WaitFor(visit, Flow::BATTLE);
  EXPECT_TRUE(BattleVisit::FightToEnd(visit));
  // Waves count from 0, so the second battle ended in its second wave.
  EXPECT_EQ(Battle().CurrentWaveIndex, 1);

  QuestDataManager::instance().IsTutorial = false;
  AppSceneManager::ChangeScene("MenuTopScene");
  visit.WaitForScene("MenuTopScene");
  // Leaving must undo what the battle did to the world: time runs at normal speed again and the
  // tutorial's quest row is gone from the table.
  EXPECT_EQ(Clock::scale, 1);
  EXPECT_FALSE(TableManager<DB::Model::Quest>::Get(QuestDataManager::TUTORIAL_QUEST_ID));
}

TEST_F(BattleWorld, AnUnreadableSaveGivesTheBattleUpAndLeadsHome) {
  Visit visit;
  // The battle is begun by request alone. The server then has a running battle, but this test has
  // played nothing that could have written a save for it.
  visit.Ask("battle/start", {{"quest_id", std::to_string(firstShow)}, {"no", "1"}});
  QuestDataManager::instance().UseBattleSaveData = true;
  AppSceneManager::ChangeScene("BattleScene");
  visit.Tap("OkBtn");
  visit.WaitForScene("MyRoomScene");
  // Giving up has to clear both sides, the flag here and the quest in the server's row. Otherwise
  // the next start would try to take up the same battle again.
  EXPECT_FALSE(QuestDataManager::instance().UseBattleSaveData);
  EXPECT_EQ(OwnRows<DB::UserBattle>().at(0)->quest_id, 0);
}

TEST_F(BattleWorld, BattlesInARowLeaveNothingBehind) {
  Visit visit;
  const auto afterABattle = [&] {
    BattleVisit::Enter(visit, firstShow);
    BattleVisit::WaitFor(visit, Flow::BATTLE);
    visit.Wait(10);
    const Ref<BattleUnit> hero = Battle().WaveBattle->HeroBattleUnitList.at(0);
    AppSceneManager::ChangeScene("MenuTopScene");
    visit.WaitForScene("MenuTopScene");
    visit.Wait(1);
    // A Ref turns false once its object is destroyed, even while the Ref itself is still held. A
    // hero that still tests true here has outlived its scene.
    EXPECT_FALSE(hero);
    return FindAll<Component>(WithHidden).size();
  };
  // The first round sets the measure, so what a first battle loads for good is allowed. A
  // difference after the second round means that battles pile something up.
  const std::size_t components = afterABattle();
  EXPECT_EQ(afterABattle(), components);
}

TEST_F(BattleWorld, KisekiIsSharedToTheLastCoinAndAnEmptyDeckGetsTheFirstTeam) {
  Visit visit;
  // Ten enemies share each sum. 100 gives about 10 to each, while 3 cannot give everybody a coin,
  // so some must go without.
  for (const auto& [id, total] : {std::pair{990001, 100}, {990002, 3}}) {
    DB::QuestPrize prize;
    prize.id = id;
    prize.type = 2;
    prize.num = total;
    LocalRows::Add(prize);
    QuestData quest;
    quest.QuestInfo.WaveList.resize(3);  // the last one stays empty
    quest.QuestInfo.WaveList[0].BattleUnitDataList.resize(5);
    quest.QuestInfo.WaveList[1].BattleUnitDataList.resize(5);
    // The prize row has to be added first, since it is handed over here by its number as text.
    BattleSetup::SpreadDrops(quest, std::to_string(id));

    std::vector<int> amounts;
    int sum = 0;
    for (const BattleUnitData& enemy : BattleSetup::GetWaveEnemyList(quest.QuestInfo.WaveList))
      sum += amounts.emplace_back(enemy.DropItemInfo.empty() ? 0 : enemy.DropItemInfo[0].ItemNum);
    EXPECT_EQ(sum, total);
    // Integer division sets the bounds: for 100 the first enemy gets 10, give or take 1, and for 3
    // it gets exactly 0. The three coins therefore have to go to later enemies, and the sum above
    // shows that none is lost.
    EXPECT_NEAR(amounts[0], total / 10, total / 100);
  }

  std::vector<std::uint32_t> team;
  // A DeckData without any choice still has to yield five heroes. Vectors compare element by
  // element, so the order of the team counts too.
  for (const BattleUnitData& hero : BattleSetup::createHeroBattleUnitData(DeckData())) team.push_back(hero.HeroID);
  EXPECT_EQ(team, (std::vector<std::uint32_t>{205, 201, 203, 204, 202}));
}
