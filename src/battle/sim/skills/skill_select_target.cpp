#include "battle/sim/skills/skill_select_target.h"

#include <algorithm>

#include "battle/sim/battle_utility.h"

namespace {
using Units = std::vector<Ref<BattleUnit>>;
using BattleUtility::FrontToBack;

// Equal keys keep their order.
template <class Key>
Units SortedBy(Units units, Key key) {
  std::ranges::stable_sort(units, {}, key);
  return units;
}

Units BackToFront(const Units& units) {
  return SortedBy(units, [](Ref<BattleUnit> unit) { return unit->Advance(); });
}

Units Reversed(Units units) {
  std::ranges::reverse(units);
  return units;
}

// Of its base maximum, whatever buffs have added.
float HpRatio(Ref<BattleUnit> unit) { return float(unit->CurrentHP()) / float(std::max(1, unit->BattleUnitData.HP)); }

// The first `count` living ones from that index on.
Units TakeLiving(const Units& order, std::int64_t from, std::int64_t count) {
  Units taken;
  for (std::int64_t i = from; i < std::ssize(order) && std::ssize(taken) < count; ++i)
    if (order[std::size_t(i)]->IsAlive()) taken.push_back(order[std::size_t(i)]);
  return taken;
}

Units TakeFromUser(const Units& order, Ref<BattleUnit> user, std::int64_t count) {
  return TakeLiving(order, std::ranges::find(order, user) - order.begin(), count);
}
}  // namespace

Units GetTarget(SkillSelectTarget selector, const WaveBattle& wave, Ref<BattleUnit> user,
                const std::string& targetRange, bool heroOrEnemy) {
  const Units& side = wave.UnitsOf(heroOrEnemy);
  const std::vector<std::int64_t> range = NumbersIn(targetRange);
  const std::int64_t r1 = range.size() > 0 ? range[0] : 0;
  const std::int64_t r2 = range.size() > 1 ? range[1] : 0;
  const std::int64_t firstIndex = std::max<std::int64_t>(1, r1) - 1;

  switch (selector) {
    case SkillSelectTarget::Forward: return TakeLiving(FrontToBack(side), 0, 1);
    case SkillSelectTarget::BackField: return TakeLiving(BackToFront(side), 0, 1);
    case SkillSelectTarget::FromForward: return TakeLiving(FrontToBack(side), firstIndex, r2);
    case SkillSelectTarget::FromBackField: return TakeLiving(Reversed(FrontToBack(side)), firstIndex, r2);
    case SkillSelectTarget::HpHigh: {
      const auto healthFirst = [](Ref<BattleUnit> unit) { return -HpRatio(unit); };
      return TakeLiving(SortedBy(heroOrEnemy ? side : FrontToBack(side), healthFirst), 0, r1);
    }
    case SkillSelectTarget::HpLow: return TakeLiving(SortedBy(side, HpRatio), 0, r1);
    case SkillSelectTarget::UseSkillForward: return TakeFromUser(BackToFront(side), user, r1);
    case SkillSelectTarget::UseSkillBackField: return TakeFromUser(Reversed(BackToFront(side)), user, r1);
    default: return TakeLiving(side, 0, std::ssize(side));
  }
}
