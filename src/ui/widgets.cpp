#include "ui/widgets.h"

#include <algorithm>
#include <cstdlib>

#include "app/device.h"
#include "assets/asset_bundle_manager.h"

REGISTER(SimpleItemView, Component)
REGISTER(ButtonExtention, Button, ResetEvent)
REGISTER(Modal, TouchCatcher)
REGISTER(ImageSlider, Component, OnSliderClicked)
REGISTER(SetGrayOutMaterials, Component, SetGrayOut, SetGrayIn)
REGISTER(UsuallyCanvasAnimation, Component)
REGISTER(WindowController, Component)
REGISTER(WindowControllerUI, Button, OnPointerBeforeClick)
REGISTER(AnimController, Component, Play)
REGISTER(AutoLabel, Component)
REGISTER(AutoResizeCamera, Component)
REGISTER(CameraFovAdjust, Component)
REGISTER(rotationUV, Component)
REGISTER(SetReferencePosition, Component)
REGISTER(AdjustmentGameObjectPosiPhoneX, Component)
REGISTER(SetReferenceResolution, Component)
REGISTER(DragParts, Component)

// ---- an item with its number ----------------------------------------------------------------------------------------
void SimpleItemView::Initialize(std::int64_t itemId, std::string number, std::string change) {
  Show(-1, itemId, number, change);
}

void SimpleItemView::Initialize(Utility::Const::ItemType type, std::int64_t id, std::string number) {
  Show(int(type), id, number, {});
}

void SimpleItemView::Show(int type, std::int64_t id, std::string number, std::string change) {
  if (type != type_ || id != id_) {
    if (type == -1)
      AssetBundleManager::GetItemSTexture(id, _itemRawImage);
    else
      AssetBundleManager::GetItemTextureForID(Utility::Const::ItemType(type), id, Utility::Const::Size::S,
                                              _itemRawImage);
  }
  type_ = type;
  id_ = id;
  if (_itemNumText) _itemNumText->text = number;
  if (_changeItemNumText) _changeItemNumText->text = change;
  SetActive(true);
}

void SimpleItemView::SetActive(bool active) {
  if (active == active_) return;
  active_ = active;
  GetObject().SetActive(active);
}

// ---- long press -----------------------------------------------------------------------------------------------------
void ButtonExtention::OnCreate() {
  pressed.Add({this, [this] {
    if (!isPressing_) {
      isEnabledLongPress = true;
      pressingSeconds_ = 0;  // it has counted since the last release
    }
    isPressing_ = true;
    pressedAt_ = Pointer::Position();
    onPointerDown();
  }});
}

void ButtonExtention::OnUpdate() {
  if (isEnabledLongPress) {
    // A button that its own click has hidden has missed the release.
    if (Pointer::Released() || (isPressing_ && !Pointer::Held())) EndPress();
    pressingSeconds_ += Clock::delta;
    const Vec2 way = Pointer::Position() - pressedAt_;
    if (way.x * way.x + way.y * way.y > longPressLimitDiff) EndPress();
  }
  if (isPressing_ && isEnabledLongPress && pressingSeconds_ >= longPressIntervalSeconds) {
    onLongPress();
    isPressing_ = false;
    pressingSeconds_ = 0;
  }
}

void ButtonExtention::EndPress() {
  pressingSeconds_ = 0;
  isEnabledLongPress = isPressing_ = false;
  endLongPress();
}

void ButtonExtention::ResetEvent() {
  pressingSeconds_ = 0;
  isEnabledLongPress = true;
  isPressing_ = false;
}

// ---- a slider of pictures -------------------------------------------------------------------------------------------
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

// ---- looks ----------------------------------------------------------------------------------------------------------
void SetGrayOutMaterials::SetGrayOut() {
  if (graphics_.empty()) {
    graphics_ = GetObject().AllBelow<Graphic>(WithHidden);
    for (auto& text : GetObject().AllBelow<Text>()) texts_.push_back({text, text->colour});
  }
  Shared<Material> grey = new Material(Material::Find("UIMaterial"));
  grey->Set("_Bypass", 1);
  for (auto& graphic : graphics_)
    if (graphic) graphic->material = grey;
  for (auto& dark : texts_) {
    if (!dark.text) continue;
    if (!grey_) dark.before = dark.text->colour;
    dark.text->colour = {dark.before.r * .3f, dark.before.g * .3f, dark.before.b * .3f, dark.before.a};
  }
  grey_ = true;
}

void SetGrayOutMaterials::SetGrayIn() {
  if (!grey_) return;
  for (auto& graphic : graphics_)
    if (graphic) graphic->material = {};
  for (auto& dark : texts_)
    if (dark.text) dark.text->colour = dark.before;
  grey_ = false;
}

void AnimController::Play(std::string state) { Get<Animator>()->Play(state); }

void Utility::AnimationPlayer::PlayAnimation(Ref<Animator> animator, const std::string& part) {
  if (const Clip* clip = animator->FindClip(part))
    animator->Play(clip->name, 0, 0);
  else
    Log::Debug("指定のAnimationが存在しません");
}

std::string AutoLabel::GetText(int pattern) {
  return pattern >= 0 && pattern <= 3 ? "オート再生中" + std::string(std::size_t(pattern), '.') : "";
}

void AutoLabel::OnUpdate() {
  time_ += Clock::delta;
  if (time_ <= changeTime) return;
  time_ = 0;
  dots_ = (dots_ + 1) % 4;
  autoLabel->text = GetText(dots_);
}

void rotationUV::OnFixedUpdate() {
  Ref<Image> image = Get<Image>();
  if (!image) return;
  Material& material = image->material ? *image->material : image->OwnMaterial();  // all that share it turn along
  material.Set("_Angle", rotationValue / 180 * 3.14f);
}

// ---- opening and closing --------------------------------------------------------------------------------------------
namespace {
template <class Controller>
void SwitchWindows(Controller& controller) {
  if (controller.CloseObject) controller.CloseObject->SetActive(false);
  if (controller.OpenObject) controller.OpenObject->SetActive(true);
  if (controller.selfClose) controller.GetObject().SetActive(false);
}
}  // namespace

void WindowController::OnCreate() {
  GetObject().GetOrAdd<PointerEvents>()->click.Add({this, [this](const PointerEvent&) { Switch(); }});
  if (nonActiveFirst) GetObject().SetActive(false);
}

void WindowController::Switch() {
  OnClick();
  SwitchWindows(*this);
}

void WindowControllerUI::OnCreate() {
  clicked.Add({this, &WindowControllerUI::OnPointerBeforeClick});
  if (nonActiveFirst) GetObject().SetActive(false);
}

void WindowControllerUI::OnPointerBeforeClick() { SwitchWindows(*this); }

void UsuallyCanvasAnimation::StartOutAnimation(Callback<void()> done) {
  for (auto& side : {_leftAnimator, _rightAnimator}) side->Play("Out");
  StartWait(done);
}

void UsuallyCanvasAnimation::StartWait(Callback<void()> done) {
  if (waits_) {
    next_ = done;
    return;
  }
  waits_ = true;
  waited_ = 0;
  done_ = done;
}

void UsuallyCanvasAnimation::OnUpdate() {
  if (!waits_) return;
  waited_ += Clock::delta;
  if (waited_ < .1f) return;
  std::exchange(done_, {})();
  waits_ = false;
  if (next_) StartWait(std::exchange(next_, {}));
}

void UsuallyCanvasAnimation::OnDisable() { waits_ = false; }

// ---- screens of other shapes ----------------------------------------------------------------------------------------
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

void SetReferencePosition::OnStart() {
  if (Utility::Device::CheckDeviceAspect()) GetObject().SetLocalPosition(GetObject().LocalPosition() + _addPosition);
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

// ---- pieces on a slanted grid ---------------------------------------------------------------------------------------
void DragParts::OnStart() {
  const std::string& name = GetObject().name;
  if (auto x = name.rfind('x'); x != std::string::npos && x > name.rfind('_') + 1)
    rows_ = float(std::atof(name.c_str() + x + 1));
  GetObject().GetOrAdd<PointerEvents>()->drag.Add({this, &DragParts::OnDrag});
}

void DragParts::OnDrag(const PointerEvent& event) {
  const Vec3 at = GetObject().LocalPosition();
  Ref<Rect> space = GetObject().Parent()->Get<Rect>();  // cells are counted in units of the canvas, not in pixels
  const Vec2 before = event.at - event.delta;
  pending_ = pending_ + space->ToLocal({event.at.x, event.at.y, 0}) - space->ToLocal({before.x, before.y, 0});
  Vec2 move;
  if (pending_.x > gridW) {
    pending_.x -= gridW;
    move.x = gridW;
  }
  if (pending_.x < -gridW) {
    pending_.x += gridW;
    move.x = -gridW;
  }
  if (pending_.y > gridH) {
    pending_.y -= gridH;
    move = {-addGridW, gridH};  // a row further is also a step sideways
  }
  if (pending_.y < -gridH) {
    pending_.y += gridH;
    move = {addGridW, -gridH};
  }
  if (at.y + move.y > 0 || at.y + move.y < -(7 - rows_) * gridH) {
    pending_ = {};
    return;
  }
  GetObject().SetLocalPosition(at + Vec3{move.x, move.y, 0});
}
