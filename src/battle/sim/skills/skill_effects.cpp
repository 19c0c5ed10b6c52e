// The five things that a hit of a skill can do.
#include "battle/sim/battle_utility.h"
#include "battle/sim/skills/skill_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(AttackEffect, void)
REGISTER(RecoverEffect, void)
REGISTER(RegenerationEffect, void)
REGISTER(BuffEffect, void)

namespace {
template <class T>
std::optional<T> NumbersOf(const DB::SkillEffct& effect) {
  return SkillManager::instance().GetSkillEffectData<T>(effect);
}

void GiveBuff(BuffType type, Ref<BattleUnit> user, Ref<BattleUnit> target, int amount, int seconds, int interval) {
  target->AddBuff(BattleUnitBuffFactory::GetOrCreateBattleUintBuffBase(type, user, target, amount, float(seconds),
                                                                       interval, false));
}

// Raises or lowers attack or defence.
void ChangeValue(Ref<BattleUnit> user, const DB::SkillEffct& effect, Ref<BattleUnit> target, bool raise) {
  const auto buff = NumbersOf<BuffEffect>(effect);
  if (!buff) return;
  const auto type = BuffType(buff->type);
  if (type != BuffType::ATK && type != BuffType::DEF) return;
  GiveBuff(type, user, target, raise ? buff->amount : -buff->amount, buff->time, 0);
  BattleUtility::PlayBuffEffect(target, type, raise);
}

// The damage is the one that the user's skill state has prepared.
struct AttackSkillEffect : SkillEffectBase {
  void DoSkillEffect(Ref<BattleUnit> user, const DB::SkillEffct&, Ref<BattleUnit> target) const override {
    target->BeAttacked(user, BattleUtility::AttackType::SKILL);
  }
};

struct RecoverSkillEffect : SkillEffectBase {
  void DoSkillEffect(Ref<BattleUnit> user, const DB::SkillEffct& effect, Ref<BattleUnit> target) const override {
    const auto recover = NumbersOf<RecoverEffect>(effect);
    if (!recover || target->GetCurrentUnitState() == UnitState::DEAD) return;  // it has fallen since it was chosen
    const int heal = BattleUtility::GetRecoverValue(user, target, float(recover->amount) * .01f + 1);
    target->HPChange(heal, BattleUnit::DamageType::RECOVER, false);
    BattleUtility::PlayBuffEffect(target, BuffType::HP_RECOVER, true);
  }
};

struct RegenerationSkillEffect : SkillEffectBase {
  void DoSkillEffect(Ref<BattleUnit> user, const DB::SkillEffct& effect, Ref<BattleUnit> target) const override {
    const auto regene = NumbersOf<RegenerationEffect>(effect);
    if (!regene || target->GetCurrentUnitState() == UnitState::DEAD) return;
    GiveBuff(BuffType::HP_REGENE, user, target, regene->amount, regene->time, regene->interval);
    BattleUtility::PlayBuffEffect(target, BuffType::HP_REGENE, true);
  }
};

// At every hit.
struct BuffSkillEffect : SkillEffectBase {
  void DoSkillEffect(Ref<BattleUnit> user, const DB::SkillEffct& effect, Ref<BattleUnit> target) const override {
    ChangeValue(user, effect, target, true);
  }
};

// At the last hit only.
struct DebuffSkillEffect : SkillEffectBase {
  void DoSkillEffect(Ref<BattleUnit> user, const DB::SkillEffct& effect, Ref<BattleUnit> target) const override {
    if (user->IsLastSkillHit()) ChangeValue(user, effect, target, false);
  }
};

template <class Handler>
const Handler theOne{};

const std::pair<std::string_view, const SkillEffectBase*> skillEffectDict[] = {
    {"Attack", &theOne<AttackSkillEffect>},
    {"Recover", &theOne<RecoverSkillEffect>},
    {"Regeneration", &theOne<RegenerationSkillEffect>},
    {"Buff", &theOne<BuffSkillEffect>},
    {"Debuff", &theOne<DebuffSkillEffect>},
};
}  // namespace

const SkillEffectBase* SkillEffectBase::Find(std::string_view clsName) {
  for (const auto& [name, handler] : skillEffectDict)
    if (name == clsName) return handler;
  return nullptr;
}
