#include "home/profile/card_zoom.h"

#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "cards/widgets/common_card_ll.h"

REGISTER(CardZoom, Component, Turn)

void CardZoom::Turn() {
  Ref<Animator> animator = Get<Animator>();
  if (!animator->Finished()) return;  // still on its way
  Set(!forward_);
  AudioManager::Play("SE_Common", forward_ ? "SE_Hero_CardTap" : "SE_00CMN_0004_PopClose");
  animator->Play(forward_ ? "In" : "Out", 0, 0);
}

void CardZoom::Reset() {
  Set(false);
  Get<Animator>()->Play("Rest", 0, 1);
}

void CardZoom::OnDisable() { Set(false); }

void CardZoom::Set(bool forward) {
  if (forward == forward_) return;
  forward_ = forward;
  const Callback<void()> back{this, &CardZoom::Turn};
  if (forward)
    UnityAndroid::StackEscapeCallback(back);
  else
    UnityAndroid::ReleaseEscapeCallback(back);
  // The picture alone.
  if (Ref<CommonCardLL> card = GetObject().GetBelow<CommonCardLL>()) {
    card->SetNamebase(!forward);
    card->SetHeroName(!forward);
  }
}
