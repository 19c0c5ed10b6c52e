#pragma once
// The eight things that a fighter can be doing. BattleUnit's orders fill a state and switch to it.
#include "battle/sim/units/battle_unit_state_base.h"

// Stands and decides: a step that it still owes, its skill, or an attack when that is due.
class BattleUnitIdleState : public BattleUnitStateBase {
 public:
  FIELDS()
  void Enter() override;

 protected:
  void OnUpdate() override;

 private:
  bool takePendingStep();

  // Heroes on automatic and bosses: the battle stops for their skills. An attack that is due waits; its target may
  // be off the stage.
  bool offerSkillToBattle();

  // Ordinary enemies: the skill takes the place of an attack.
  bool useSkillInPlace();
};

// Walks straight to a goal. When it is interrupted, it owes the rest of the way.
class BattleUnitMoveState : public BattleUnitStateBase {
 public:
  FIELDS()
  MoveType Type = MoveType::TIME;
  float Value = 0;
  Vec3 Goal;

  void Enter() override;
  void Exit() override;

 protected:
  void OnUpdate() override;

 private:
  Vec3 startPos;
  float elapsedTime = 0, totalTime = 0;
};

// One attack: its damage is decided at the start and queued on the target, and lands part by part at the hit keys.
class BattleUnitAttackState : public BattleUnitStateBase {
 public:
  FIELDS()
  Ref<BattleUnit> AttackTargetUnit;
  float StartAttackTime = 0;                       // fraction of the motion
  BattleAnimType AnimType = BattleAnimType::NONE;  // NONE: one of the two, by chance

  void Enter() override;
  void Exit() override;

 protected:
  void OnUpdate() override;
  void onAnimKeyHitOccured() override;

 private:
  void prepareDamage();
  void dropRemainingHits();
  Task dropAfterFlights();

  int hitNum = 0;            // still to come
  int hit1GageGain = 0;      // for its skill gauge, at each hit
  Ref<BattleUnit> queuedOn;  // who holds their parts
  TaskHandle dropping;
};

// Its skill: every hit key runs all effects on all targets.
class BattleUnitSkillState : public BattleUnitStateBase {
 public:
  FIELDS()
  std::vector<Ref<BattleUnit>> AttackTargetUnitList;
  float StartAttackTime = 0;  // fraction of the motion

  void Enter() override;

  // Of the hit that is landing; 0 for one who was not aimed at.
  int GetDamageValue(Ref<BattleUnit> target) const;
  BattleUnit::DamageType GetDamageType(Ref<BattleUnit> target) const;

  bool IsLastHit() const { return hitNum == 0; }

 protected:
  void OnUpdate() override;
  void onAnimKeyHitOccured() override;

 private:
  void prepareDamage();

  // Both by the target's Id. The parts land from the last to the first.
  std::map<std::uint32_t, std::vector<int>> DamageDict;
  std::map<std::uint32_t, BattleUnit::DamageType> DamageTypeDic;
  int hitNum = 0;        // still to come
  float animLength = 0;  // seconds that are left
};

// Takes a hit and flinches; the last hit of a skill and the special attack throw it down.
class BattleUnitBeAttackedState : public BattleUnitStateBase {
 public:
  FIELDS()
  Ref<BattleUnit> AttackerUnit;
  BattleUtility::AttackType AttackType = BattleUtility::AttackType::ATTACK;

  void Enter() override;

 protected:
  void OnUpdate() override;

 private:
  bool isSkill = false;  // it has to get up afterwards
};

// Gets up again.
class BattleUnitStandState : public BattleUnitStateBase {
 public:
  FIELDS()
  void Enter() override;

 protected:
  void OnUpdate() override;
};

// Falls, leaves its drops, and fades away.
class BattleUnitDeadState : public BattleUnitStateBase {
 public:
  FIELDS()
  void Enter() override;
  void Exit() override;

 protected:
  void OnUpdate() override;

 private:
  static constexpr float DISAPEAR_TIME = .5f;
  void fade();
  void showBoneEffects(bool shown);

  float animLength = 1;                // seconds of its fall that are left
  float disapearTime = DISAPEAR_TIME;  // and of its fading
  bool isPlayAnimFin = false;
};

// Cheers.
class BattleUnitWinState : public BattleUnitStateBase {
 public:
  FIELDS()
  void Enter() override;
};
