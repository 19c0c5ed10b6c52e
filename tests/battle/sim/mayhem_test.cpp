// Whole battles of the world under a restless player, with a watch on what must hold in every frame.
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <algorithm>
#include <random>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/skills/skill_manager.h"
#include "engine/core/log_watch.h"
#include "tools/battle_visit.h"
#include "tools/visit.h"

namespace {
using Flow = BattleFSM::BattleState;

BattleManager& Battle() { return *BattleManager::instance(); }

// Changes the speed, fills gauges, calls skills and the special attack and fells fighters, whenever it pleases.
class RestlessPlayer {
 public:
  // The player has dice of its own, so its draws do not shift those that the battle takes from
  // Random.
  explicit RestlessPlayer(unsigned seed) : dice(seed) {}

  void Act() {
    BattleManager& battle = Battle();
    const WaveBattle& wave = *battle.WaveBattle;
    if (!battle.IsIn(Flow::BATTLE) || !wave.IsInit) return;
    const auto all = wave.AllUnits();
    // The list must not be empty, as a remainder by zero is undefined. It may hold the fallen,
    // hence the question for IsAlive before a unit is felled.
    const Ref<BattleUnit> unit = all[dice() % all.size()];
    // Gives 1, 1.5 or 2.
    if (OnceIn(100)) battle.SetSpeed(1 + float(dice() % 3) / 2);
    if (OnceIn(200)) battle.SetSkillAuto(!battle.SkillAuto());
    if (OnceIn(60)) unit->SetCurrentSkillValue(BattleUnit::MAX_SKILL_VALUE);
    if (OnceIn(150) && unit->IsAlive())
      unit->HPChange(-unit->CurrentHP(), BattleUnit::DamageType::NORMAL_DAMAGE, false);
    else if (OnceIn(30) && unit->HeroOrEnemy)
      CallSkill(unit);
    else if (OnceIn(600))
      battle.SpecialAttack();
  }

 private:
  // Each call uses up a draw, also when the answer is no.
  bool OnceIn(unsigned frames) { return dice() % frames == 0; }

  static void CallSkill(Ref<BattleUnit> hero) {
    if (hero->CanUseSkill() && !SkillManager::instance().GetTargetBattleUnit(hero).empty()) Battle().UseSkill(hero);
  }

  std::mt19937 dice;
};

// What is wrong with the field in this frame of the fight; "" for nothing.
std::string FaultOfField() {
  const WaveBattle& wave = *Battle().WaveBattle;
  const auto heroes = BattleUtility::FrontToBack(BattleUtility::GetAllAliveBattleUnits(true, wave));
  const auto enemies = BattleUtility::FrontToBack(BattleUtility::GetAllAliveBattleUnits(false, wave));
  // The wave keeps its own counts of the living; here they are compared with a fresh count of each
  // side.
  if (std::ssize(heroes) != wave.HeroAliveNum || std::ssize(enemies) != wave.EnemyAliveNum) return "miscounted";
  // Heroes stand at the lower x. The lists begin with the front fighter, so the two first ones are
  // the pair to compare.
  if (!heroes.empty() && !enemies.empty() && heroes[0]->Position().x >= enemies[0]->Position().x)
    return "the sides stand in each other";
  for (Ref<BattleUnit> unit : wave.AllUnits()) {
    if (unit->IsAlive() && !unit->UnitGo->Active()) return "a fighter is unseen";
    if (unit->CurrentHP() < 1 && unit->GetCurrentUnitState() != UnitState::DEAD) return "a fighter does not fall";
    if (unit->PrepareToDamageValue > 0) return "a blow would heal";
  }
  if (Camera::Main()->GetObject().Parent()) return "the camera is held";
  if (!Battle().BackGroundGo->Active()) return "no background";
  return "";
}

void FightRestlessly(Visit& visit, std::int64_t quest, unsigned seed) {
  SCOPED_TRACE(fmt::format("quest {}, seed {}", quest, seed));
  BattleVisit::Enter(visit, quest);
  // Seeded after the entry, so that draws made on the way into the battle do not change the fight.
  Random::Seed(seed);
  std::string fault;
  // Covers what FaultOfField cannot see: that one looks between frames and only during BATTLE,
  // while this one hears of the blow as it lands during SKILL.
  const auto watchBlows = [&fault](BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload) {
    const bool isBlow =
        operation == BattleOperation::HERO_HP_CHANGED && payload.showDamageText && unit->DamageValue < 0;
    if (isBlow && Battle().IsIn(Flow::SKILL) && !unit->UnitGo->Active()) fault = "a blow lands off the stage";
  };
  const BattleManager::Listener watch{anyone, watchBlows};
  Battle().RegisterBattleCallback(watch);

  RestlessPlayer player(seed);
  // Two defeats are bought off, taking this from 2 to 1 to 0. A defeat that finds it at 0 brings
  // no restart and ends the wait.
  int continues = 2;
  const auto play = [&] {
    if (Battle().IsGameFin() && !Battle().Win && continues-- > 0) {
      visit.Wait(2);  // as long as a player takes to pay
      Battle().RestartBattle();
    }
    // Comes before the player's move, so that the field is judged as the battle left it. The first
    // fault is kept.
    if (fault.empty() && Battle().IsIn(Flow::BATTLE)) fault = FaultOfField();
    player.Act();
    // Asked after the move, which may have felled the last enemy. The fight then ends here,
    // without waiting for the result.
    const bool isWon =
        Battle().IsIn(Flow::BATTLE) && !Battle().HaveNextWave() && Battle().WaveBattle->EnemyAliveNum < 1;
    return !fault.empty() || isWon || (Battle().IsGameFin() && (Battle().Win || continues <= 0));
  };
  visit.WaitFor("the end of the battle", {anyone, play}, 900);
  EXPECT_EQ(fault, "");
  // The listener writes to the local fault, so it must be gone before this function returns.
  Battle().UnRegisterBattleCallback(watch);
}
}  // namespace

TEST(Mayhem, TheFieldStaysInOrder) {
  Visit visit(Begin::Rich);
  const int errorsBefore = Log::ErrorCount();
  unsigned seed = 0;
  // The seeds are 1 to 4, one to a quest. All four fights share one visit, so each starts from
  // what the one before has left.
  for (std::int64_t quest : {119002, 119003, 225001, 123003}) FightRestlessly(visit, quest, ++seed);
  EXPECT_EQ(Log::ErrorCount(), errorsBefore);
}
