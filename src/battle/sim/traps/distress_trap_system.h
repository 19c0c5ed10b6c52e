#pragma once
#include "app/engine.h"
#include "net/records/quests.h"

// The trap of a wave.
class DistressTrapSystem : public Entity {
 public:
  // 0 for none.
  void SetQuestTrapEffect(std::int64_t trap);

  // Once a frame while the battle runs.
  void Update();
};

namespace DistressTrapUtility {
template <class T>
std::optional<T> GetDistressTrapParameter(const DB::QuestTrap& row) {
  return Json::Read<T>(row.value);
}
}  // namespace DistressTrapUtility
