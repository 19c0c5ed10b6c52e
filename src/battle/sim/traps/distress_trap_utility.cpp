#include "battle/sim/traps/distress_trap_utility.h"

#include <fmt/format.h>

#include "ui/ui_common_utility.h"

REGISTER(QuestTrapBase, void)
REGISTER(BuffDebuffQuestTrap, QuestTrapBase)

namespace DistressTrapUtility {
const TypeInfo& GetType(const DB::QuestTrap& row) {
  return GetEffectType(row) == TrapKind::BuffDebuff ? TypeOf<BuffDebuffQuestTrap>() : TypeOf<QuestTrapBase>();
}

std::optional<TrapKind> GetEffectType(const DB::QuestTrap& row) {
  for (TrapKind kind : AllOf<TrapKind>()) {
    if (ToText(kind) == row.cls_name) return kind;
  }
  return {};
}

std::string GetDistressTrapInfo(const DB::QuestTrap& row) {
  const std::optional<TrapKind> kind = GetEffectType(row);
  const auto trap = GetDistressTrapParameter<BuffDebuffQuestTrap>(row);
  if (!kind || !trap) return "";
  if (kind == TrapKind::Damage) return fmt::format("{}秒ごとに{}ダメージを与える", trap->sec, trap->amount);
  if (kind == TrapKind::Recover) return fmt::format("{}秒ごとにHPを{}回復する", trap->sec, trap->amount);
  return fmt::format("{}秒ごとに{}％の{}{}を{}秒間付与する", trap->sec, trap->rate,
                     BuffType(trap->effect_type) == BuffType::ATK ? "ATK" : "DEF",
                     trap->buff_type == BuffDebuffQuestTrap::RAISES ? "バフ" : "デバフ", trap->effect_sec);
}
}  // namespace DistressTrapUtility
