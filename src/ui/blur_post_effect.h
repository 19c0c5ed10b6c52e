#pragma once
#include "app/engine.h"

// Beside a camera: blurs what it shows while this is enabled and its size is above 0.
class BlurPostEffectSetting : public Component {
 public:
  FIELDS(PixelSize)
  float PixelSize = .001f;  // part of the screen's width; the blur is whole from a thousandth on

  bool IsEnabledAndSupported() const { return Enabled() && PixelSize > 0; }

 protected:
  void OnLateUpdate() override;
  void OnDisable() override;
};
