#include "events/area/event_area_bg_controller.h"

#include "assets/asset_bundle_manager.h"
#include "net/client_api.h"

REGISTER(EventArea::EventAreaBgController, Component)

namespace EventArea {
namespace {
constexpr int kLightsLayer = 1;
constexpr float kNightAmount = .4f;
}  // namespace

void EventAreaBgController::Initialize(std::int64_t eventId, Ref<Camera> camera) {
  _backCanvasTransform = GetObject().FindBelow("BgBackCanvas");
  _frontCanvasTransform = GetObject().FindBelow("BgFrontCanvas");
  for (const auto& canvas : {_backCanvasTransform, _frontCanvasTransform})
    if (canvas) canvas->Get<Canvas>()->camera = camera;
  if (_timeStatusTransform) return;

  const auto time = Utility::ClientAPI::GetTimeStatus();
  const bool isNoon = time == Utility::Const::TimeStatus::NOON;
  AssetBundleManager::GetEventAreaBgPrefab(
      eventId, time, {this, [this, isNoon](Ref<TemplateAsset> part) { PlacePart(part, isNoon); }});
}

void EventAreaBgController::PlacePart(Ref<TemplateAsset> part, bool isNoon) {
  if (!part || _timeStatusTransform) return;
  _timeStatusTransform = Copy(part->root, _backCanvasTransform->Child("Bg"), Keep::Nothing);
  TurnWheel(isNoon);
  for (const auto& image : _timeStatusTransform->AllBelow<Image>(WithHidden))
    if (image->GetObject().name == "Cmn_AreaBgMountain") image->OwnMaterial().Set("_Amount", isNoon ? 0 : kNightAmount);
}

// By the rank: asking for the wheel's status would use up the opening ceremony that the map is waiting to show.
void EventAreaBgController::TurnWheel(bool isNoon) {
  _ferrisWheelAnimator = _timeStatusTransform->Get<Animator>("Bg/MiddleView01/FerrisWheelMain/Adjustment");
  if (!_ferrisWheelAnimator) return;
  const bool open = Utility::ClientAPI::GetParkRank() >= Utility::Const::FERRIS_WHEEL_OPEN_LEVEL;
  _ferrisWheelAnimator->Play(open ? "Loop" : "Stop", 0, 0);
  _ferrisWheelAnimator->Play(open && !isNoon ? "On" : "Off", kLightsLayer, 0);
}
}  // namespace EventArea
