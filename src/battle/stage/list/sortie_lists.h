#pragma once
#include "battle/stage/list/battle_stage_select_ui_base.h"
class EventStandingUI;

// The raids that the player has come upon and whose time is not up.
class SortieStageSelectUI : public BattleStageSelectUIBase {
 public:
  FIELDS(SoriteNoBossText)

 protected:
  int doInitialize(std::int64_t defaultQuestID) override;

  const char* BackgroundID() const override { return "0002"; }

 private:
  Ref<Object> SoriteNoBossText;
};

// The bosses of an event, and its special boss.
class EventSortieStageSelectUI : public SortieStageSelectUI {
 public:
  FIELDS(SpecialBossTemplate, SpecialAppearanceGo, Standing)

  Ref<EventStandingUI> Standing;

 protected:
  int doInitialize(std::int64_t defaultQuestID) override;

 private:
  Ref<Object> SpecialBossTemplate;
  Ref<Object> SpecialAppearanceGo;  // shown while the special boss can be fought
};
