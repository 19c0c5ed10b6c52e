#include "ui/blur_post_effect.h"

#include <algorithm>

REGISTER(BlurPostEffectSetting, Component)

void BlurPostEffectSetting::OnLateUpdate() {
  constexpr float kWhole = .001f;
  if (Ref<Camera> camera = Get<Camera>()) camera->blur = std::clamp(PixelSize / kWhole, 0.f, 1.f);
}

void BlurPostEffectSetting::OnDisable() {
  if (Ref<Camera> camera = Get<Camera>()) camera->blur = 0;
}
