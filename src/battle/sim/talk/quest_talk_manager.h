#pragma once
#include "battle/sim/units/battle_unit.h"
#include "net/records/quests.h"

// What heroes say at the start.
class QuestTalkManager : public Entity {
 public:
  void Init();
  std::vector<DB::QuestTalk*> GetQuestTalkData(std::int64_t quest, const std::vector<Ref<BattleUnit>>& heroes) const;

  // Null: they say nothing.
  DB::QuestTalk* SelectQuestTalk(const std::vector<DB::QuestTalk*>&) const;

  Task PlayTalk(DB::QuestTalk*, std::vector<Ref<BattleUnit>> heroes, std::vector<Ref<BattleUnit>> enemies);
};
