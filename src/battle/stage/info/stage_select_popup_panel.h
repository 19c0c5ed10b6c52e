#pragma once
#include "net/records/names.h"
#include "ui/popup_ui_base.h"

// The popups of the stage lists and of the choice of the deck: what a stage holds, and whether to skip it.
class StageSelectPopupPanel : public PopupUIBase {
 public:
  FIELDS(HeroShowStageInfoGo, SortieStageInfoGo, ItemInfoGo, SkipConfirmationGo, outSideButton)

  // blurAnimator none: that of the scene.
  void OpenStageInfoPopup(const DB::Model::Quest& quest, Ref<Animator> blurAnimator = {});

  // Over the stage's information.
  void OpenStageItemInfoPopup(std::int64_t questPrizeID);

  // deckIndex: from 0. The skip costs StageDataManager::QuestCost.
  void OpenSkipConfirmationPopup(const DB::Model::Quest& quest, std::int64_t eventID, int deckIndex);

  // Lets whatever it shows go out.
  void OnCloseBtnClicked() override;

  // Without its way out: another popup takes its place.
  void HideAtOnce();

  // While a request runs, neither a tap outside nor the back key closes it.
  void SetLocked(bool locked);

 protected:
  void OnDisable() override;

 private:
  void Open(Ref<Object> body);

  // A tap outside, or the back key.
  void OnDismiss();

  Ref<Object> HeroShowStageInfoGo, SortieStageInfoGo, ItemInfoGo, SkipConfirmationGo;
  Ref<Button> outSideButton;
  TaskHandle closing;
};
