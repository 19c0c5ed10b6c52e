// From the first wave to the result.
#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "arena.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/own_rows.h"

using Course = Arena;
using Op = BattleOperation;

// Follows battles in the arena from the first wave to the result, with defeats, continues and a
// saved wave along the way. The tests force a turn by killing units, moving the clock or calling
// OnBattleFinish, let the states run on with WaitFor, and then read the units, the news and the
// course. Units are looked up anew after a change of wave, as the old enemies are gone while the
// heroes stay. The last test compares the hits of a seeded battle with a recorded file.
TEST_F(Course, WavesFollowEachOtherUntilTheLastBlowFallsInSlowMotion) {
  Begin({Hero(1, 20), Hero(1, 10), Hero(3)}, {{Enemy()}, {}, {Enemy(2), Enemy(2)}});
  battle->SetSpeed(2);
  WaitFor(Flow::START);
  // Within a line the lower order comes first: the hero with 10 gets index 0, the one with 20
  // index 1.
  EXPECT_EQ(std::tuple(hero(0)->ConvoyIndex, hero(1)->ConvoyIndex, hero(1)->ConvoyTotalNum), std::tuple(1, 0, 2));
  EXPECT_EQ(Vec2(hero(1)->Position()), Vec2(BattleUtility::GetBattleUnitBattlePosition(1, 0, 2, true)));
  EXPECT_GT(hero(1)->UnitGo->GetBelow<Figure>()->order, hero(0)->UnitGo->GetBelow<Figure>()->order);
  // One enemy, none and two: the empty wave adds nothing here, yet it still passes through BATTLE
  // in the course below.
  EXPECT_EQ(battle->GetTotalEnemyAliveNum(), 3);
  const Ref<BattleUnit> firstHero = hero(), firstEnemy = enemy();

  BattleVisit::StrikeDown(visit, false);
  visit.WaitFor("the third wave", {anyone, [this] { return battle->CurrentWaveIndex == 2; }});
  BattleVisit::StrikeDown(visit, false);
  EXPECT_EQ(hero(), firstHero);
  EXPECT_FALSE(firstEnemy);
  EXPECT_EQ(enemy(1)->ConvoyIndex, 1);
  EXPECT_TRUE(battle->Win);

  int slowFrames = 0;
  // Frames of one fixed length make the count exact; the loop ends with the first frame at another
  // scale.
  for (; Clock::scale == .1f; ++slowFrames) Loop::Step(.2);
  EXPECT_EQ(slowFrames, 176);
  WaitFor(Flow::RESULT, 2.1);
  // Later waves pass through DIALOGUE within one frame.
  EXPECT_EQ(fmt::to_string(fmt::join(course, " ")),
            "IDLE MOVE DIALOGUE START BATTLE IDLE MOVE BATTLE IDLE MOVE BATTLE FINISH RESULT");
  EXPECT_EQ(std::tuple(Heard(Op::BATTLE_START), Heard(Op::WAVE_CHANGE_END), Heard(Op::BATTLE_RESULT)),
            std::tuple(1, 2, 1));
  // What is saved is the chosen speed of 2, not the scale of the slow motion.
  EXPECT_EQ(CommonUtility::LoadData<BattleSettingSaveData>("BattleSettingSaveData")->Speed, 2);
}

TEST_F(Course, TimeRunsOutAndAContinuePutsEverybodyBackOnTheirFeet) {
  BeginQuietly({Hero(), Hero(2)}, {{Enemy(1), Enemy(2)}});
  // One falls on each side, so neither is beaten and the clock has to end the fight.
  Kill(enemy(0));
  Kill(hero(0));
  battle->SetSpeed(2);
  // Of 90 seconds 5.5 are left, which speed 2 runs through in 2.75, within the 2.8 allowed. The
  // seconds 85 to 90 are reached on the way, hence six changes.
  battle->BattleElapsedTime = 84.5f;
  news.clear();
  WaitFor(Flow::FINISH, 2.8);
  EXPECT_FALSE(battle->Win);
  EXPECT_EQ(Heard(Op::BATTLE_TIME_CHANGED), 6);
  // FINISH has to hold however long the player thinks about the continue.
  visit.Wait(5);
  EXPECT_EQ(Heard(Op::BATTLE_FAILURE), 1);
  EXPECT_TRUE(battle->IsIn(Flow::FINISH));

  battle->RestartBattle();
  EXPECT_EQ(battle->WaveBattle->HeroAliveNum, 2);
  EXPECT_EQ(std::tuple(hero()->IsAlive(), hero()->UnitGo->Active(), hero()->CurrentHP(), hero()->CurrentSkillValue()),
            std::tuple(true, true, hero()->CurrentMaxHP, 1000));
  EXPECT_FALSE(hero()->UnitGo->GetBelow<Figure>()->replacement);
  // The hero comes back shifted from his place, and the fight is on again within 1.1 seconds.
  EXPECT_FLOAT_EQ(hero()->Position().x, hero()->BattlePosition().x + BattleUtility::GetConvoyDeltaX());
  WaitFor(Flow::BATTLE, 1.1);
  EXPECT_LT(battle->BattleElapsedTime, .1);
}

TEST_F(Course, AfterAContinueTheEnemiesOweNoStep) {
  BeginQuietly({Hero()}, {{Enemy(), Enemy(2)}});
  enemy(0)->Attack(hero());
  // One enemy has a step noted for later and the other is in the middle of one; a continue that
  // kept either would leave them off their places.
  enemy(0)->RecordNextCommand(UnitState::MOVE, -2);
  enemy(1)->Move(MoveType::TIME, 5, hero()->Position());
  Kill(hero());
  visit.Wait(2);

  battle->RestartBattle();
  WaitFor(Flow::BATTLE);
  visit.Wait(1);
  for (Ref<BattleUnit> unit : {enemy(0), enemy(1)}) EXPECT_EQ(unit->Position().x, unit->BattlePosition().x);
}

TEST_F(Course, AClearedWaveIsWonWhateverStillFliesAndHoweverLittleTimeWasLeft) {
  BeginQuietly({Hero()}, {{Enemy()}, {Enemy()}});
  for (const bool hasNext : {true, false}) {
    battle->BattleElapsedTime = battle->BattleLimitTime() - .1f;
    // The enemy falls first and the hero in the same frame, with a tenth of a second left: neither
    // his death nor the clock may turn the win into a defeat.
    Kill(enemy());
    Kill(hero());
    EXPECT_EQ(battle->HaveNextWave(), hasNext);
    WaitFor(hasNext ? Flow::MOVE : Flow::FINISH);
    if (hasNext) WaitFor(Flow::BATTLE);
  }
  EXPECT_TRUE(battle->Win);
}

TEST_F(Course, ADefeatBetweenTwoWavesStaysADefeatAndItsContinueGoesOn) {
  BeginQuietly({Hero()}, {{Enemy()}, {Enemy()}});
  Kill(enemy());
  // This is heard while the index is still 0, so the defeat falls between the two waves.
  visit.WaitFor("the walk", {anyone, [this] { return Heard(Op::WAVE_CHANGE_END) > 0; }});
  battle->OnBattleFinish(false, Flow::FINISH);
  // Time enough for a walk that was not called off to pull the battle out of FINISH.
  visit.Wait(3);
  EXPECT_TRUE(battle->IsIn(Flow::FINISH));
  EXPECT_EQ(battle->CurrentWaveIndex, 0);

  battle->RestartBattle();
  WaitFor(Flow::MOVE);
  EXPECT_EQ(battle->CurrentWaveIndex, 1);
}

TEST_F(Course, ASavedWaveComesBackWithoutItsPreparationBuffs) {
  BeginQuietly({Hero()}, {{Enemy()}});
  const auto saved = [](BattleUnitData data, int hp, std::vector<BattleUnitBuffData> buffs = {}) {
    return BattleUnitSaveData{data, hp, 300, -1000, buffs};
  };
  // If it were restored, the attack would be 170; only the 20 of cheer may count, which gives 120.
  const BattleUnitBuffData link{.type = int(BuffType::ATK), .totalTime = -1, .amount = 50, .isPreparationBuff = true};
  // 9 of its 10 seconds are gone, so it runs out within the 1.1 waited below.
  const BattleUnitBuffData cheer{.type = int(BuffType::ATK), .elapsedTime = 9, .totalTime = 10, .amount = 20};
  const BattleUnitBuffData regene{.type = int(BuffType::HP_REGENE), .totalTime = 10, .amount = 100, .interval = 1};
  const TaskHandle building = battle->StartTask(battle->WaveBattle->InitializeWave(
      {saved(Hero(), 400, {link, cheer})}, {saved(Enemy(), 0), saved(Enemy(), 100, {regene})}));
  visit.WaitFor("the wave", {anyone, [building] { return !building.Running(); }});

  EXPECT_EQ(std::tuple(hero()->CurrentHP(), hero()->CurrentSkillValue()), std::tuple(400, 300));
  EXPECT_FLOAT_EQ(hero()->CurrentAttack, 120);
  // Saved with no hit points, the first enemy keeps its place in the list but counts as fallen.
  EXPECT_EQ(battle->WaveBattle->EnemyAliveNum, 1);
  EXPECT_FALSE(enemy(0)->UnitGo->Active());
  visit.Wait(1.1);
  EXPECT_FLOAT_EQ(hero()->CurrentAttack, 100);
  EXPECT_NEAR(enemy(1)->CurrentHP(), 400, 31);  // nobody knows who gave it: by its own attack
}

TEST_F(Course, ADefeatReachesTheServerAlthoughTheSceneIsLeftAtOnce) {
  visit.Ask("battle/start", {{"quest_id", std::to_string(showQuest)}, {"no", "1"}});
  BeginQuietly({Hero()}, {{Enemy()}});
  // A request that is slow to be answered holds up the queue, so the state and the scene are left
  // while the report still waits.
  visit.Post("demo/fail", {{"path", "deck/get"}, {"wait", "300"}});
  APIManager::Instance().StartTask(APIManager::Get("deck/get"));  // the report has to queue up
  battle->OnBattleFinish(false, Flow::RESULT);
  DestroyNow(battle->BattleFSM->CurrentState()->GetObject());
  AppSceneManager::ChangeScene("FriendScene");
  // The row loses its quest when the report arrives, which shows that the report outlived the
  // state and the scene it came from.
  visit.WaitFor("the report", [] { return OwnRows<DB::UserBattle>().at(0)->quest_id == 0; }, 120);
}

// RECORD=1 writes the file anew, after a change of the rules that is meant.
TEST_F(Course, TheRecordedBattleIsFoughtAgainHitForHit) {
  const std::string file = "tests/battle/sim/recorded_battle.txt";
  Side heroes{Hero(1), Hero(2), Hero(3)}, first{Enemy(1), Enemy(1), Enemy(3)}, second{Enemy(1), Enemy(2)};
  heroes[0].SkillID = Skill(
      1, 4, "[1,2]", {{"Attack", R"({"amount":180,"elem":2})"}, {"Debuff", R"({"type":1,"time":6,"amount":25})"}});
  heroes[1].SkillID =
      Skill(2, 7, "[2]", {{"Recover", R"({"amount":20})"}, {"Buff", R"({"type":2,"time":8,"amount":40})"}});
  heroes[2].SkillID = Skill(2, 2, "", {{"Regeneration", R"({"amount":5,"time":7,"interval":2})"}});
  for (std::uint8_t element = 2; BattleUnitData & hero : heroes) {
    hero.Property = element++;
    hero.Defense = 33;
    // Chances that are neither 0 nor 1 make the hits depend on the random numbers, so the record
    // covers their order too.
    hero.AGL = hero.CriticalHit = .15f;
  }
  for (Side* wave : {&first, &second}) {
    for (BattleUnitData& enemy : *wave) {
      enemy.Attack = 41.5f;
      enemy.Defense = 12;
      enemy.Property = 4;
      enemy.SkillID = Skill(1, 1, "", {{"Attack", R"({"amount":90,"elem":3})"}});
    }
  }
  second[1].IsBoss = true;
  second[1].HP = 2500;

  std::string hits;
  const auto write = [&](Op operation, Ref<BattleUnit> unit, const BattlePayload& payload) {
    // Units of both sides come with this event, whatever its name says. Changes that show no
    // number, or amount to zero, are left out.
    if (operation != Op::HERO_HP_CHANGED || !payload.showDamageText || unit->DamageValue == 0) return;
    hits += fmt::format("wave {} {} {} {:+} {}{} leaves {}\n", battle->CurrentWaveIndex + 1,
                        unit->HeroOrEnemy ? "hero" : "enemy", unit->PositionIndex, unit->DamageValue,
                        ToText(unit->DamageTypeValue), unit->IsCritial ? " critical" : "", unit->CurrentHP());
  };
  // Registered before Begin, whose RemoveData leaves callbacks in place, so that the record has
  // the battle from its first hit.
  battle->RegisterBattleCallback({anyone, write});
  // Seeded right before Begin: one draw more or fewer can shift the hits that come after it.
  Random::Seed(2024);
  Begin(heroes, {first, second});
  EXPECT_TRUE(BattleVisit::FightToEnd(visit));

  // Written before it is compared, so a recording run passes. Without a file the comparison is
  // with an empty text and fails once there is a hit.
  if (std::getenv("RECORD")) WriteFile(file, hits);
  EXPECT_EQ(hits, ReadFile(file).value_or(""));
}
