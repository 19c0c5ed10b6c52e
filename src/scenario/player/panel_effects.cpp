// Fades, wipes and waits of the scenario's screen.
#include "scenario/player/adv_panel_base.h"
#include "scenario/stage/adv_effect.h"
#include "scenario/stage/shake.h"

namespace AdvEngine {
namespace {
constexpr float kFadeSeconds = 1;
}

void AdvPanelBase::SetOpacity(Ref<Image> image, float opacity) {
  image->GetObject().GetOrAdd<Group>()->opacity = opacity;
}

Task AdvPanelBase::CrossFade(Ref<Image> image, float opacity, float seconds) {
  const float now = image->GetObject().GetOrAdd<Group>()->opacity;
  co_await Tween(now, opacity, seconds, Ease::linear, {this, [image](float value) { SetOpacity(image, value); }});
}

Task AdvPanelBase::FadeIn(Callback<void()> complete) {
  fadeBg->colour = Colour();
  SetOpacity(fadeBg, 0);
  fadeBg->GetObject().SetActive(true);
  co_await CrossFade(fadeBg, 1, kFadeSeconds);
  fadeBg->GetObject().SetActive(false);
  SetOpacity(mBgImage, 1);
  mBgImage->picture = fadeBg->picture;
  mBgImage->material = std::exchange(fadeBg->material, {});
  mBgImage->GetObject().SetActive(true);
  complete();
}

Task AdvPanelBase::FadeOut(Callback<void()> complete) {
  co_await CrossFade(mBgImage, 0, kFadeSeconds);
  complete();
}

Task AdvPanelBase::StillFadeIn(Callback<void()> complete) {
  mStillImage->colour = Colour();
  SetOpacity(mStillImage, 0);
  mStillImage->GetObject().SetActive(true);
  co_await CrossFade(mStillImage, 1, kFadeSeconds);
  complete();
}

Task AdvPanelBase::StillFadeOut(Callback<void()> complete) {
  co_await CrossFade(mStillImage, 0, kFadeSeconds);
  mStillImage->GetObject().SetActive(false);
  mStillImage->picture = {};
  complete();
}

Task AdvPanelBase::FrontFadeIn(float spd) {
  SetOpacity(mTransitionEffectFade, 0);
  co_await CrossFade(mTransitionEffectFade, 1, spd);
  co_await FrontFadeOut(spd, {this, [this] { fadeFlg = false; }});
}

Task AdvPanelBase::FrontFadeOut(float spd, Callback<void()> callback) {
  co_await CrossFade(mTransitionEffectFade, 0, spd);
  mTransitionEffectFade->colour = Colour();
  callback();
}

Task AdvPanelBase::Flash(float spd) {
  flash->GetObject().SetActive(true);
  SetOpacity(flash, 1);
  co_await CrossFade(flash, 0, spd);
  flash->colour = Colour();
  flash->GetObject().SetActive(false);
  fadeFlg = false;
}

Task AdvPanelBase::SepiaFade(float from, float to, float time, Callback<void()> complete, std::string SetBg) {
  (SetBg == "FRONT" ? mBgImage : fadeBg)->material = sepiaMaterial;
  SepiaFadeUpdate(from);
  co_await Tween(from, to, time, Ease::linear, {this, &AdvPanelBase::SepiaFadeUpdate}, complete);
}

void AdvPanelBase::SepiaFadeUpdate(float value) { sepiaMaterial->Set("_Blend", value); }

Task AdvPanelBase::TransitionFadeIn() {
  co_await Tween(1, 0, kFadeSeconds, Ease::linear, {this, &AdvPanelBase::UpdateTransition});
}

Task AdvPanelBase::TransitionFadeOut(Callback<void()> complete) {
  co_await Tween(0, 1, kFadeSeconds, Ease::linear, {this, &AdvPanelBase::UpdateTransition}, complete);
}

void AdvPanelBase::UpdateTransition(float value) {
  if (mTransitionEffectFade->material) mTransitionEffectFade->material->Set("_Range", value);
}

Task AdvPanelBase::WaitCommand(float waitTime, Callback<void()> action) {
  co_await RealSeconds(waitTime);
  action();
}

Task AdvPanelBase::AnimationEnd(Ref<Animator> anime, Callback<void()> complete) {
  co_await Until([anime] { return !anime || anime->State().time >= 1; });
  complete();
}

Ref<Object> AdvPanelBase::GetShakeObjectInfo(const std::string& str) const {
  if (str == "WINDOW" || str == "SCREEN") return mWindowCanvas;
  return str == "ACTORS" ? actorContent : Ref<Object>();
}

Ref<Shake> AdvPanelBase::CreateShake(const std::string& objName) { return Object::Create(objName)->Add<Shake>(); }

Colour AdvPanelBase::ToColor(const std::string& htmlString) { return Colour(htmlString.c_str()); }

void AdvPanelBase::AllPlayEffect() {
  if (Effects->ChildCount() < 2) return;
  for (Ref<AdvEffect> effect : Effects->AllBelow<AdvEffect>()) effect->SetStartNum(0);
}
}  // namespace AdvEngine
