#pragma once
#include <gtest/gtest.h>

#include "battle/sim/battle_manager.h"
#include "engine/core/log_watch.h"
#include "tools/battle_visit.h"
#include "tools/visit.h"

// The real battle scene with the world's fighters. A test ends without an error in the log, unless it expects some.
class OnStage : public testing::Test {
 protected:
  using Flow = BattleFSM::BattleState;
  using DamageType = BattleUnit::DamageType;

  static constexpr std::int64_t kFirstShow = 119001;
  static constexpr int kHealth = 100000;

  ~OnStage() override { EXPECT_EQ(Log::ErrorCount() - errorsBefore_, errorsExpected); }

  // Enters a quest and waits for the fight. Nobody attacks by itself, and a few blows fell nobody.
  void Begin(std::int64_t quest = kFirstShow) {
    BattleVisit::Enter(visit, quest);
    battle = BattleManager::instance();
    battle->SetSkillAuto(false);
    WaitFor(Flow::BATTLE);
    for (Ref<BattleUnit> unit : battle->WaveBattle->AllUnits()) {
      unit->IsShowDamageText = false;
      unit->CurrentMaxHP = kHealth;
      unit->SetCurrentHP(kHealth);
      unit->IsShowDamageText = true;
    }
    const auto keepQuiet = [this] {
      for (Ref<BattleUnit> unit : battle->WaveBattle->AllUnits()) unit->ElapsedAttackTime = 0;
    };
    battle->Every(0, 0, {battle, keepQuiet});
    visit.Wait(2);  // the two sides close their gap
  }

  void WaitFor(Flow state) { BattleVisit::WaitFor(visit, state); }

  Ref<BattleUnit> hero(std::size_t index = 0) const { return battle->WaveBattle->HeroBattleUnitList.at(index); }

  Ref<BattleUnit> enemy(std::size_t index = 0) const { return battle->WaveBattle->EnemyBattleUnitList.at(index); }

  Visit visit;
  Ref<BattleManager> battle;
  int errorsExpected = 0;

 private:
  int errorsBefore_ = Log::ErrorCount();
};
