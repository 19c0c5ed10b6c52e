#include "battle/stage/list/stage_select_panel.h"
#include "battle/stage/info/special_boss_confirmation_ui.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/list/battle_stage_select_ui_base.h"
#include "events/battle/event_battle_popup_ui.h"
#include "net/error_popup_panel.h"
#include "rewards/item_use_popup.h"

REGISTER(StageSelectPanel, AppFw::PanelBase)

void StageSelectPanel::Initialize(StageType type, std::int64_t event, std::int64_t defaultQuest) {
  for (const auto& list :
       {HeroShowStageSelectGo, SortieStageSelectGo, EventShowStageSelectGo, EventSortieStageSelectGo})
    list->SetActive(false);
  stageType = type;
  eventID = event;
  defaultQuestID = defaultQuest;
  if (const auto list = List()) list->GetObject().SetActive(true);
  if (GetObject().Active()) BuildList();
  initCompFlg = true;
}

void StageSelectPanel::ObjDestroy() {
  initCompFlg = false;
  if (const auto list = List()) list->Clear();
}

Task StageSelectPanel::DoAwake() { co_return; }

Task StageSelectPanel::OnBusiness() {
  BuildList();
  co_await NextFrame();
}

void StageSelectPanel::BuildList() {
  if (const auto list = List()) list->Initialize(defaultQuestID, eventID);
}

Ref<BattleStageSelectUIBase> StageSelectPanel::List() const {
  switch (stageType) {
    case StageType::HERO_SHOW: return HeroShowStageSelectGo->Get<BattleStageSelectUIBase>();
    case StageType::SORTIE: return SortieStageSelectGo->Get<BattleStageSelectUIBase>();
    case StageType::EVENT_SHOW: return EventShowStageSelectGo->Get<BattleStageSelectUIBase>();
    case StageType::EVENT_BOSS: return EventSortieStageSelectGo->Get<BattleStageSelectUIBase>();
    default: return {};
  }
}
