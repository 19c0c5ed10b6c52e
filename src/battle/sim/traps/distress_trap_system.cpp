#include "battle/sim/traps/distress_trap_system.h"

#include "app/task_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "net/table_manager.h"

using DistressTrapUtility::TrapKind;

namespace {
// A trap with the numbers of its kind.
template <class Numbers>
class TrapWith : public QuestTrapEffect {
 public:
  TrapWith(const DB::QuestTrap& row, const Numbers& numbers) : QuestTrapEffect(row), trap(numbers) {}

 protected:
  const QuestTrapBase& getQuestTrapBase() const override { return trap; }

  Numbers trap;
};

// Takes hit points.
class DamageTrapEffect : public TrapWith<QuestTrapBase> {
  using TrapWith::TrapWith;

  void onTrapOccur(Ref<BattleUnit> target) const override {
    target->HPChange(-trap.amount, BattleUnit::DamageType::NORMAL_DAMAGE, false);
    target->BeAttacked({}, BattleUtility::AttackType::DISTRESS_TRAP);
    BattleUtility::LoadAndAttachEffect(BattleUtility::TRAP_HIT_EFFECT, target, 5, 0);
  }
};

// Gives hit points back.
class RecoverTrapEffect : public TrapWith<QuestTrapBase> {
  using TrapWith::TrapWith;

  void onTrapOccur(Ref<BattleUnit> target) const override {
    target->HPChange(trap.amount, BattleUnit::DamageType::RECOVER, false);
    BattleUtility::PlayBuffEffect(target, BuffType::HP_RECOVER, true);
  }
};

// Raises or lowers attack or defence for a while.
class BuffDebuffTrapEffect : public TrapWith<BuffDebuffQuestTrap> {
  using TrapWith::TrapWith;

  void onTrapOccur(Ref<BattleUnit> target) const override {
    const auto type = BuffType(trap.effect_type);
    const int amount = trap.buff_type == BuffDebuffQuestTrap::RAISES ? trap.rate : -trap.rate;
    target->AddBuff(BattleUnitBuffFactory::GetOrCreateBattleUintBuffBase(type, target, target, amount,
                                                                         float(trap.effect_sec), 0, false));
    BattleUtility::PlayBuffEffect(target, type, amount > 0);
  }
};

Shared<QuestTrapEffect> MakeTrap(const DB::QuestTrap& row) {
  const std::optional<TrapKind> kind = DistressTrapUtility::GetEffectType(row);
  const auto numbers = DistressTrapUtility::GetDistressTrapParameter<BuffDebuffQuestTrap>(row);
  if (!kind || !numbers) return {};
  if (kind == TrapKind::Damage) return new DamageTrapEffect(row, *numbers);
  if (kind == TrapKind::Recover) return new RecoverTrapEffect(row, *numbers);
  return new BuffDebuffTrapEffect(row, *numbers);
}
}  // namespace

void QuestTrapEffect::Update() {
  if (!canAddTime) return;
  elapsedTime += Clock::delta;
  if (elapsedTime < float(getQuestTrapBase().sec)) return;
  elapsedTime = 0;
  canAddTime = false;
  TaskManager::StartCoroutine(delayTrapOccur(this));
  BattleManager::instance()->SendBattleCallback(BattleOperation::DISTRESS_TRAP_OCCURED, {}, {.trap = &questTrap});
}

Task QuestTrapEffect::delayTrapOccur(Shared<QuestTrapEffect> trap) {
  const Ref<BattleFSM> battle = BattleManager::instance()->BattleFSM;
  co_await Seconds(TRAP_OCCUR_DELAY_TIME);
  co_await Until([battle] { return !battle || battle->CurrentStateEnum == BattleFSM::BattleState::BATTLE; });
  if (!battle) co_return;
  for (Ref<BattleUnit> target : trap->targets()) trap->onTrapOccur(target);
  trap->canAddTime = true;
}

std::vector<Ref<BattleUnit>> QuestTrapEffect::targets() const {
  const int sides = getQuestTrapBase().target;
  std::vector<Ref<BattleUnit>> units = BattleManager::instance()->WaveBattle->AllUnits();
  std::erase_if(units, [sides](Ref<BattleUnit> unit) {
    const int side = unit->HeroOrEnemy ? QuestTrapBase::HEROES : QuestTrapBase::ENEMIES;
    return !unit->IsAlive() || (sides != side && sides != QuestTrapBase::BOTH);
  });
  return units;
}

void DistressTrapSystem::SetQuestTrapEffect(std::int64_t trap) {
  const DB::QuestTrap* row = TableManager<DB::QuestTrap>::Get(trap);
  questTrapEffect = row ? MakeTrap(*row) : Shared<QuestTrapEffect>();
}

void DistressTrapSystem::Update() {
  if (questTrapEffect) questTrapEffect->Update();
}
