#pragma once
#include "battle/stage/list/battle_stage_select_ui_base.h"
class EventStandingUI;

// The form in which a choice of show could be saved. The lists keep theirs only while the scene lasts.
struct HeroShowSaveData {
  FIELDS(TeamID, Difficulty)
  std::int32_t TeamID = 0, Difficulty = 0;
};

struct HeroShowStageSelectSaveData {
  FIELDS(SaveDataList)
  std::vector<HeroShowSaveData> SaveDataList;
};

// The show of an event: one cell, and a button for each difficulty.
class EventShowStageSelectUI : public BattleStageSelectUIBase {
 public:
  FIELDS(StageDifficultyGoList, Standing)

  // For a HeroShowStageSelectSaveData.
  static const char* getSaveDataFileName() { return "HeroShowStage"; }

  // From 0, for all cells.
  void OnDifficultyBtnClicked(int index);

 protected:
  int doInitialize(std::int64_t defaultQuestID) override;

  const char* BackgroundID() const override { return "0001"; }

  // Only the cell in the middle leads on.
  void OnRested() override;

  // Marks the chosen button, and lets every cell show its quest of that difficulty.
  void initializeDifficultyGo();

  int stageDifficultyIndex = 0;  // kept from one building to the next

 private:
  std::vector<Ref<Object>> StageDifficultyGoList;
  Ref<EventStandingUI> Standing;
};

// The hero shows: a cell for each group of quests, and a dot for each cell.
class HeroShowStageSelectUI : public EventShowStageSelectUI {
 public:
  FIELDS(HeroShowPageScrollRect, PageTemplate)

  void Clear() override;

 protected:
  int doInitialize(std::int64_t defaultQuestID) override;
  void OnStageChanged() override;

 private:
  Ref<Object> HeroShowPageScrollRect;  // holds the dots
  Ref<Object> PageTemplate;
};
