#include "tools/editors/timeline/timeline_ui.h"

#include <fmt/format.h>

#include "tools/editors/controls.h"

using namespace EditorControls;

REGISTER(TimelineUI, Component, OnTimeCurrentValueChanged, OnTimelineSliderValueChanged, OnPreviousKeyBtnClicked,
         OnNextKeyBtnClicked, OnTimeScaleBtnClicked, OnPlayTimeSettingDropdownChanged)
REGISTER(KeySignDragObject, Component)

// ---- the time ----

void TimelineUI::InitializeSlider(float minValue, float maxValue) {
  TimelineSlider->low = minValue;
  TimelineSlider->high = maxValue;
  sliderLength = maxValue - minValue;
  TimeEndText->text = NumberText(sliderLength);
  ShowTime(Time());
}

void TimelineUI::ShowTime(float time) {
  const auto [low, high] = std::minmax(TimelineSlider->low, TimelineSlider->high);
  shownTime_ = TimelineSlider->value = std::clamp(time, low, high);
  if (!TimeCurrentInputField->Editing()) Write(*TimeCurrentInputField, NumberText(shownTime_));
}

void TimelineUI::Seek(float time) {
  ShowTime(time);
  sought();
}

void TimelineUI::OnTimelineSliderValueChanged() {
  if (Time() != shownTime_) Seek(Time());
}

void TimelineUI::OnTimeCurrentValueChanged() {
  if (const auto typed = NumberIn(TimeCurrentInputField->text))
    Seek(*typed);
  else
    ShowTime(Time());
}

void TimelineUI::OnTimeScaleBtnClicked() { Clock::scale = Clock::scale == 1 ? 2 : 1; }

void TimelineUI::OnPlayTimeSettingDropdownChanged() { PlaySetting = PlayTimeSetting(PlayTimeSettingDropdown->value); }

// ---- signs ----

void TimelineUI::initializeKeySignInfo(const TimelineEditorUtility::Vocabulary& kinds) {
  colours_.clear();
  for (const auto& kind : kinds) {
    colours_.push_back(kind.colour);
    const Ref<Text> label = Copy(KeySignInfoTemplate, KeySignInfoRoot)->Get<Text>();
    label->text = kind.name;
    label->colour = kind.colour;
    const bool isDark = kind.colour.r + kind.colour.g < .2f;  // as the strip is
    if (!isDark) label->outline = 0;
    label->Get<Rect>()->size.x = label->Preferred().x + 4;
  }
}

Colour TimelineUI::colourOf(int keyType) const {
  return std::size_t(keyType) < colours_.size() ? colours_[std::size_t(keyType)] : Colour();
}

void TimelineUI::AddKeySign(float time, Colour keySignColor, Callback<void(float)> signBtnClicked) {
  const Ref<Object> sign = Copy(KeySignTemplate, KeySignRoot);
  const float part = sliderLength > 0 ? std::clamp(time / sliderLength, 0.f, 1.f) : 0;
  sign->name = fmt::format("Sign{}", sign->Index());
  sign->Get<Rect>()->pos = {(part - .5f) * TimelineSlider->Get<Rect>()->Size().x, 0};
  sign->Get<Image>("Colour")->colour = keySignColor;
  sign->Get<Button>()->clicked.Set({this, [this, time, signBtnClicked] { onKeySignBtnClicked(time, signBtnClicked); }});
  const Ref<KeySignDragObject> drag = sign->Get<KeySignDragObject>();
  drag->TimelineUI = this;
  drag->time = time;
  markSelectedSign();
}

void TimelineUI::RemoveAllKeySign() {
  for (Ref<Object> sign : KeySignRoot->Children()) DestroyNow(sign);
}

float TimelineUI::GetSliderTime(Ref<Object> keySignGo) const {
  return sliderLength * (keySignGo->Get<Rect>()->pos.x / TimelineSlider->Get<Rect>()->Size().x + .5f);
}

void TimelineUI::onKeySignBtnClicked(float time, Callback<void(float)> callback) {
  ShowTime(time);
  ChooseKeySign(time);
  callback(time);
}

void TimelineUI::ChooseKeySign(float time) {
  CurrentSelectedKeySignTime = time;
  Write(*KeySignInputField, NumberText(time));
  markSelectedSign();
}

void TimelineUI::markSelectedSign() {
  for (Ref<KeySignDragObject> sign : KeySignRoot->AllBelow<KeySignDragObject>())
    sign->Child("Chosen")->SetActive(KeyFrames::SameTime(sign->time, CurrentSelectedKeySignTime));
}

void TimelineUI::stepToSign(float direction) {
  if (KeySignRoot->ChildCount() == 0) return;
  if (CurrentSelectedKeySignTime < 0) KeySignRoot->Child(0)->Get<Button>()->clicked();

  Ref<KeySignDragObject> nearest;
  float best = 10000;  // seconds
  for (Ref<KeySignDragObject> sign : KeySignRoot->AllBelow<KeySignDragObject>()) {
    const float distance = (sign->time - CurrentSelectedKeySignTime) * direction;
    if (distance <= 0 || distance >= best || KeyFrames::SameTime(sign->time, CurrentSelectedKeySignTime)) continue;
    nearest = sign;
    best = distance;
  }
  if (nearest) nearest->Get<Button>()->clicked();
}

// ---- dragging ----

void KeySignDragObject::OnCreate() {
  const Ref<PointerEvents> pointer = GetObject().GetOrAdd<PointerEvents>();
  pointer->drag.Add({this, &KeySignDragObject::OnDrag});
  pointer->endDrag.Add({this, &KeySignDragObject::OnEndDrag});
}

void KeySignDragObject::OnDrag(const PointerEvent& pointer) {
  Get<Button>()->interactable = false;  // the drop is no click
  const Ref<Rect> slider = TimelineUI->TimelineSlider->Get<Rect>();
  const float half = slider->Size().x / 2;
  Get<Rect>()->pos.x = std::clamp(slider->ToLocal(pointer.at).x, -half, half);
}

void KeySignDragObject::OnEndDrag(const PointerEvent&) {
  Get<Button>()->interactable = true;
  TimelineUI->OnEndDragEvent(GetObject(), time);
}
