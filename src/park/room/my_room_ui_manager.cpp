#include "park/room/my_room_ui_manager.h"

REGISTER(EditCanvasAnimation, UsuallyCanvasAnimation)
REGISTER(MyRoomUIOutAnimationController, Component)
REGISTER(MyRoomUIManager, Component)

void EditCanvasAnimation::Leave(Ref<Animator> group, Callback<void()> done) {
  if (group->GetObject().Active()) group->Play("Out");
  StartWait(done);
}

void EditCanvasAnimation::StartOutAnimation(Callback<void()> done) {
  _titleAnimator->Play("Out");
  Leave(_editTopAnimator, done);
}

void EditCanvasAnimation::StartEditTopOutAnimation(Callback<void()> done) { Leave(_editTopAnimator, done); }

void EditCanvasAnimation::StartInstallationPurchaseOutAnimation(Callback<void()> done) {
  Leave(_installationPurchaseAnimator, done);
}

void EditCanvasAnimation::StartInstallationOutAnimation(Callback<void()> done) { Leave(_installationAnimator, done); }

void EditCanvasAnimation::StartDecoSelectOutAnimation(Callback<void()> done) { Leave(_decoSelectAnimator, done); }

static void Trace(const std::string& call) { Log::Debug("********** " + call + "()"); }

void MyRoomUIOutAnimationController::StartUsuallyCanvasOutAnimation(Callback<void()> done) {
  Trace(__func__);
  _usuallyCanvasAnimation->StartOutAnimation(done);
}

void MyRoomUIOutAnimationController::StartEditCanvasOutAnimation(Callback<void()> done) {
  Trace(__func__);
  _editCanvasAnimation->StartOutAnimation(done);
}

void MyRoomUIOutAnimationController::StartEditCanvasEditTopOutAnimation(Callback<void()> done) {
  Trace(__func__);
  _editCanvasAnimation->StartEditTopOutAnimation(done);
}

void MyRoomUIOutAnimationController::StartEditCanvasInstallationPurchaseOutAnimation(Callback<void()> done) {
  Trace(__func__);
  _editCanvasAnimation->StartInstallationPurchaseOutAnimation(done);
}

void MyRoomUIOutAnimationController::StartEditCanvasInstallationOutAnimation(Callback<void()> done) {
  Trace(__func__);
  _editCanvasAnimation->StartInstallationOutAnimation(done);
}

void MyRoomUIOutAnimationController::StartEditCanvasDecoSelectOutAnimation(Callback<void()> done) {
  Trace(__func__);
  _editCanvasAnimation->StartDecoSelectOutAnimation(done);
}

void MyRoomUIManager::SetInteractablePutButtun(bool interactable) {
  Ref<Button> button = instance()->InstallationPutBtn->Get<Button>();
  if (!button) return;
  button->interactable = interactable;
  button->Get<Image>()->colour = interactable ? Colour() : Colour(.5f, .5f, .5f);
  button->Child("Why")->SetActive(!interactable);
}
