#include "battle/stage/info/stage_select_popup_panel.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "battle/stage/info/stage_info_bodies.h"
#include "battle/stage/info/stage_item_info.h"
#include "battle/stage/skip/stage_skip_confirmation_ui.h"
#include "battle/stage/stage_type.h"
#include "net/models.h"
#include "ui/showing.h"

REGISTER(StageSelectPopupPanel, PopupUIBase)

void StageSelectPopupPanel::OpenStageInfoPopup(const DB::Model::Quest& quest, Ref<Animator> blurAnimator) {
  const auto type = StageType(quest.type);
  Ref<Object> body;
  if (IsBossFight(type)) body = SortieStageInfoGo;
  if (IsShow(type)) body = HeroShowStageInfoGo;
  BlurAnimator = blurAnimator;
  Open(body);
  if (body) body->Get<StageInfoBaseUI>()->Initialize(quest);
}

void StageSelectPopupPanel::OpenStageItemInfoPopup(std::int64_t questPrizeID) {
  ItemInfoGo->SetActive(true);
  ItemInfoGo->Get<StageItemInfoUI>()->Initialize(questPrizeID);
}

void StageSelectPopupPanel::OpenSkipConfirmationPopup(const DB::Model::Quest& quest, std::int64_t eventID,
                                                      int deckIndex) {
  Open(SkipConfirmationGo);
  SkipConfirmationGo->Get<StageSkipConfirmationUI>()->Initialize(quest, eventID, deckIndex);
}

void StageSelectPopupPanel::Open(Ref<Object> body) {
  closing.Stop();
  GetObject().SetActive(false);  // one that is still on its way out comes in anew
  ShowOnly({HeroShowStageInfoGo, SortieStageInfoGo, ItemInfoGo, SkipConfirmationGo}, body);
  SetLocked(false);
  outSideButton->clicked.Set({this, &StageSelectPopupPanel::OnDismiss});
  UnityAndroid::StackEscapeCallback({this, &StageSelectPopupPanel::OnDismiss});
  Show();
}

void StageSelectPopupPanel::SetLocked(bool locked) { outSideButton->interactable = !locked; }

void StageSelectPopupPanel::OnDismiss() {
  if (ItemInfoGo->Active())
    ItemInfoGo->SetActive(false);
  else if (outSideButton->interactable)
    OnCloseBtnClicked();
}

void StageSelectPopupPanel::OnCloseBtnClicked() {
  if (GetObject().Active() && !closing.Running()) closing = TaskManager::StartCoroutine(HookOnHide());
}

void StageSelectPopupPanel::HideAtOnce() { GetObject().SetActive(false); }

void StageSelectPopupPanel::OnDisable() {
  UnityAndroid::ReleaseEscapeCallback({this, &StageSelectPopupPanel::OnDismiss});
}
