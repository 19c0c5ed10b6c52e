#pragma once
#include "net/records/quests.h"

// The numbers in DB::QuestTrap::value.
struct QuestTrapBase {
  static constexpr int HEROES = 1, ENEMIES = 2, BOTH = 3;
  FIELDS(target, sec, amount)
  std::int32_t target = 0;
  std::int32_t sec = 0;     // between two strikes
  std::int32_t amount = 0;  // hit points taken or given
};

struct BuffDebuffQuestTrap : QuestTrapBase {
  static constexpr int RAISES = 1;
  FIELDS(buff_type, effect_type, effect_sec, rate)
  std::int32_t buff_type = 0;    // RAISES; all others lower
  std::int32_t effect_type = 0;  // BuffType: 1 attack, 2 defence
  std::int32_t effect_sec = 0;
  std::int32_t rate = 0;  // per cent
};

// What the row of a trap says.
namespace DistressTrapUtility {
ENUM(TrapKind, Damage, Recover, BuffDebuff)

// The record that its numbers fill.
const TypeInfo& GetType(const DB::QuestTrap& row);

// None for a name that is no trap.
std::optional<TrapKind> GetEffectType(const DB::QuestTrap& row);

// None: the text is no record.
template <class T>
std::optional<T> GetDistressTrapParameter(const DB::QuestTrap& row) {
  return Json::Read<T>(row.value);
}

// What it does, in a sentence; "" for what is no trap.
std::string GetDistressTrapInfo(const DB::QuestTrap& row);
}  // namespace DistressTrapUtility
