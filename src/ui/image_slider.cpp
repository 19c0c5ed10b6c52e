#include "ui/image_slider.h"

#include <algorithm>

REGISTER(ImageSlider, Component, OnSliderClicked)

// The ends of a track count from its middle, wherever its pivot lies.
static float MiddleOf(Ref<Rect> rect) { return rect ? (.5f - rect->at.pivot.x) * rect->Size().x : 0; }

void ImageSlider::OnCreate() {
  Ref<PointerEvents> pointer = GetObject().GetOrAdd<PointerEvents>();
  pointer->down.Add({this, [this](const PointerEvent&) { OnSliderClick(); }});
  pointer->up.Add({this, [this](const PointerEvent&) { OnSliderRelease(); }});
  pointer->drag.Add({this, [this](const PointerEvent&) {
    if (!std::exchange(dragged_, true)) OnSliderBeginDrag();
    OnSliderClicked();
  }});
  pointer->endDrag.Add({this, [this](const PointerEvent&) {
    dragged_ = false;
    OnSliderClicked();
    OnSliderEndDrag();
  }});
}

float ImageSlider::GetSliderValue() const { return FillImage->fill; }

void ImageSlider::SetSliderValue(float value) {
  value = std::clamp(value, 0.f, 1.f);
  if (FillImage->fill == value) return;
  Vec3 knob = GetObject().LocalPosition();
  knob.x = MiddleOf(GetObject().Parent()->Get<Rect>()) + StartPosition.x + (EndPosition.x - StartPosition.x) * value;
  GetObject().SetLocalPosition(knob);
  FillImage->fill = value;
  OnSliderValueChanged();
}

void ImageSlider::OnSliderClicked() {
  const Vec2 at = Pointer::Position();
  const float x = SliderCenterTransform->ToLocal({at.x, at.y, 0}).x - MiddleOf(SliderCenterTransform);
  SetSliderValue((x - StartPosition.x) / (EndPosition.x - StartPosition.x));
}
