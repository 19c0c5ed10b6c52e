#pragma once
#include "battle/sim/wave_battle.h"

// Whom a skill reaches on its side: DB::Skill::target_type. r1 and r2 are the numbers of its target_range.
enum class SkillSelectTarget {
  AllUnits = 1,       // also for a number that is none of these
  Forward,            // the one in front
  BackField,          // the one at the back
  FromForward,        // r2 of them, from the r1-th place from the front on; the fallen keep their places
  FromBackField,      // the same from the back
  HpHigh,             // the r1 healthiest
  HpLow,              // the r1 most hurt
  UseSkillForward,    // r1 of them, from the user toward the front
  UseSkillBackField,  // and toward the back
};

// Living ones only; nobody when the range lacks a number that is needed.
std::vector<Ref<BattleUnit>> GetTarget(SkillSelectTarget selector, const WaveBattle& wave, Ref<BattleUnit> user,
                                       const std::string& targetRange, bool heroOrEnemy);
