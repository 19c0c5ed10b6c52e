#pragma once
#include "app/panel_base.h"
#include "battle/stage/stage_type.h"
class BattleStageSelectUIBase;
class ErrorPopupPanel;
class EventBattlePopupUI;
class ItemUsePopup;
class SpecialBossConfirmationUI;
class StageSelectPopupPanel;

// Shows one of the four lists of stages, and knows the popups that their cells open.
class StageSelectPanel : public AppFw::PanelBase {
 public:
  FIELDS(PopupPanel, HeroShowStageSelectGo, SortieStageSelectGo, EventShowStageSelectGo, EventSortieStageSelectGo,
         ErrorPopupPanel, ItemUsePopup, eventBattlePopupUI, specialBossConfirmationUI)

  Ref<StageSelectPopupPanel> PopupPanel;
  Ref<::ErrorPopupPanel> ErrorPopupPanel;
  Ref<::ItemUsePopup> ItemUsePopup;
  Ref<EventBattlePopupUI> eventBattlePopupUI;
  Ref<SpecialBossConfirmationUI> specialBossConfirmationUI;

  // The list is built at once when the panel is shown, else when it comes up. defaultQuest 0: its first cell.
  void Initialize(StageType type, std::int64_t event, std::int64_t defaultQuest);

  // Takes the cells of the list in use away.
  void ObjDestroy();

  // Initialize has run since the last ObjDestroy.
  bool GetInitState() const { return initCompFlg; }

  Task DoAwake() override;
  Task OnBusiness() override;

 private:
  // None for a type without a list.
  Ref<BattleStageSelectUIBase> List() const;

  void BuildList();

  Ref<Object> HeroShowStageSelectGo, SortieStageSelectGo, EventShowStageSelectGo, EventSortieStageSelectGo;
  StageType stageType = StageType::NONE;
  std::int64_t eventID = 0, defaultQuestID = 0;
  bool initCompFlg = false;
};
