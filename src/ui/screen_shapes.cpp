#include "ui/screen_shapes.h"

#include "app/device.h"

REGISTER(AutoResizeCamera, Component)
REGISTER(CameraFovAdjust, Component)
REGISTER(SetReferencePosition, Component)
REGISTER(AdjustmentGameObjectPosiPhoneX, Component)
REGISTER(SetReferenceResolution, Component)

void AutoResizeCamera::OnStart() {
  lastScreen_ = Screen::Size();
  Resize();
}

void AutoResizeCamera::OnUpdate() {
  const Vec2i now = Screen::Size();  // a window can also change its height alone
  if (now.x == lastScreen_.x && now.y == lastScreen_.y) return;
  lastScreen_ = now;
  Resize();
}

void AutoResizeCamera::ForceUpdate() { lastScreen_ = {}; }

void AutoResizeCamera::Resize() {
  const float width = Utility::Device::CheckDeviceAspect() ? 1440 : resizeWidth;
  Get<Camera>()->size = float(Screen::Size().y) / float(Screen::Size().x) * width * .5f * .01f;
}

void CameraFovAdjust::OnCreate() {
  Ref<Camera> camera = Get<Camera>();
  camera->size = 1 / (float(Screen::Size().x) / float(Screen::Size().y) / 1.3333334f) * camera->size;
}

void SetReferencePosition::OnStart() { Fit(); }

void SetReferencePosition::OnUpdate() { Fit(); }

void SetReferencePosition::Fit() {
  const bool wide = Utility::Device::CheckDeviceAspect();
  if (std::exchange(moved_, wide) == wide) return;
  const Vec3 place = GetObject().LocalPosition();
  GetObject().SetLocalPosition(wide ? place + _addPosition : place - _addPosition);
}

void AdjustmentGameObjectPosiPhoneX::OnStart() {
  if (Utility::Device::CheckDeviceAspect())
    GetObject().SetLocalPosition(GetObject().LocalPosition() + Vec3{0, addOffsetPosY, 0});
}

void SetReferenceResolution::Fit() {
  const bool wide = Utility::Device::CheckDeviceAspect();
  if (wide == narrowReference_.has_value()) return;
  Ref<CanvasScaler> scaler = Get<CanvasScaler>();
  if (!scaler) return;
  if (wide)
    narrowReference_ = std::exchange(scaler->reference, {1440, 960});
  else
    scaler->reference = *std::exchange(narrowReference_, {});
}

void SetReferenceResolution::OnUpdate() { Fit(); }

void SetReferenceResolution::OnStart() {
  Fit();
  if (!Utility::Device::CheckDeviceAspect()) return;
  Ref<Object> first = GetObject().Child(0);
  if (isFooter && Utility::Device::CheckiPhoneX() && first)
    first->SetLocalPosition(first->LocalPosition() + Vec3{0, footerOffsetPosY, 0});
}
