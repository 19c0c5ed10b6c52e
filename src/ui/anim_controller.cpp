#include "ui/anim_controller.h"

REGISTER(AnimController, Component, Play)

void AnimController::Play(std::string state) { Get<Animator>()->Play(state); }

void Utility::AnimationPlayer::PlayAnimation(Ref<Animator> animator, const std::string& part) {
  if (const Clip* clip = animator->FindClip(part))
    animator->Play(clip->name, -1, 0);
  else
    Log::Debug("指定のAnimationが存在しません");
}
