#pragma once
#include "battle/sim/traps/distress_trap_utility.h"

class BattleUnit;

// A running trap: every so many seconds of fighting it warns, and strikes a moment later. A strike that has been
// announced happens even when the wave has changed meanwhile.
class QuestTrapEffect : public Counted {
 public:
  static constexpr float TRAP_OCCUR_DELAY_TIME = 1.5f;

  explicit QuestTrapEffect(const DB::QuestTrap& row) : questTrap(row) {}

  // Once a frame of the fight.
  void Update();

 protected:
  virtual const QuestTrapBase& getQuestTrapBase() const = 0;
  virtual void onTrapOccur(Ref<BattleUnit> target) const = 0;

 private:
  static Task delayTrapOccur(Shared<QuestTrapEffect> trap);

  // The living fighters of the sides that it aims at, heroes first.
  std::vector<Ref<BattleUnit>> targets() const;

  const DB::QuestTrap& questTrap;
  float elapsedTime = 0;
  bool canAddTime = true;  // not between warning and strike
};

// The trap of the present wave.
class DistressTrapSystem : public Entity {
 public:
  // No trap for an id without a row, or a row that cannot be read.
  void SetQuestTrapEffect(std::int64_t trap);

  // Once a frame of the fight.
  void Update();

 private:
  Shared<QuestTrapEffect> questTrapEffect;
};
