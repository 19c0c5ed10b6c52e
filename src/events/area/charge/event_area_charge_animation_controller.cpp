#include "events/area/charge/event_area_charge_animation_controller.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/charge/event_area_charge_result_pop_up.h"
#include "events/area/event_area_rules.h"
#include "events/area/event_area_ui_manager.h"
#include "home/shell/header_controller.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(EventArea::EventAreaChargeAnimationController, Component)

namespace EventArea {
namespace {
// How the show goes.
struct Script {
  const char *in, *out;
  const char* sound;
  float secondsToReaction;
  const char* reaction;
};

constexpr Script kSuccess{"SuccessIn", "SuccessOut", "SE_ParkEvent_01_Success", .65f, "joy"};
constexpr Script kFailure{"FailIn", "FailOut", "SE_ParkEvent_02_Fale", 1, "upset"};

const Script& ScriptOf(bool success) { return success ? kSuccess : kFailure; }
}  // namespace

void EventAreaChargeAnimationController::Initialize(ChargeOutcome outcome, Shared<Picture> attractionTexture,
                                                    Ref<Object> unitObject, Callback<void()> onCharge) {
  StopTasks();
  _onCharge = onCharge;
  _isSuccess = outcome.chargeResponse.isSuccess;
  _maxPoint = std::max(outcome.maxPoint, 1);
  const float full = float(_maxPoint);
  _currentPoint = std::min(outcome.currentPoint, full);
  _resultPoint = _isSuccess ? full : std::min(outcome.resultPoint, full);
  _outcome = std::move(outcome);
  _attractionRawImage->picture = attractionTexture;
  _attractionOnActRawImage->picture = attractionTexture;

  Destroy(_unitObject);
  _unitObject = unitObject ? Copy(unitObject, _unitParent) : Ref<Object>();
  _unitAnimator = _unitObject ? _unitObject->GetBelow<Animator>(WithHidden) : Ref<Animator>();
  _isPlayUnitAnimation = false;
  SetGauge();
  _animator->GetObject().SetActive(true);
}

void EventAreaChargeAnimationController::StartAnimation(Ref<EventAttractionView> view) {
  _eventAttractionView = view;
  StartTask(Animating());
}

Task EventAreaChargeAnimationController::Animating() {
  co_await NextFrame();
  const Script& script = ScriptOf(_isSuccess);
  if (_unitObject) Common::SpineManager::HideSpineShadowColor(_unitObject);
  if (_unitAnimator) _unitAnimator->Play("normal", 0, 0);
  ShowArea(false);
  _emotionIconObject->SetActive(true);
  _animator->Play(script.in, 0, 0);
  AudioManager::Play("SE_Common", script.sound);
  StartTask(UpdateGauge());

  co_await Seconds(script.secondsToReaction);
  PlayUnitAnimation();
  co_await NextFrame();
  co_await TouchWait();
}

// Header, footer and back key come and go with the area.
void EventAreaChargeAnimationController::ShowArea(bool shown) {
  if (std::exchange(_isAreaShown, shown) == shown) return;
  HeaderController::instance()->SetParkRankAnimation(shown);
  for (const auto& part : {_unitCmaraObject, _eventAreaObject, FrontObject, BackObject})
    if (part) part->SetActive(shown);
  const Callback<void()> rest{this, &EventAreaChargeAnimationController::IgnoreBackKey};
  if (shown)
    UnityAndroid::ReleaseEscapeCallback(rest);
  else
    UnityAndroid::StackEscapeCallback(rest);
}

void EventAreaChargeAnimationController::SetGauge() {
  _currentGauge->fill = _currentPoint / float(_maxPoint);
  _resultgauge->fill = _resultPoint / float(_maxPoint);
  _gaugeValueText->text = fmt::format("{}/{}", std::lrint(_currentPoint), _maxPoint);
}

Task EventAreaChargeAnimationController::UpdateGauge() {
  auto step = [this](float point) {
    _currentPoint = point;
    SetGauge();
  };
  co_await Tween(_currentPoint, _resultPoint, ScriptOf(_isSuccess).secondsToReaction, Ease::linear, {this, step});
}

void EventAreaChargeAnimationController::PlayUnitAnimation() {
  if (!_unitAnimator) return;
  _unitAnimator->Play(ScriptOf(_isSuccess).reaction, 0, 0);
  _isPlayUnitAnimation = true;
}

void EventAreaChargeAnimationController::OnUpdate() {
  if (!_isPlayUnitAnimation || _unitAnimator->State().time < 1) return;
  _isPlayUnitAnimation = false;
  _emotionIconObject->SetActive(false);
  _unitAnimator->Play("normal", 0, 0);
}

Task EventAreaChargeAnimationController::TouchWait() {
  co_await Until([] { return Pointer::Released(); });
  _isPlayUnitAnimation = false;
  _emotionIconObject->SetActive(false);
  _animator->Play(ScriptOf(_isSuccess).out, 0, 0);
  co_await Until([this] { return _animator->State().time >= 1; });
  Destroy(_unitObject);

  if (const std::string& earned = _outcome->chargeResponse.reward_id_list; !earned.empty()) _itemReward += earned + ",";
  const Callback<void()> close{this, &EventAreaChargeAnimationController::OnCloseCallback};
  PopUpManager::OpenPopUp<EventAreaChargeResultPopUp>(PopUpManager::PopUpType::EventAreaChargeResult, close)
      ->Show(_eventAttractionView, *_outcome, {this, &EventAreaChargeAnimationController::OnChargeCallback}, close);
}

void EventAreaChargeAnimationController::OnChargeCallback() {
  PopUpManager::ClosePopUp(0);
  _onCharge();
}

void EventAreaChargeAnimationController::OnCloseCallback() {
  ShowArea(true);
  _isPlayUnitAnimation = false;
  _animator->GetObject().SetActive(false);
  if (!_itemReward.empty()) TaskManager::StartCoroutine(OpenReceivesResultSinglePopup());
}

Task EventAreaChargeAnimationController::OpenReceivesResultSinglePopup() {
  co_await _eventAreaObject->GetBelow<EventAreaUIManager>()->OpenReceivesResultSinglePopup(
      RewardsIn(std::exchange(_itemReward, {})));
}
}  // namespace EventArea
