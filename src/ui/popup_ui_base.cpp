#include "ui/popup_ui_base.h"

REGISTER(PopupUIBase, AppFw::PanelBase, OnCloseBtnClicked)

namespace {
bool IsLeaving(Ref<Animator> animator) {
  if (!animator || !animator->Enabled() || !animator->GetObject().ActiveInTree()) return false;
  return animator->State().name == "Out" && animator->State().time < 1;
}

// Not one whose scene has fallen asleep meanwhile: it has to clear up when that wakes.
bool HasLeft(Ref<Animator> animator) {
  return animator && animator->GetObject().ActiveInTree() && animator->State().name == "Out" && !IsLeaving(animator);
}
}  // namespace

Task PopupUIBase::DoAwake() { co_await NextFrame(); }

Task PopupUIBase::OnBusiness() { co_await NextFrame(); }

void PopupUIBase::PlayIn(std::string_view state) {
  if (!GetObject().ActiveInTree()) return;  // what it lies in was closed before it came: nobody would end its blur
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

// The blur may take longer than the popup; it then clears up by itself.
Task PopupUIBase::OutEnded() {
  Ref<Animator> leaving = popupAnimator ? popupAnimator : BlurAnimator;
  co_await Until([leaving] { return !IsLeaving(leaving); });
  if (leaving && leaving->Enabled() && leaving->State().name != "Out") co_return;  // it is shown again already
  for (Ref<Animator> animator : {popupAnimator, BlurAnimator})
    if (HasLeft(animator)) animator->SetEnabled(false);
}

Task PopupUIBase::HookOnHide() {
  isPlaying = false;  // or the rest of its way in would switch it on again
  const Ref<Group> group = GetObject().GetOrAdd<Group>();
  group->interactive = false;  // no second tap on any of its buttons, nor on the dark around it
  const Finally awake([group] {
    if (group) group->interactive = true;
  });
  PlayOut();
  co_await OutEnded();
  GetObject().SetActive(false);
}

Task PopupUIBase::HideContent(Ref<PopupUIBase> popup, Ref<Object> content) {
  co_await popup->HookOnHide();
  if (content) content->SetActive(false);
}

void PopupUIBase::OnCloseBtnClicked() { Hide(); }
