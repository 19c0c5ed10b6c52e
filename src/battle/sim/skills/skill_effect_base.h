#pragma once
#include "app/engine.h"
#include "net/records/names.h"
class BattleUnit;

// The numbers in DB::SkillEffct::value. Amounts are per cent, times are seconds.
struct AttackEffect {
  FIELDS(amount, elem)
  std::int32_t amount = 0, elem = 0;
};

struct RecoverEffect {
  FIELDS(amount)
  std::int32_t amount = 0;
};

struct RegenerationEffect {
  FIELDS(amount, time, interval)
  std::int32_t amount = 0, time = 0, interval = 0;
};

struct BuffEffect {
  FIELDS(type, time, amount)
  std::int32_t type = 0;  // 1 attack, 2 defence
  std::int32_t time = 0, amount = 0;
};

// What one hit of a skill does to one target. DB::SkillEffct::cls_name chooses the handler.
class SkillEffectBase {
 public:
  // Null for a name that has no handler.
  static const SkillEffectBase* Find(std::string_view clsName);

  virtual ~SkillEffectBase() = default;
  virtual void DoSkillEffect(Ref<BattleUnit> useSkillUnit, const DB::SkillEffct& skillEffect,
                             Ref<BattleUnit> targetUnit) const = 0;
};
