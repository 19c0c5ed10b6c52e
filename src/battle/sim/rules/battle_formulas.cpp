// The numbers of a fight. Single precision, and the order of operations and draws, are part of the rules: the same
// seed gives the same battle.
#include <algorithm>
#include <cmath>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/skills/skill_manager.h"
#include "battle/sim/special/battle_special_attack_state.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/sim/units/battle_unit_states.h"

namespace BattleUtility {
namespace {
using DamageType = BattleUnit::DamageType;

constexpr float maxDamage = 999999, maxSpecialAttackDamage = 9999;
constexpr float criticalFactor = 1.5f;

// Excite beats happy, happy beats wonder, wonder beats excite.
constexpr float elementTable[4][5] = {
    // none, normal, excite, wonder, happy
    {0, 1, 1, 1, 1},       // normal
    {0, 1, 1, .7f, 1.3f},  // excite
    {0, 1, 1.3f, 1, .7f},  // wonder
    {0, 1, .7f, 1.3f, 1},  // happy
};

float Strike(float attack, float defense) { return attack / (defense / 70 + 1) * 1.5f; }

float DrawBaseDamage(Ref<BattleUnit> attacker, Ref<BattleUnit> target) {
  return std::max(1.f, Random::Float(.9f, 1.1f) * Strike(attacker->CurrentAttack, target->CurrentDefense));
}

DamageType TypeOfChange(float plain, float withElement) {
  if (withElement == plain) return DamageType::NORMAL_DAMAGE;
  return withElement < plain ? DamageType::LESS_DAMAGE : DamageType::MORE_DAMAGE;
}

// Heroes charge their skill by being hit.
void GainGaugeByHit(Ref<BattleUnit> target) {
  if (!target->HeroOrEnemy) return;
  if (const DB::Skill* skill = SkillManager::instance().GetSkillData(target->BattleUnitData.SkillID))
    target->SetCurrentSkillValue(target->CurrentSkillValue() + skill->gage_gain_a);
}
}  // namespace

float PropertyDamge(int attackElement, int targetElement) {
  if (attackElement < 1 || attackElement > 4 || targetElement < 0 || targetElement > 4) return 1;
  return elementTable[attackElement - 1][targetElement];
}

int GetDamageValueByAttack(Ref<BattleUnit> attacker, Ref<BattleUnit> target, DamageType& type, bool& critical) {
  type = DamageType::NORMAL_DAMAGE;
  critical = false;
  if (Random::Float(0, 1) < target->CurrentAGL) return 0;

  critical = Random::Float(0, 1) < attacker->CurrentCritical;
  const float base = DrawBaseDamage(attacker, target);
  float value = base * PropertyDamge(attacker->BattleUnitData.Property, target->BattleUnitData.Property);
  type = TypeOfChange(base, value);
  if (critical) value *= criticalFactor;
  return -int(std::clamp(std::ceil(value), 0.f, maxDamage));
}

int GetDamageValueBySkill(Ref<BattleUnit> attacker, Ref<BattleUnit> target, DamageType& type) {
  const AttackEffect effect =
      SkillManager::instance().GetSkillEffectData<AttackEffect>("Attack", attacker).value_or(AttackEffect{});
  const float scaled = DrawBaseDamage(attacker, target) * (float(effect.amount) * .01f);
  const float value = scaled * PropertyDamge(effect.elem, target->BattleUnitData.Property);
  type = TypeOfChange(scaled, value);
  return -int(std::clamp(std::ceil(value), 1.f, maxDamage));
}

int GetDamageValueBySpecialAttack(Ref<BattleUnit> attacker, Ref<BattleUnit> target, DamageType& type) {
  const Ref<BattleManager> battle = BattleManager::instance();
  if (!battle->SpecialAttackData) {
    bool critical = false;
    return GetDamageValueByAttack(attacker, target, type, critical);
  }

  type = DamageType::NORMAL_DAMAGE;
  const auto& heroes = battle->WaveBattle->HeroBattleUnitList;
  float sum = 0;
  for (Ref<BattleUnit> hero : heroes) sum += hero->CurrentAttack;
  const float mean = heroes.empty() ? 0 : sum / float(heroes.size());
  const float value =
      battle->SpecialAttackData->MotionCoeff * (Random::Float(.95f, 1.05f) * Strike(mean, target->CurrentDefense));
  return -int(std::clamp(value, 1.f, maxSpecialAttackDamage));
}

int GetRecoverValue(Ref<BattleUnit> user, Ref<BattleUnit>, float factor) {
  return std::max(1, int(std::ceil(user->CurrentAttack * 1.5f * Random::Float(.9f, 1.1f) * factor)));
}

std::vector<int> SplitDamage(int total, int hits) {
  std::vector<int> parts;
  if (hits < 1) return parts;
  int rest = total;
  for (int i = 1; i < hits; ++i) {
    parts.push_back(int(float(total / hits) * Random::Float(.95f, 1.05f)));
    rest -= parts.back();
  }
  parts.push_back(rest);
  return parts;
}

void OnReceiveDamage(Ref<BattleUnit> attacker, Ref<BattleUnit> target, AttackType type) {
  if (type == AttackType::SKILL) {
    const auto skill = attacker->FSM->GetState<BattleUnitSkillState>(UnitState::SKILL);
    target->HPChange(skill->GetDamageValue(target), skill->GetDamageType(target), false);
    GainGaugeByHit(target);
  } else if (type == AttackType::SPECIAL_ATTACK) {
    const auto special = BattleManager::instance()->BattleFSM->GetState<BattleSpecialAttackState>(
        BattleFSM::BattleState::SPECIAL_ATTACK);
    target->HPChange(special->GetDamageValue(target), DamageType::NORMAL_DAMAGE, false);
  } else if (const auto part = target->DequeuePrepareToDamageValue(attacker)) {
    target->HPChange(part->Hp, part->Type, part->IsCritial);
    if (part->Hp < 0) GainGaugeByHit(target);
  }
  target->OnReceiveDamage();
}
}  // namespace BattleUtility
