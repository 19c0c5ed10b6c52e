#include "events/area/charge/event_area_charge_select_parts.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "events/area/attractions/event_attraction_view.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "park/stage/spine_manager.h"
#include "ui/showing.h"

REGISTER(EventArea::EventAreaChargeSelectGaugeController, Component)
REGISTER(EventArea::EventAreaChargeSelectMagnificationButtonView, Component)
REGISTER(EventArea::EventAreaChargeSelectMagnificationButtonController, Component, OnButton)
REGISTER(EventArea::EventAreaChargeSelectUnitController, Component)

namespace EventArea {
// ---- the gauge ------------------------------------------------------------------------------------------------------
static constexpr float kBarStart = -155, kBarLength = 340;

void EventAreaChargeSelectGaugeController::SetData(float addGaugePoint, float effectValue, float gaugePointRate) {
  const auto* level = _eventAttractionView->GetLevel();
  _maxPoint = level ? level->charge_success_point : 0;
  _currentPoint = float(_eventAttractionView->GetUserEventAtraction()->charged_point);
  _addPoint = addGaugePoint * gaugePointRate;
  const float full = float(std::max(_maxPoint, 1));
  const float reached = std::min((_currentPoint + _addPoint) / full, 1.f);
  _currentGauge->fill = std::min(_currentPoint / full, 1.f);
  _resultgauge->fill = reached;
  _successBalloonObject->SetActive(reached >= 1);
  _chargeIcon->pos.x = kBarStart + reached * kBarLength;

  const float bonus = effectValue * gaugePointRate;
  const bool bonusCounts = bonus > 0 && _currentPoint + _addPoint - bonus <= full;
  float width = bonusCounts ? bonus / _addPoint : 0;
  for (const auto& mark : _SpecialBonusBlink) {
    width *= reached;
    mark->GetObject().SetActive(bonusCounts);
    mark->GetObject().SetLocalScale({width, 1, 1});
    mark->pos.x = _chargeIcon->pos.x - width * kBarLength;
  }
}

// ---- the rates ------------------------------------------------------------------------------------------------------
void EventAreaChargeSelectMagnificationButtonView::Initialize(const ChargeInfoRecord* record) {
  SetOn();
  Get<Button>()->interactable = record != nullptr;
  if (!record) return;
  Rate = record->rate;
  Bp = record->bp;
  _onText->text = fmt::format("×{}倍", Rate);
  _offText->text = _onText->text;
}

void EventAreaChargeSelectMagnificationButtonView::SetOff() {
  _onObject->SetActive(true);
  _offObject->SetActive(false);
}

void EventAreaChargeSelectMagnificationButtonView::SetOn() {
  _onObject->SetActive(false);
  _offObject->SetActive(true);
}

void EventAreaChargeSelectMagnificationButtonController::Initialize(const std::vector<ChargeInfoRecord>& chargeInfos,
                                                                    Chosen onButtonAction) {
  _onButtonAction = onButtonAction;
  for (int type = 1; const auto& view : _buttonView) view->Initialize(GetChargeInfoRecord(chargeInfos, type++));
  if (!chargeInfos.empty() && !GetChargeInfoRecord(chargeInfos, _selectIndex + 1)) return OnButton(0);
  _buttonView[std::size_t(_selectIndex)]->SetOff();
}

void EventAreaChargeSelectMagnificationButtonController::OnButton(int index) {
  _buttonView[std::size_t(_selectIndex)]->SetOn();
  _selectIndex = index;
  const auto& chosen = _buttonView.at(std::size_t(index));
  chosen->SetOff();
  _onButtonAction(index, chosen->Rate, chosen->Bp);
}

const ChargeInfoRecord* EventAreaChargeSelectMagnificationButtonController::GetChargeInfoRecord(
    const std::vector<ChargeInfoRecord>& chargeInfos, int type) {
  const auto found = std::ranges::find(chargeInfos, type, &ChargeInfoRecord::type);
  return found != chargeInfos.end() ? &*found : nullptr;
}

// ---- the host -------------------------------------------------------------------------------------------------------
void EventAreaChargeSelectUnitController::Initialize(Ref<EventAttractionView> view) {
  const std::string spineId = view->GetEventAtraction()->sd_character;
  if (spineId == _currentSpineId) return;
  if (const auto last = GetCurrentUnitObject()) last->SetActive(false);
  _currentSpineId = spineId;
  if (const auto known = GetCurrentUnitObject()) {
    known->SetActive(true);
    return PlayAnimation();
  }
  AssetBundleManager::GetMyRoomSpine(spineId, _sdParent,
                                     {this, [this, spineId](Ref<Object> unit) { OnLoaded(spineId, unit); }});
}

void EventAreaChargeSelectUnitController::OnLoaded(const std::string& spineId, Ref<Object> unit) {
  if (!_loadSpineData.emplace(spineId, unit).second) return Destroy(unit);  // it was asked for twice
  unit->SetLocalPosition({});
  unit->SetLocalRotation({0, 180, 0});
  unit->SetLocalScale({100, 100, 100});
  Common::SpineManager::HideSpineShadowColor(unit);
  unit->SetActive(spineId == _currentSpineId);
  if (unit->Active()) PlayAnimation();
}

Ref<Object> EventAreaChargeSelectUnitController::GetCurrentUnitObject() const {
  const auto found = _loadSpineData.find(_currentSpineId);
  return found != _loadSpineData.end() ? found->second : Ref<Object>();
}

void EventAreaChargeSelectUnitController::PlayAnimation() {
  _greeting.Stop();
  if (const auto unit = GetCurrentUnitObject())
    _greeting = TaskManager::StartCoroutine(Greet(unit->GetBelow<Animator>(WithHidden)));
}

// It begins when the panel has come up.
Task EventAreaChargeSelectUnitController::Greet(Ref<Animator> unit) {
  co_await NextFrame();
  co_await UntilShown(unit->GetObject());
  unit->Play("nod", 0, 0);
  co_await NextFrame();
  co_await Until([unit] { return unit->State().time >= 1; });
  unit->Play("normal", 0, 0);
}
}  // namespace EventArea
