#include "battle/stage/list/sortie_lists.h"
#include <algorithm>
#include "battle/stage/list/event_standing_ui.h"
#include "battle/stage/list/sortie_cells.h"
#include "battle/stage/stage_data_manager.h"
#include "net/models.h"
#include "net/records/events.h"

REGISTER(SortieStageSelectUI, BattleStageSelectUIBase)
REGISTER(EventSortieStageSelectUI, SortieStageSelectUI)

using Verdict = StageDataManager::StageOpenCondition;

int SortieStageSelectUI::doInitialize(std::int64_t) {
  const auto& stages = StageDataManager::instance();
  auto raids = stages.GetSortieQuestList(StageType::SORTIE);
  std::ranges::sort(raids);
  for (const std::int64_t quest : raids)
    if (stages.CanPlay(*stages.GetQuest(quest), eventID, false) == Verdict::SUCCESSFUL)
      createStageGo(StageTemplate)->Get<StageInfoUI>()->Initialize(quest);
  SoriteNoBossText->SetActive(stageGoList.empty());
  return 0;
}

int EventSortieStageSelectUI::doInitialize(std::int64_t) {
  const auto& stages = StageDataManager::instance();
  Standing->Show(eventID);
  SpecialAppearanceGo->SetActive(false);
  for (const auto* battle : stages.GetEventBattleList(eventID, StageType::EVENT_BOSS)) {
    const auto& quest = *stages.GetQuest(battle->quest_id);
    if (quest.difficulty <= QuestDifficulty::Hard) {
      createStageGo(StageTemplate)->Get<EventSortieStageInfoUI>()->Initialize(eventID, quest.id);
    } else {
      createStageGo(SpecialBossTemplate)->Get<EventSpecialBossStageInfoUI>()->Initialize(eventID, quest.id);
      SpecialAppearanceGo->SetActive(stages.CanPlay(quest, eventID, false) == Verdict::SUCCESSFUL);
    }
  }
  return 0;
}
