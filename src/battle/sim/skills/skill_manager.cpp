#include "battle/sim/skills/skill_manager.h"

#include <fmt/format.h>
#include <algorithm>

#include "battle/sim/battle_manager.h"
#include "battle/sim/skills/skill_select_target.h"
#include "net/table_manager.h"

DB::Skill* SkillManager::GetSkillData(std::int64_t skillID) const { return TableManager<DB::Skill>::Get(skillID); }

DB::SkillEffct* SkillManager::GetSkillEffectData(std::int64_t effectID) const {
  return TableManager<DB::SkillEffct>::Get(effectID);
}

std::vector<std::int64_t> SkillManager::effectIDsOf(Ref<BattleUnit> user) const {
  const DB::Skill* skill = GetSkillData(user->BattleUnitData.SkillID);
  return NumbersIn(skill ? skill->skill_effect_id_list : "");
}

const DB::SkillEffct* SkillManager::findEffect(const std::string& clsName, Ref<BattleUnit> user) const {
  for (std::int64_t id : effectIDsOf(user))
    if (const DB::SkillEffct* effect = GetSkillEffectData(id); effect && effect->cls_name == clsName) return effect;
  return nullptr;
}

bool SkillManager::GetTargetType(Ref<BattleUnit> user, int skillMotionID) {
  return skillMotionID == ATTACK_MOTION ? !user->HeroOrEnemy : user->HeroOrEnemy;
}

std::vector<Ref<BattleUnit>> SkillManager::GetTargetBattleUnit(Ref<BattleUnit> user) const {
  const DB::Skill* skill = GetSkillData(user->BattleUnitData.SkillID);
  if (!skill) return {};
  return GetTarget(SkillSelectTarget(skill->target_type), *BattleManager::instance()->WaveBattle, user,
                   skill->target_range, GetTargetType(user, skill->skill_motion_id));
}

BattleAnimType SkillManager::GetAnimType(Ref<BattleUnit> user) const {
  const DB::Skill* skill = GetSkillData(user->BattleUnitData.SkillID);
  const bool attacks = skill && skill->skill_motion_id == ATTACK_MOTION;
  return user->GetAnimType(attacks ? BattleAnimType::SKILL_ATTACK : BattleAnimType::SKILL_RECOVER);
}

void SkillManager::OnPlaySkill(Ref<BattleUnit> user, float startTime) const {
  user->PlayAnim(GetAnimType(user), startTime);
}

void SkillManager::DoSkillEffect(Ref<BattleUnit> user, const std::vector<Ref<BattleUnit>>& targets) const {
  std::vector<std::int64_t> ids = effectIDsOf(user);
  std::ranges::sort(ids);
  for (Ref<BattleUnit> target : targets) {
    for (std::int64_t id : ids) {
      const DB::SkillEffct* effect = GetSkillEffectData(id);
      if (!effect || !target) continue;
      if (const SkillEffectBase* handler = SkillEffectBase::Find(effect->cls_name))
        handler->DoSkillEffect(user, *effect, target);
      else
        Log::Error(fmt::format("Skill effect {} is of the unknown class \"{}\"", id, effect->cls_name));
    }
  }
}

void SkillManager::Clear() { BattleUnitBuffFactory::Clear(); }
