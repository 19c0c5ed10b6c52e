#pragma once
#include "app/engine.h"

// A knob on a drawn track.
class ImageSlider : public Component {
 public:
  FIELDS(SliderCenterTransform, FillImage, StartPosition, EndPosition, OnSliderValueChanged, OnSliderBeginDrag,
         OnSliderEndDrag, OnSliderClick, OnSliderRelease)
  Ref<Rect> SliderCenterTransform;
  Ref<Image> FillImage;
  Vec3 StartPosition, EndPosition;
  Event<void()> OnSliderValueChanged, OnSliderBeginDrag, OnSliderEndDrag, OnSliderClick, OnSliderRelease;

  // 0 to 1.
  float GetSliderValue() const;

  void SetSliderValue(float);

  // Takes the value under the pointer, as a drag would.
  void OnSliderClicked();

 protected:
  void OnCreate() override;

 private:
  bool dragged_ = false;
};
