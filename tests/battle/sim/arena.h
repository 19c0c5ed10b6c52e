#pragma once
#include <gtest/gtest.h>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "tools/battle_visit.h"
#include "tools/visit.h"

// A battle of made-up fighters with the world's figures, motions and effects, but no HUD or background. The arena
// answers where a HUD would, and writes down the news.
class Arena : public testing::Test {
 protected:
  using Flow = BattleFSM::BattleState;
  using Side = std::vector<BattleUnitData>;
  using Units = std::vector<Ref<BattleUnit>>;
  using DamageType = BattleUnit::DamageType;

  static constexpr std::int64_t showQuest = 119001;  // 90 seconds a wave; offers a continue

  Arena();
  ~Arena() override;

  // Both have 1000 hit points, attack 100, no defence, no element to speak of and no skill.
  static BattleUnitData Hero(int line = 1, int order = 0);
  static BattleUnitData Enemy(int line = 1);

  struct Effect {
    const char* name;
    const char* numbers;
  };

  // Makes a skill and returns its id. Its user gains 200 for an attack, and 60 when it is hit.
  std::uint32_t Skill(int motion, int targetType, const std::string& range, const std::vector<Effect>& effects = {});

  // Starts a battle, in place of the one before.
  void Begin(const Side& heroes, const std::vector<Side>& waves, std::int64_t quest = showQuest);

  // The same, and waits until they fight. Nobody attacks unless told to.
  void BeginQuietly(const Side& heroes, const std::vector<Side>& waves, std::int64_t quest = showQuest);

  void WaitFor(Flow state, double seconds = 30) { BattleVisit::WaitFor(visit, state, seconds); }

  // Frames until the unit is idle again.
  void Finish(Ref<BattleUnit> unit);

  static void Kill(Ref<BattleUnit> unit) { unit->HPChange(-unit->CurrentHP(), DamageType::NORMAL_DAMAGE, false); }

  Ref<BattleUnit> hero(std::size_t index = 0) const { return battle->WaveBattle->HeroBattleUnitList.at(index); }

  Ref<BattleUnit> enemy(std::size_t index = 0) const { return battle->WaveBattle->EnemyBattleUnitList.at(index); }

  int Heard(BattleOperation operation) const;

  Visit visit;
  Ref<BattleManager> battle;
  std::vector<BattleOperation> news;
  std::vector<std::string> course;  // the states, as seen once a frame
  int errorsExpected = 0;
  bool keepsBonuses = false;  // else the heroes fight with the bare values of their data

 private:
  void NoteState();
  void OnNews(BattleOperation operation);

  int errorsBefore = 0;
  std::uint32_t lastRow = 990000;
};
