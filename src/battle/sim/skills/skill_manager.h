#pragma once
#include "app/singleton.h"
#include "battle/sim/skills/skill_effect_base.h"
#include "battle/sim/units/battle_unit.h"
#include "net/records/cards.h"

// Turns the rows of a skill into what it does: whom it reaches, which motion shows it, what each hit brings.
class SkillManager : public Singleton<SkillManager> {
 public:
  // DB::Skill::skill_motion_id.
  static constexpr int ATTACK_MOTION = 1, RECOVER_MOTION = 2;

  // Null for none.
  DB::Skill* GetSkillData(std::int64_t skillID) const;
  DB::SkillEffct* GetSkillEffectData(std::int64_t effectID) const;

  // The numbers of an effect, such as an AttackEffect.
  template <class T>
  std::optional<T> GetSkillEffectData(const DB::SkillEffct& skillEffct) const {
    return Json::Read<T>(skillEffct.value);
  }

  // Those of the first effect of that class in the user's skill.
  template <class T>
  std::optional<T> GetSkillEffectData(const std::string& clsName, Ref<BattleUnit> user) const {
    const DB::SkillEffct* effect = findEffect(clsName, user);
    return effect ? GetSkillEffectData<T>(*effect) : std::nullopt;
  }

  // The side that a skill with this motion reaches: true for the heroes.
  static bool GetTargetType(Ref<BattleUnit> user, int skillMotionID);

  // Whom the user's skill would reach now.
  std::vector<Ref<BattleUnit>> GetTargetBattleUnit(Ref<BattleUnit> user) const;

  BattleUnitAnimation::AnimType GetAnimType(Ref<BattleUnit> user) const;

  // Plays the skill's motion from that fraction of it.
  void OnPlaySkill(Ref<BattleUnit> user, float startTime) const;

  // One hit: every effect on every target.
  void DoSkillEffect(Ref<BattleUnit> user, const std::vector<Ref<BattleUnit>>& targets) const;

  // At the end of a battle.
  void Clear();

 private:
  std::vector<std::int64_t> effectIDsOf(Ref<BattleUnit> user) const;
  const DB::SkillEffct* findEffect(const std::string& clsName, Ref<BattleUnit> user) const;
};
