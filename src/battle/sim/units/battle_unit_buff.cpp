#include "battle/sim/units/battle_unit_buff.h"

#include <cmath>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"

namespace {
// Each kind counts from the base value, so that per cents never compound.
class BattleUnitBuffAttack : public BattleUnitBuffBase {
 public:
  BuffType GetBuffType() const override { return BuffType::ATK; }

  void apply(int direction) override {
    target->CurrentAttack += float(direction) * (target->BattleUnitData.Attack * float(data.amount) * .01f);
  }
};

// Raises or lowers the defence.
class BattleUnitBuffDefense : public BattleUnitBuffBase {
 public:
  BuffType GetBuffType() const override { return BuffType::DEF; }

  void apply(int direction) override {
    target->CurrentDefense += float(direction) * (target->BattleUnitData.Defense * float(data.amount) * .01f);
  }
};

// Changes the maximum only.
class BattleUnitBuffHp : public BattleUnitBuffBase {
 public:
  BuffType GetBuffType() const override { return BuffType::HP; }

  void apply(int direction) override {
    target->CurrentMaxHP += direction * int(std::ceil(float(data.amount) * .01f * float(target->BattleUnitData.HP)));
  }
};

// Heals at intervals, by the attack that its giver has at that moment.
class BattleUnitBuffHpRegene : public BattleUnitBuffBase {
 public:
  BuffType GetBuffType() const override { return BuffType::HP_REGENE; }

  void apply(int) override {}

  void doUpdate() override {
    using DamageType = BattleUnit::DamageType;
    if (data.elapsedTime - data.previousTime < float(data.interval)) return;
    const Ref<BattleUnit> giver = use ? use : target;  // a saved battle does not remember who gave it
    const int heal = BattleUtility::GetRecoverValue(giver, target, float(data.amount) * .01f + 1);
    target->HPChange(heal, IsUp() ? DamageType::RECOVER : DamageType::NORMAL_DAMAGE, false);
    data.previousTime = data.elapsedTime;
    BattleUtility::PlayBuffEffect(target, BuffType::HP_REGENE_OCCURED, true);
  }
};

Ref<BattleUnitBuffBase> MakeBuff(BuffType type) {
  switch (type) {
    case BuffType::ATK: return new BattleUnitBuffAttack;
    case BuffType::DEF: return new BattleUnitBuffDefense;
    case BuffType::HP: return new BattleUnitBuffHp;
    case BuffType::HP_REGENE: return new BattleUnitBuffHpRegene;
    default: Log::Error("There is no buff of type " + std::to_string(int(type))); return {};
  }
}
}  // namespace

void BattleUnitBuffBase::Initialize(Ref<BattleUnit> giver, Ref<BattleUnit> carrier, int amount, float totalTime,
                                    int interval) {
  Initialize(carrier, {.type = int(GetBuffType()), .totalTime = totalTime, .amount = amount, .interval = interval});
  use = giver;
}

void BattleUnitBuffBase::Initialize(Ref<BattleUnit> carrier, const BattleUnitBuffData& saved) {
  data = saved;
  target = carrier;
  use = {};
  apply(1);
}

void BattleUnitBuffBase::Update() {
  if (!BattleManager::instance()->IsIn(BattleFSM::BattleState::BATTLE)) return;
  data.elapsedTime += Clock::delta;
  doUpdate();
}

void BattleUnitBuffBase::doUpdate() {
  if (IsFinish()) apply(-1);
}

bool BattleUnitBuffBase::IsFinish() const { return data.totalTime >= 0 && data.totalTime <= data.elapsedTime; }

Ref<BattleUnitBuffBase> BattleUnitBuffFactory::take(BuffType buffType) {
  auto& spare = buffDict[buffType];
  if (spare.empty()) return MakeBuff(buffType);
  const Ref<BattleUnitBuffBase> buff = spare.front();
  spare.pop_front();
  return buff;
}

Ref<BattleUnitBuffBase> BattleUnitBuffFactory::GetOrCreateBattleUintBuffBase(BuffType buffType, Ref<BattleUnit> use,
                                                                             Ref<BattleUnit> target, int amount,
                                                                             float totalTime, int interval,
                                                                             bool isPreparation) {
  const Ref<BattleUnitBuffBase> buff = instance().take(buffType);
  if (!buff) return {};
  buff->Initialize(use, target, amount, totalTime, interval);
  buff->SetPreparationBuffFlag(isPreparation);
  return buff;
}

Ref<BattleUnitBuffBase> BattleUnitBuffFactory::Restore(const BattleUnitBuffData& saved, Ref<BattleUnit> target) {
  const Ref<BattleUnitBuffBase> buff = instance().take(BuffType(saved.type));
  if (buff) buff->Initialize(target, saved);
  return buff;
}

void BattleUnitBuffFactory::EnqueueBattleUnitBuffBase(BuffType buffType, Ref<BattleUnitBuffBase> buff) {
  auto& queues = instance().buffDict;
  if (const auto spare = queues.find(buffType); spare != queues.end())
    spare->second.push_back(buff);
  else
    Destroy(buff);
}

void BattleUnitBuffFactory::Clear() {
  for (const auto& [type, spare] : std::exchange(instance().buffDict, {}))
    for (Ref<BattleUnitBuffBase> buff : spare) Destroy(buff);
}
