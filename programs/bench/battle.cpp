// The fullest wave of the hardest show, with a special attack in it.
#include "battle/sim/battle_manager.h"
#include "bench.h"
#include "tools/battle_visit.h"

namespace {
void Time(Meter& meter) {
  meter.Enter({anyone, [&] { BattleVisit::Enter(meter, 118004); }});
  const Ref<BattleManager> battle = BattleManager::instance();
  do {
    BattleVisit::StrikeDown(meter, false);
    BattleVisit::WaitFor(meter, BattleFSM::BattleState::MOVE);
  } while (battle->HaveNextWave());
  BattleVisit::WaitFor(meter, BattleFSM::BattleState::BATTLE);

  battle->SpecialAttack();
  meter.Frames(20);
}

const TimedScene battle("battle", Begin::Advanced, Time);
}  // namespace
