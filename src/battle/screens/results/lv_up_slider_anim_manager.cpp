#include "battle/screens/results/lv_up_slider_anim_manager.h"
#include <algorithm>
#include <cmath>

REGISTER(LvUpSliderAnimManager, Component)

namespace {
constexpr float SlowestStep = .01f;  // of a level, in a frame

// Both return true at the end.
bool Step(LvUpSliderAnim& anim, bool tapped) {
  const float left = anim.GetValue - anim.ElapsedValue;
  const float inTime = anim.TimeLimit > 0 ? anim.GetValue * Clock::smoothDelta / anim.TimeLimit : left;
  const float step = std::max(anim.MaxValue * SlowestStep, inTime);
  const bool ends = tapped || step >= left;
  anim.ElapsedValue = ends ? anim.GetValue : anim.ElapsedValue + step;
  anim.CurrnetValue = ends ? anim.RemainingValue : anim.CurrnetValue + step;

  while (anim.MaxValue > 0 && anim.CurrnetValue >= anim.MaxValue) {
    const float finished = anim.MaxValue;
    anim.RemainingValue -= finished;
    ++anim.CurrentLv;
    anim.OnLvUpCallback(anim);
    anim.CurrnetValue -= finished;
  }
  anim.SetSliderValue(anim.CurrnetValue);
  anim.OnLvValueChangedCallback(anim);
  if (ends) anim.OnFinCallback(anim);
  return ends;
}

bool Step(NumAnim& anim, bool tapped) {
  anim.TimeElapsed = tapped ? anim.TimeLimit : anim.TimeElapsed + Clock::delta;
  const bool ends = anim.TimeElapsed >= anim.TimeLimit;
  const double part = ends ? 1 : anim.TimeElapsed / anim.TimeLimit;
  anim.CurrentValue = int(std::lerp(double(anim.StartValue), double(anim.EndValue), part));
  anim.OnValueChangedCallback(anim);
  if (ends) anim.OnFinCallback(anim);
  return ends;
}

// From the last to the first, so that what a listener adds begins in the next frame.
template <class Anim>
void StepAll(std::list<Anim>& anims, bool tapped) {
  for (auto anim = anims.end(); anim != anims.begin();) {
    --anim;
    if (Step(*anim, tapped)) anim = anims.erase(anim);
  }
}
}  // namespace

void LvUpSliderAnim::SetSliderValue(float value) {
  CurrnetValue = value;
  if (SliderImage) SliderImage->fill = MaxValue > 0 ? std::clamp(value / MaxValue, 0.f, 1.f) : 1;
}

float LvUpSliderAnim::GetSliderValue() const { return SliderImage->fill * MaxValue; }

void LvUpSliderAnimManager::AddLvUpSliderAnim(Ref<Image> sliderImage, int oriLv, float startValue, float maxValue,
                                              float getValue, float timeLimit, LvUpSliderAnim::Listener onValueChange,
                                              LvUpSliderAnim::Listener onLvUp, LvUpSliderAnim::Listener onFin) {
  if (getValue <= 0) return;
  lvUpSliderAnimList.push_back({.SliderImage = sliderImage,
                                .StartValue = startValue,
                                .RemainingValue = startValue + getValue,
                                .MaxValue = maxValue,
                                .GetValue = getValue,
                                .OriLv = oriLv,
                                .CurrentLv = oriLv,
                                .TimeLimit = timeLimit,
                                .OnLvValueChangedCallback = onValueChange,
                                .OnLvUpCallback = onLvUp,
                                .OnFinCallback = onFin});
  lvUpSliderAnimList.back().SetSliderValue(startValue);
}

void LvUpSliderAnimManager::AddNumAnim(int startValue, int endValue, float timeLimit, NumAnim::Listener onValueChanged,
                                       NumAnim::Listener onFin) {
  if (startValue == endValue) return;
  numAnimList.push_back({.StartValue = startValue,
                         .EndValue = endValue,
                         .CurrentValue = startValue,
                         .TimeLimit = timeLimit,
                         .OnValueChangedCallback = onValueChanged,
                         .OnFinCallback = onFin});
}

void LvUpSliderAnimManager::OnUpdate() {
  if (stopRefresh) return;
  const bool tapped = Pointer::Pressed();
  const bool hadGauges = !lvUpSliderAnimList.empty();
  StepAll(lvUpSliderAnimList, tapped);
  if (hadGauges && lvUpSliderAnimList.empty()) updateFinCallback();
  StepAll(numAnimList, tapped);
}
