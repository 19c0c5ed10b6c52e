#pragma once
#include "events/area/attractions/event_area_attraction_info_popup.h"

namespace EventArea {
struct ChargeOutcome;
class EventAreaChargeResultCardStatusController;
class EventAreaChargeResultRewardItemView;
class EventAreaChargeResultUserView;

// Popup EventAreaChargeResult: what a charge gave to the cards and to the player. It takes the whole screen, and must
// be answered.
class EventAreaChargeResultPopUp : public AttractionHeadedPopup {
 public:
  FIELDS(cardStatusController, userView, rewardItemView, chargeButtonObject, buttons, presentBoxObject)

  // One of the two callbacks runs, once. "Once more" is offered while the battle points suffice.
  void Show(Ref<EventAttractionView> view, const ChargeOutcome& outcome, Callback<void()> charge,
            Callback<void()> close);

  void OnChargeButton();
  void OnCloseButton();

  // Lets the buttons answer; after a fever's beginning only when there has been time to see it.
  Task wait();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Layout {
    Anchors at;
    Vec2 pos, size;
  };

  void Leave(Callback<void()> then);
  void SetButtons(bool armed);

  Ref<EventAreaChargeResultCardStatusController> cardStatusController;
  Ref<EventAreaChargeResultUserView> userView;
  Ref<EventAreaChargeResultRewardItemView> rewardItemView;
  Ref<Object> chargeButtonObject;
  Ref<Group> buttons;
  Ref<Object> presentBoxObject;  // says that there was no room for all items

  Ref<EventAttractionView> eventAttractionView;
  Callback<void()> onCharge, onClose;
  Layout parentLayout;  // as other popups need it
  bool m_isFever = false;
  bool setBtns = false;
};
}  // namespace EventArea
