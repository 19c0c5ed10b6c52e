// How the director closes the gap that the fallen leave between the two sides.
#include <algorithm>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"

namespace {
// In widths of a line.
constexpr float allowedGap = 1.5f;

bool IsOnTheMove(Ref<BattleUnit> unit) {
  return unit && unit->IsAlive() &&
         (unit->GetCurrentUnitState() == UnitState::MOVE || unit->NextUnitState.TargetState == UnitState::MOVE);
}
}  // namespace

void BattleManager::AddMoveRequestWhenDead(bool heroOrEnemy) {
  if (std::ranges::count(characterMoveRequestQueue, heroOrEnemy)) return;
  characterMoveRequestQueue.push_back(heroOrEnemy);
  if (!moveWorker.Running()) moveWorker = StartTask(doMoveRequest(), "doMoveRequest");
}

Task BattleManager::doMoveRequest() {
  while (!characterMoveRequestQueue.empty()) {
    const bool side = characterMoveRequestQueue.front();
    co_await waitForFinMove(WaveBattle->UnitsOf(!side));
    if (characterMoveRequestQueue.empty()) break;
    characterMoveRequestQueue.pop_front();

    const float step = getAdvanceStep(side);
    if (step == 0) continue;
    for (Ref<BattleUnit> unit : BattleUtility::GetAllAliveBattleUnits(side, *WaveBattle))
      unit->RecordNextCommand(UnitState::MOVE, side ? step : -step);
    co_await waitForFinMove(WaveBattle->UnitsOf(side));
  }
}

float BattleManager::getAdvanceStep(bool heroOrEnemy) const {
  using namespace BattleUtility;
  const auto heroes = FrontToBack(GetAllAliveBattleUnits(true, *WaveBattle));
  const auto enemies = FrontToBack(GetAllAliveBattleUnits(false, *WaveBattle));
  if (heroes.empty() || enemies.empty()) return 0;

  const Vec3 heroFront = heroes.front()->Position();
  const Vec3 enemyFront = enemies.front()->Position();
  const float allowed = GetConvoyDeltaX() * allowedGap;
  const float gap = GetDistanceAtRowOne(enemyFront, heroFront);
  if (gap <= allowed) return 0;

  // Those of the lines behind keep the distance that their line has.
  const int line = (heroOrEnemy ? heroes : enemies).front()->BattleUnitData.Convoy;
  if (line == 1) return enemyFront.x - allowed - heroFront.x;
  return std::max(0.f, gap - GetConvoyDeltaX() * float(line));
}

Task BattleManager::waitForFinMove(std::vector<Ref<BattleUnit>> battleUnitList) {
  do {
    co_await NextFrame();
  } while (std::ranges::any_of(battleUnitList, IsOnTheMove));
}
