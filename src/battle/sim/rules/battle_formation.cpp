// Who stands where. The field is a slanted grid of five rows: heroes on the left, enemies on the right, each side in
// three lines of three columns.
#include <algorithm>
#include <cmath>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"

namespace BattleUtility {
namespace {
constexpr Vec3 battleCornerLeftDown{142.65f, 18.69f, 0};
constexpr Vec2 battleUnitOffset{143.24f - 142.65f, 18.97f - 18.69f};  // one column, one row
constexpr float battleUnitXOffsetPerYAxis = 142.65f - 142.28f;        // each row lies this much further left
constexpr int BLOCK_PER_CONVOY = 3;
constexpr float OFFSET_BETWEEN_HERO_AND_ENEMY = .65f;
constexpr float BATTLE_PREPARE_OFFSET_X = 10;
constexpr int lines = 3, unitsPerLine = 5;

struct Block {
  int back = 0;  // columns away from the other side
  int row = 0;   // from the bottom
};

// By line, by the number of units in it, by place.
using Formation = Block[lines][unitsPerLine][unitsPerLine];

// clang-format off
constexpr Formation heroConvyList = {
    {{{0, 2}},
     {{0, 0}, {1, 2}},
     {{0, 0}, {1, 2}, {2, 4}},
     {{0, 0}, {0, 3}, {2, 1}, {2, 4}},
     {{0, 0}, {0, 2}, {2, 1}, {2, 3}, {3, 4}}},
    {{{0, 0}},
     {{0, 0}, {1, 2}},
     {{0, 0}, {1, 2}, {2, 4}},
     {{0, 0}, {0, 3}, {2, 1}, {2, 4}},
     {{0, 0}, {0, 2}, {2, 1}, {2, 3}, {3, 4}}},
    {{{0, 0}},
     {{0, 0}, {1, 2}},
     {{0, 0}, {1, 2}, {1, 4}},
     {{-1, 0}, {-1, 2}, {1, 1}, {1, 3}},
     {{-1, 0}, {-1, 2}, {-1, 4}, {1, 1}, {1, 3}}}};

constexpr Formation enemyConvyList = {
    {{{1, 2}},
     {{1, 0}, {2, 2}},
     {{1, 0}, {2, 2}, {3, 4}},
     {{1, 0}, {1, 4}, {2, 2}, {3, 4}},
     {{1, 0}, {1, 2}, {1, 4}, {3, 1}, {3, 4}}},
    {{{0, 0}},
     {{0, 0}, {1, 2}},
     {{0, 0}, {1, 2}, {2, 4}},
     {{0, 0}, {0, 4}, {1, 2}, {2, 4}},
     {{0, 0}, {0, 2}, {0, 4}, {2, 1}, {2, 4}}},
    {{{0, 0}},
     {{0, 0}, {1, 2}},
     {{0, 0}, {1, 2}, {1, 4}},
     {{-1, 0}, {-1, 2}, {1, 1}, {1, 3}},
     {{-1, 0}, {-1, 2}, {-1, 4}, {1, 1}, {1, 3}}}};
// clang-format on

// Whoever does not fit the formation shares its nearest place.
Block BlockOf(int line, int place, int unitsInLine, bool heroOrEnemy) {
  line = std::clamp(line, 1, lines);
  unitsInLine = std::clamp(unitsInLine, 1, unitsPerLine);
  place = std::clamp(place, 0, unitsInLine - 1);
  return (heroOrEnemy ? heroConvyList : enemyConvyList)[line - 1][unitsInLine - 1][place];
}

float WithoutSlant(Vec3 position) {
  const float row = std::floor(std::max(0.f, position.y - battleCornerLeftDown.y) / battleUnitOffset.y);
  return position.x + battleUnitXOffsetPerYAxis * row;
}
}  // namespace

Vec3 GetBattleUnitBattlePosition(int line, int place, int unitsInLine, bool heroOrEnemy) {
  const Block block = BlockOf(line, place, unitsInLine, heroOrEnemy);
  line = std::clamp(line, 1, lines);
  const int column = heroOrEnemy ? BLOCK_PER_CONVOY * (lines - line) + 2 - block.back
                                 : BLOCK_PER_CONVOY * (lines + line - 1) + block.back;
  const float shift = heroOrEnemy ? 0 : OFFSET_BETWEEN_HERO_AND_ENEMY;
  const float x = shift + battleUnitOffset.x * float(column) - battleUnitXOffsetPerYAxis * float(block.row);
  return battleCornerLeftDown + Vec3{x, battleUnitOffset.y * float(block.row), 0};
}

Vec2 GetStepAside(int line, int place, int unitsInLine, bool heroOrEnemy) {
  constexpr int hiddenRow = 2;  // right behind the heads of the lowest row
  if (place == 0 || BlockOf(line, place, unitsInLine, heroOrEnemy).row != hiddenRow) return {};
  return {heroOrEnemy ? .32f : .7f, .2f};
}

Vec3 GetBattleUnitPosition(int line, int place, int unitsInLine, bool heroOrEnemy) {
  Vec3 position = GetBattleUnitBattlePosition(line, place, unitsInLine, heroOrEnemy);
  position.x += heroOrEnemy ? -BATTLE_PREPARE_OFFSET_X : BATTLE_PREPARE_OFFSET_X;
  return position;
}

float GetConvoyDeltaX() { return BLOCK_PER_CONVOY * battleUnitOffset.x; }

float GetDistanceAtRowOne(Vec3 a, Vec3 b) { return std::abs(WithoutSlant(a) - WithoutSlant(b)); }

std::vector<Ref<BattleUnit>> FrontToBack(std::vector<Ref<BattleUnit>> units) {
  std::ranges::stable_sort(units, {}, [](Ref<BattleUnit> unit) { return -unit->Advance(); });
  return units;
}

Ref<BattleUnit> GetAttackTargetUnit(Ref<BattleUnit> attacker, const WaveBattle& wave) {
  const bool otherSide = !attacker->HeroOrEnemy;
  if (wave.AliveNumOf(otherSide) < 1) return {};
  for (Ref<BattleUnit> unit : FrontToBack(wave.UnitsOf(otherSide)))
    if (unit->GetCurrentUnitState() != UnitState::DEAD && unit->CurrentHP() + unit->PrepareToDamageValue >= 1)
      return unit;
  return {};
}

std::vector<Ref<BattleUnit>> GetAllAliveBattleUnits(bool heroOrEnemy, const WaveBattle& wave) {
  std::vector<Ref<BattleUnit>> living = wave.UnitsOf(heroOrEnemy);
  std::erase_if(living, [](Ref<BattleUnit> unit) { return !unit->IsAlive(); });
  return living;
}

int GetFrontConvoy(const std::vector<Ref<BattleUnit>>& units) {
  int front = NO_CONVOY;
  for (Ref<BattleUnit> unit : units)
    if (unit->IsAlive()) front = std::min<int>(front, unit->BattleUnitData.Convoy);
  return front;
}

bool IsFinMove(bool heroOrEnemy) {
  return std::ranges::none_of(BattleManager::instance()->WaveBattle->UnitsOf(heroOrEnemy), [](Ref<BattleUnit> unit) {
    return unit->IsAlive() && unit->GetCurrentUnitState() == UnitState::MOVE;
  });
}

void TowardToBattleUnit() {
  const Ref<BattleManager> battle = BattleManager::instance();
  const WaveBattle& wave = *battle->WaveBattle;
  battle->AddMoveRequestWhenDead(GetFrontConvoy(wave.HeroBattleUnitList) <= GetFrontConvoy(wave.EnemyBattleUnitList));
}

float GetFlyTypeAttackArriveTime(Vec3 from, Vec3 to, float speed) { return std::abs(to.x - from.x) / speed; }

float GetFlyTypeAttackSpeed(Vec3 from, Vec3 to, float seconds) { return std::abs(to.x - from.x) / seconds; }
}  // namespace BattleUtility
