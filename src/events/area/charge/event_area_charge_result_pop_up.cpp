#include "events/area/charge/event_area_charge_result_pop_up.h"

#include "app/unity_android.h"
#include "battle/stage/stage_data_manager.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/charge/charge_outcome.h"
#include "events/area/charge/event_area_charge_result_cards.h"
#include "events/area/charge/event_area_charge_result_views.h"
#include "ui/pop_up_manager.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(EventArea::EventAreaChargeResultPopUp, EventArea::AttractionHeadedPopup, OnChargeButton, OnCloseButton)

namespace EventArea {
namespace {
constexpr float kFeverSeconds = 5;
constexpr float kRestingOpacity = .35f;
}  // namespace

void EventAreaChargeResultPopUp::OnEnable() {
  const Ref<Rect> parent = Get<Rect>("..");
  if (!parent) return;
  parentLayout = {parent->at, parent->pos, parent->size};
  parent->at = {{0, 0}, {1, 1}, {.5f, .5f}};
  parent->pos = {};
  parent->size = {};
}

void EventAreaChargeResultPopUp::OnDisable() {
  const Ref<Rect> parent = Get<Rect>("..");
  if (!parent) return;
  parent->at = parentLayout.at;
  parent->pos = parentLayout.pos;
  parent->size = parentLayout.size;
}

void EventAreaChargeResultPopUp::Show(Ref<EventAttractionView> view, const ChargeOutcome& outcome,
                                      Callback<void()> charge, Callback<void()> close) {
  PopUpManager::RemoveOutSideButton();
  UnityAndroid::StackEscapeCallback({this, &EventAreaChargeResultPopUp::OnCloseButton});
  eventAttractionView = view;
  onCharge = charge;
  onClose = close;
  m_isFever = outcome.chargeResponse.fever;

  ShowHead(*view, ResourcesUiSpriteUtility::LoadEventAreaChargePopupBase(view->GetAttaractionIndex()));
  cardStatusController->SetData(view, outcome.deckResultInfoEntity);
  userView->SetData(view, outcome.deckResultInfoEntity, outcome.beforeBp, outcome.beforeMaxBp, m_isFever);
  rewardItemView->SetData(outcome.chargeResponse.recieve);
  presentBoxObject->SetActive(!outcome.chargeResponse.to_presento_box_results.empty());
  chargeButtonObject->SetActive(StageDataManager::instance().GetBp() >= outcome.chargeCostBp);
  StopTasks();
  StartTask(wait());
}

Task EventAreaChargeResultPopUp::wait() {
  SetButtons(false);
  co_await Seconds(m_isFever ? kFeverSeconds : 0);
  SetButtons(true);
}

void EventAreaChargeResultPopUp::SetButtons(bool armed) {
  setBtns = armed;
  buttons->interactive = armed;
  buttons->opacity = armed ? 1 : kRestingOpacity;
}

void EventAreaChargeResultPopUp::OnChargeButton() { Leave(onCharge); }

void EventAreaChargeResultPopUp::OnCloseButton() { Leave(onClose); }

void EventAreaChargeResultPopUp::Leave(Callback<void()> then) {
  if (!std::exchange(setBtns, false)) return;
  PopUpManager::ClosePopUp(0);
  then();
  eventAttractionView->FeverAnimStart();
}
}  // namespace EventArea
