#pragma once
#include "events/area/charge/charge_outcome.h"

namespace EventArea {
class EventAttractionView;

// The show of a charge, in place of the area: the gauge fills, the host is glad or sorry, and a tap brings the result.
// It stays up from one charge to the next until the player closes a result.
class EventAreaChargeAnimationController : public Component {
 public:
  FIELDS(_animator, _attractionRawImage, _attractionOnActRawImage, _unitParent, _currentGauge, _resultgauge,
         _gaugeValueText, _unitCmaraObject, _eventAreaObject, _emotionIconObject)

  Ref<Object> FrontObject, BackObject;  // of the event's scenery; they may be absent

  // unitObject: the host, to be copied; it may be absent. onCharge: "once more".
  void Initialize(ChargeOutcome outcome, Shared<Picture> attractionTexture, Ref<Object> unitObject,
                  Callback<void()> onCharge);
  void StartAnimation(Ref<EventAttractionView> view);

  void SetGauge();

  // Fills the gauge until the host reacts.
  Task UpdateGauge();

  // The host is glad or sorry.
  void PlayUnitAnimation();

  // From the tap to the result.
  Task TouchWait();

  // The two ways out of the result: once more, and back to the area.
  void OnChargeCallback();
  void OnCloseCallback();

  // Announces what the items of the last charges have earned.
  Task OpenReceivesResultSinglePopup();

 protected:
  void OnUpdate() override;

 private:
  Task Animating();
  void ShowArea(bool shown);

  // The back key rests during the show.
  void IgnoreBackKey() {}

  Ref<Animator> _animator;  // its object is the whole show
  Ref<Image> _attractionRawImage, _attractionOnActRawImage;
  Ref<Object> _unitParent;
  Ref<Image> _currentGauge, _resultgauge;
  Ref<Text> _gaugeValueText;
  Ref<Object> _unitCmaraObject, _eventAreaObject, _emotionIconObject;

  Ref<EventAttractionView> _eventAttractionView;
  std::optional<ChargeOutcome> _outcome;
  Callback<void()> _onCharge;
  Ref<Object> _unitObject;
  Ref<Animator> _unitAnimator;
  bool _isPlayUnitAnimation = false;
  bool _isAreaShown = true;
  bool _isSuccess = false;
  float _currentPoint = 0, _resultPoint = 0;
  int _maxPoint = 1;
  std::string _itemReward;  // ids, "12,15,": all that the last charges have earned waits for its popups
};
}  // namespace EventArea
