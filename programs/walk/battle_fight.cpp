// The fight itself in motion: walking in, blows, a fall, the advance, the next wave, the last blow, a defeat.
#include "battle/sim/battle_manager.h"
#include "tools/battle_visit.h"
#include "walk.h"

namespace {
using Flow = BattleFSM::BattleState;

// Follows two battles in motion on one new account, a victory and then a defeat. Each strip is
// preceded by a wait for a state of the battle or of a fighter, so that it starts at the right
// moment however the fight goes. Battle() follows the manager's pointer unchecked, so it may be
// used only once a battle has been started.
BattleManager& Battle() { return *BattleManager::instance(); }

// Pass true for the heroes and false for the enemies. The units are fetched anew at each check, so
// a change of wave does no harm.
void WaitForUnit(Walk& walk, bool heroOrEnemy, UnitState state) {
  const auto anyIs = [heroOrEnemy, state] {
    for (Ref<BattleUnit> unit : Battle().WaveBattle->UnitsOf(heroOrEnemy))
      if (unit->GetCurrentUnitState() == state) return true;
    return false;
  };
  walk.WaitFor(std::string("a fighter in ") + ToText(state), {anyone, anyIs}, 90);
}

void Win(Walk& walk) {
  BattleVisit::Start(walk, 119001);
  walk.Strip("Arrival", 6, .3);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  walk.Save("Ready");
  WaitForUnit(walk, true, UnitState::ATTACK);
  walk.Strip("Blows", 12, .1);
  WaitForUnit(walk, false, UnitState::DEAD);
  walk.Strip("Fall", 9, .3);
  const Answer<> leaving;
  const auto listen = [done = Callback<void()>(leaving)](BattleOperation operation, auto, const BattlePayload&) {
    if (operation == BattleOperation::WAVE_CHANGE_END) done();
  };
  // The listener must be in place before the wave changes, as it hears only what is sent
  // afterwards. It and the wait below share the answer: one gives it, the other asks whether it
  // was given.
  Battle().RegisterBattleCallback({anyone, listen});
  walk.WaitFor("the wave's end", {anyone, [leaving] { return leaving.Given(); }}, 90);
  walk.Strip("NextWave", 12, .13);
  BattleVisit::FightToEnd(walk);
  walk.Strip("LastBlow", 9, .6);
  BattleVisit::WaitFor(walk, Flow::RESULT);
}

void Lose(Walk& walk) {
  BattleVisit::Enter(walk, 119004);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  walk.Save("Outmatched");
  BattleVisit::FightToEnd(walk);
  walk.Strip("Defeat", 6, .4);
}

void Play(Walk& walk) {
  Win(walk);
  Lose(walk);
}

const Chapter battleFight("battle-fight", Begin::New, Play);
}  // namespace
