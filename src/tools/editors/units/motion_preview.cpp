#include "tools/editors/units/motion_preview.h"

REGISTER(MotionPreview, Component)

Ref<MotionPreview> MotionPreview::Attach(Ref<Object> figure, const BattleUnitAnimationData* record,
                                         const std::string& animDataFileName) {
  const Ref<MotionPreview> preview = figure->Add<MotionPreview>();
  preview->animator = figure->GetBelow<Animator>();
  if (!preview->animator) preview->animator = figure->Add<Animator>();
  preview->player = new BattleUnitAnimation(preview->animator, record, animDataFileName);
  return preview;
}

void MotionPreview::Play(BattleAnimType motion, float from) {
  player->ChangeAnimatorSpeed(1);
  player->Play(motion, from);
}

void MotionPreview::Hold(BattleAnimType motion, float at, bool firePassedKeys) {
  player->Play(motion, at, !firePassedKeys);
  player->ChangeAnimatorSpeed(0);
  hasNewPose_ = true;
}

void MotionPreview::OnLateUpdate() {
  // A pose that is held right on a key would fire it in every frame.
  if (!IsRunning() && !hasNewPose_) return;
  hasNewPose_ = hasNewPose_ && animator->Pending();
  player->Update();
  if (idles && player->IsCurrentAnimFinPlay()) player->Play(BattleAnimType::IDLE);
}
