#pragma once
#include "app/engine.h"
#include "battle/stage/skip/skip_outcome.h"
#include "net/records/names.h"
class BattleSkipResultPanel;
class ErrorPopupPanel;
class StageSelectPopupPanel;

// Asks whether to clear a stage without a fight, for its battle points, and does so.
class StageSkipConfirmationUI : public Component {
 public:
  FIELDS(NecessaryBpText, BpText, MaskGo, battleSkipResultPanel, errorPopupPanel)

  void Initialize(const DB::Model::Quest& quest, std::int64_t event, int deck);

  void OnOkBtnClicked();
  void OnCloseBtnClicked();

  // Skips the stage that it was opened for last; `skipAction` runs just before the request. With too few battle points
  // it offers their recovery instead, and opens again after that.
  void ActionSkip(Callback<void()> skipAction = {});

 protected:
  void OnUpdate() override;

 private:
  Ref<StageSelectPopupPanel> Panel();
  SkipOutcome RecordBefore() const;
  Task Skip(const DB::Model::Quest* quest);
  void onStartBattleFailure();
  void onRecoverFin();

  Ref<Text> NecessaryBpText, BpText;
  Ref<Object> MaskGo;  // takes all taps while the request runs
  Ref<BattleSkipResultPanel> battleSkipResultPanel;
  Ref<ErrorPopupPanel> errorPopupPanel;
  std::int64_t questID = 0, eventID = 0;
  int deckIndex = 0;
  TaskHandle request;
};
