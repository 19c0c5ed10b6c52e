#include "ui/popup_ui_base.h"

REGISTER(PopupUIBase, AppFw::PanelBase, OnCloseBtnClicked)

Task PopupUIBase::DoAwake() { co_await NextFrame(); }

Task PopupUIBase::OnBusiness() { co_await NextFrame(); }

void PopupUIBase::PlayIn(std::string_view state) {
  Ref<Object> above = GetObject().Parent();
  popupAnimator = above ? above->GetAbove<Animator>() : Ref<Animator>();
  if (!popupAnimator) popupAnimator = Get<Animator>();
  if (!BlurAnimator)
    if (Ref<Object> cameras = FindTagged("UI_CameraBase")) BlurAnimator = cameras->Get<Animator>();
  for (Ref<Animator> animator : {popupAnimator, BlurAnimator}) {
    if (!animator) continue;
    const bool blurred = animator == BlurAnimator && animator->Enabled() &&
                         (animator->State().name == "In" || animator->State().name == "SwitchingIn");
    if (blurred) continue;  // by the popup below: it must not grow clear in between
    animator->SetEnabled(true);
    animator->Play(state, 0, 0);
  }
}

Task PopupUIBase::HookOnShow() {
  PlayIn("In");
  co_await NextFrame();
}

void PopupUIBase::Switch() { StartTask(PostSwitch()); }

Task PopupUIBase::PostSwitch() {
  PlayIn("SwitchingIn");
  co_await NextFrame();
}

void PopupUIBase::PlayOut() {
  for (Ref<Animator> animator : {popupAnimator, BlurAnimator})
    if (animator) animator->Play("Out", 0, 0);
}

Task PopupUIBase::OutEnded() {
  Ref<Animator> slower = popupAnimator ? popupAnimator : BlurAnimator;
  co_await Until([slower] {
    return !slower || !slower->Enabled() || !slower->GetObject().ActiveInTree() || slower->State().name != "Out" ||
           slower->State().time >= 1;
  });
  if (slower && slower->Enabled() && slower->State().name != "Out") co_return;  // it is shown again already
  for (Ref<Animator> animator : {popupAnimator, BlurAnimator})
    if (animator) animator->SetEnabled(false);
}

Task PopupUIBase::HookOnHide() {
  PlayOut();
  co_await OutEnded();
  GetObject().SetActive(false);
}

Task PopupUIBase::HideContent(Ref<PopupUIBase> popup, Ref<Object> content) {
  co_await popup->HookOnHide();
  if (content) content->SetActive(false);
}

void PopupUIBase::OnCloseBtnClicked() { Hide(); }
