// The fullest wave of the hardest show, with a special attack in it.
#include "battle/sim/battle_manager.h"
#include "bench.h"
#include "tools/battle_visit.h"

namespace {
constexpr std::int64_t kQuest = 118004;

void Time(Meter& meter) {
  meter.Enter({anyone, [&] { BattleVisit::Enter(meter, kQuest); }});
  const Ref<BattleManager> battle = BattleManager::instance();
  // At least one wave is struck down. The question comes after the move, so the wave reached when
  // no other follows is left standing for the measurement.
  do {
    BattleVisit::StrikeDown(meter, false);
    BattleVisit::WaitFor(meter, BattleFSM::BattleState::MOVE);
  } while (battle->HaveNextWave());
  BattleVisit::WaitFor(meter, BattleFSM::BattleState::BATTLE);

  battle->SpecialAttack();
  meter.Frames(20);
}

void TimeAgain(Meter& meter) {
  meter.EnterAgain([&] { BattleVisit::Enter(meter, kQuest); });
}

// Asking for "battle" also runs "battle-again", as names are matched up to a dash.
const TimedScene battle("battle", Begin::Advanced, Time);
const TimedScene again("battle-again", Begin::Advanced, TimeAgain);
}  // namespace
