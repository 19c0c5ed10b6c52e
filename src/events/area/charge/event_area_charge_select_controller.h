#pragma once
#include "app/engine.h"
#include "net/records/events.h"

namespace EventArea {
class DeckResultInfoEntity;
class EventAreaChargeAnimationController;
class EventAreaChargeSelectGaugeController;
class EventAreaChargeSelectMagnificationButtonController;
class EventAreaChargeSelectUnitController;
class EventAttractionDeckView;
class EventAttractionView;

// The panel on which a charge is prepared and sent: attraction, deck, rate, and a look ahead on the gauge.
class EventAreaChargeSelectController : public Component {
 public:
  FIELDS(_deckView, _gaugeController, _magnificationButtonController, _unitController, _animationController,
         _cancelButton, _chargeButton, _titleText, _necessaryValueNumText, _necessaryValueLabelText,
         _advantageousAttrText, _advantageousAttrLabelText, _chargeValueText, advantageousAttrIconImage,
         _attractionRawImage, _nameBaseImage, _titleLineImage, _necessaryValueLineImage, _advantageousAttrLineImage,
         _nameBaseSprites, _lineColors, _textColors, _labelColors, FeverText, coveredButtons)

  // Before every Show.
  void Initialize(Ref<EventAttractionView> view);

  // As soon as the deck is there. If an empty one cannot be filled, the menu stays.
  void Show();

  void OnCancelButton();

  // Charges, unless the event has ended or battle points are missing.
  void OnChargeButton();

  // Gauge and cost anew, after a change of deck or rate.
  void ChangeChargeValue();

  void SetAttractionName(const std::string& name, int level);

  // -1: as the data store has it.
  void SetAttractionNeedPoint(int needPoint);

  // Reads the rates of the present level.
  void SetChargeInfo();

  void SetColor();
  void SetData();

  Task SendApiCharge();

  // Notes the cards of the deck as they are now.
  void EntryPreUserCardData(DeckResultInfoEntity& entity) const;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  void TakeBackButtons();
  Task Prepare();
  Task ShowWhenPrepared();
  void ShowRates();
  void OnRateChosen(int index, float rate, int bp);

  Ref<EventAttractionDeckView> _deckView;
  Ref<EventAreaChargeSelectGaugeController> _gaugeController;
  Ref<EventAreaChargeSelectMagnificationButtonController> _magnificationButtonController;
  Ref<EventAreaChargeSelectUnitController> _unitController;
  Ref<EventAreaChargeAnimationController> _animationController;
  Ref<Button> _cancelButton, _chargeButton;
  Ref<Text> _titleText, _chargeValueText;
  Ref<Text> _necessaryValueNumText, _necessaryValueLabelText, _advantageousAttrText, _advantageousAttrLabelText;
  Ref<Image> advantageousAttrIconImage, _attractionRawImage, _nameBaseImage;
  Ref<Image> _titleLineImage, _necessaryValueLineImage, _advantageousAttrLineImage;
  std::vector<Shared<Picture>> _nameBaseSprites;  // one for each attraction, like the colours
  std::vector<Colour> _lineColors, _textColors, _labelColors;
  Ref<Object> FeverText;
  Ref<Object> coveredButtons;  // of the grounds; their upper edges would look out from behind the panel

  Ref<EventAttractionView> _eventAttractionView;
  std::vector<ChargeInfoRecord> _chargeInfos;
  int _chargeButtonIndex = 0;
  float _chargeRate = 1;
  int _chargeBp = 0;
  bool _isCanShow = false;
  TaskHandle _preparing, _charging;
};
}  // namespace EventArea
