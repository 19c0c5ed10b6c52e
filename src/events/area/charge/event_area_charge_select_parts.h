#pragma once
// The gauge, the choice of the rate and the host on the panel of the charge.
#include <map>
#include "app/engine.h"
struct ChargeInfoRecord;

namespace EventArea {
class EventAttractionView;

// How full the attraction is, and how far the charge will take it.
class EventAreaChargeSelectGaugeController : public Component {
 public:
  FIELDS(_currentGauge, _resultgauge, _successBalloonObject, _chargeIcon, _SpecialBonusBlink)

  void Initialize(Ref<EventAttractionView> view) { _eventAttractionView = view; }

  // The deck's points, the share of them that is the event's favour, and the chosen rate.
  void SetData(float addGaugePoint, float effectValue, float gaugePointRate);

  int MaxPoint() const { return _maxPoint; }

  float CurrentPoint() const { return _currentPoint; }

  float AddPoint() const { return _addPoint; }

 private:
  Ref<Image> _currentGauge, _resultgauge;
  Ref<Object> _successBalloonObject;
  Ref<Rect> _chargeIcon;                      // rides on the end of the bar
  std::vector<Ref<Rect>> _SpecialBonusBlink;  // mark the favour's share, up to the icon
  Ref<EventAttractionView> _eventAttractionView;
  float _currentPoint = 0, _addPoint = 0;
  int _maxPoint = 0;
};

// One rate to choose.
class EventAreaChargeSelectMagnificationButtonView : public Component {
 public:
  FIELDS(_onObject, _offObject, _onText, _offText)

  // Null: the level does not offer this one, and the button rests.
  void Initialize(const ChargeInfoRecord* record);

  // The button is "off" while it is the chosen one: there is nothing to press then.
  void SetOff();
  void SetOn();

  float Rate = 0;
  int Bp = 0;

 private:
  Ref<Object> _onObject, _offObject;  // chosen; not chosen
  Ref<Text> _onText, _offText;
};

// The row of them. The choice lasts from one attraction to the next.
class EventAreaChargeSelectMagnificationButtonController : public Component {
 public:
  FIELDS(_buttonView)
  using Chosen = Callback<void(int index, float rate, int bp)>;

  void Initialize(const std::vector<ChargeInfoRecord>& chargeInfos, Chosen onButtonAction);
  void OnButton(int index);

  // Types count from 1; null for none.
  static const ChargeInfoRecord* GetChargeInfoRecord(const std::vector<ChargeInfoRecord>& chargeInfos, int type);

 private:
  std::vector<Ref<EventAreaChargeSelectMagnificationButtonView>> _buttonView;
  int _selectIndex = 0;
  Chosen _onButtonAction;
};

// The hero who looks after the attraction, and greets the player.
class EventAreaChargeSelectUnitController : public Component {
 public:
  FIELDS(_sdParent)

  void Initialize(Ref<EventAttractionView> view);

  // The greeting.
  void PlayAnimation();

  // None while it is being loaded.
  Ref<Object> GetCurrentUnitObject() const;

 private:
  void OnLoaded(const std::string& spineId, Ref<Object> unit);
  Task Greet(Ref<Animator> unit);

  Ref<Object> _sdParent;
  std::map<std::string, Ref<Object>> _loadSpineData;  // all that were ever shown
  std::string _currentSpineId;
  TaskHandle _greeting;
};
}  // namespace EventArea
