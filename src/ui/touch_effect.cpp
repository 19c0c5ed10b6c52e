#include "ui/touch_effect.h"

#include "assets/audio_manager.h"

REGISTER(TouchEffect, Component)
REGISTER(ParticleAutoDestroy, Component)

namespace {
Lasting<bool, true> activation;
}

bool TouchEffect::switchActivation() { return *activation; }

void TouchEffect::SetSwitchActivation(bool on) {
  *activation = on;
  if (self_) self_->GetObject().SetActive(on);
}

void TouchEffect::OnCreate() { self_ = this; }

void TouchEffect::OnUpdate() {
  if (!PlayTouchEffect) return;
  if (Pointer::Pressed() && switchActivation()) {
    AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0001_TapSE");
    StartTask(PlayEffect(Pointer::Position()), "Burst");
  }
  if (Pointer::Released()) AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0002_TapSE_b");
}

Task TouchEffect::PlayEffect(Vec2 at) {
  Ref<Object> burst;
  if (idle_.empty()) {
    burst = Copy(Templates::Get("Common/TapEffect"), GetObject());
  } else {
    burst = idle_.back();
    idle_.pop_back();
  }
  Finally rest([this, burst] {  // also when the effect is switched off meanwhile
    if (!burst) return;
    burst->SetActive(false);
    idle_.push_back(burst);
  });
  const Vec2 place = Get<Rect>()->ToLocal({at.x, at.y, 0});
  burst->SetLocalPosition({place.x, place.y, 0});
  for (auto& particles : burst->AllBelow<ParticleSystem>(WithHidden)) particles->unscaled = true;
  burst->SetActive(true);
  Ref<ParticleSystem> root = burst->Get<ParticleSystem>();
  co_await Frames(std::max(1, Clock::targetFps * int(root->duration)));
  root->Stop();
}

void ParticleAutoDestroy::OnStart() {
  After(Get<ParticleSystem>()->duration, {this, [this] { Destroy(GetObject()); }});
}
