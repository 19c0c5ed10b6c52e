#include "battle/stage/list/show_lists.h"
#include "battle/stage/list/event_standing_ui.h"
#include "battle/stage/list/show_cells.h"
#include "battle/stage/stage_data_manager.h"
#include "net/models.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroShowSaveData, void)
REGISTER(HeroShowStageSelectSaveData, void)
REGISTER(EventShowStageSelectUI, BattleStageSelectUIBase, OnDifficultyBtnClicked)
REGISTER(HeroShowStageSelectUI, EventShowStageSelectUI)

namespace {
constexpr int FirstTeamGroup = 200;  // groups below it are joint shows

// The easiest quest of each group: the teams' shows, then the joint ones.
std::vector<const DB::Model::Quest*> ShowGroups() {
  const auto shows = StageDataManager::instance().GetQuestList(StageType::HERO_SHOW);
  std::vector<const DB::Model::Quest*> groups;
  for (const bool ofTeam : {true, false})
    for (const auto* quest : shows)
      if (quest->difficulty == QuestDifficulty::Easy && (quest->group_id >= FirstTeamGroup) == ofTeam)
        groups.push_back(quest);
  return groups;
}
}  // namespace

int EventShowStageSelectUI::doInitialize(std::int64_t defaultQuestID) {
  const auto& stages = StageDataManager::instance();
  Standing->Show(eventID);
  const auto* wanted = stages.GetQuest(defaultQuestID);
  const int difficulty = wanted ? wanted->difficulty : QuestDifficulty::Easy;
  stageDifficultyIndex = difficulty - 1;
  if (const auto* quest = stages.GetEventShowQuest(eventID, StageType::EVENT_SHOW, difficulty))
    createStageGo(StageTemplate)->Get<EventShowStageInfoUI>()->Initialize(eventID, quest->id);
  initializeDifficultyGo();
  return 0;
}

void EventShowStageSelectUI::OnDifficultyBtnClicked(int index) {
  if (index < 0 || index >= std::ssize(StageDifficultyGoList)) return;
  stageDifficultyIndex = index;
  initializeDifficultyGo();
  for (const auto& cell : stageGoList) cell->Get<Animator>()->Play("Change", 0, 0);
}

void EventShowStageSelectUI::initializeDifficultyGo() {
  for (int i = 0; i < std::ssize(StageDifficultyGoList); ++i)
    UICommonUtility::ShowHideButton(StageDifficultyGoList[std::size_t(i)], i == stageDifficultyIndex);
  for (const auto& cell : stageGoList)
    cell->Get<HeroShowStageInfoUI>()->UpdateHeroShowUI(stageDifficultyIndex, eventID);
}

void EventShowStageSelectUI::OnRested() {
  for (int i = 0; i < std::ssize(stageGoList); ++i)
    stageGoList[std::size_t(i)]->Get<Button>("ConfirmationBtn")->interactable = i == currentStageIndex;
}

int HeroShowStageSelectUI::doInitialize(std::int64_t defaultQuestID) {
  const auto* wanted = StageDataManager::instance().GetQuest(defaultQuestID);
  int first = 0;
  for (const auto* quest : ShowGroups()) {
    if (wanted && wanted->group_id == quest->group_id) {
      first = int(stageGoList.size());
      stageDifficultyIndex = wanted->difficulty - 1;
    }
    createStageGo(StageTemplate)->Get<StageInfoUI>()->Initialize(quest->id);
    Copy(PageTemplate, HeroShowPageScrollRect, Keep::Nothing);
  }
  initializeDifficultyGo();
  return first;
}

void HeroShowStageSelectUI::Clear() {
  EventShowStageSelectUI::Clear();
  for (const auto& dot : HeroShowPageScrollRect->Children()) DestroyNow(dot);
}

void HeroShowStageSelectUI::OnStageChanged() {
  for (int i = 0; i < HeroShowPageScrollRect->ChildCount(); ++i)
    UICommonUtility::ShowHideButton(HeroShowPageScrollRect->Child(i), i == currentStageIndex);
}
