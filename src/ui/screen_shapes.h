#pragma once
#include "app/engine.h"

// What makes scenes fit screens of other shapes. One wider than 9:5 is "wide".

// The world keeps its width on every screen.
class AutoResizeCamera : public Component {
 public:
  FIELDS(resizeWidth)
  float resizeWidth = 1280;
  void Resize();

  // Anew in the next frame.
  void ForceUpdate();

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  Vec2i lastScreen_;
};

// The camera beside it shows less height on wide screens.
class CameraFovAdjust : public Component {
 public:
  FIELDS()
 protected:
  void OnCreate() override;
};

// Moves its object on a wide screen.
class SetReferencePosition : public Component {
 public:
  FIELDS(_addPosition)
  Vec3 _addPosition{0, 20, 0};

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  // Follows the shape of the window, which may change.
  void Fit();

  bool moved_ = false;
};

// The same, up or down only.
class AdjustmentGameObjectPosiPhoneX : public Component {
 public:
  FIELDS(addOffsetPosY)
  float addOffsetPosY = 20;

 protected:
  void OnStart() override;
};

// Makes its canvas 1440 units wide on a wide screen.
class SetReferenceResolution : public Component {
 public:
  FIELDS(isFooter, footerOffsetPosY)
  bool isFooter = false;
  float footerOffsetPosY = 20;

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  // Follows the shape of the window, which may change.
  void Fit();

  std::optional<Vec2> narrowReference_;  // the scaler's own, while the screen is wide
};
