#include "events/area/charge/event_area_charge_select_controller.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "battle/stage/popup_bp_recovery.h"
#include "battle/stage/stage_data_manager.h"
#include "cards/card_data_manager.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/charge/event_area_charge_animation_controller.h"
#include "events/area/charge/event_area_charge_select_parts.h"
#include "events/area/charge/event_attraction_deck_view.h"
#include "events/area/event_area_rules.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/records/player.h"
#include "ui/resources_ui_sprite_utility.h"
#include "ui/ui_common_utility.h"

REGISTER(EventArea::EventAreaChargeSelectController, Component)

namespace EventArea {
namespace {
constexpr const char* kAttrTexts[] = {"ノーマル", "エキサイト", "ワンダー", "ハッピー"};
constexpr int kFromStore = -1;
}  // namespace

// ---- opening and leaving --------------------------------------------------------------------------------------------
void EventAreaChargeSelectController::Initialize(Ref<EventAttractionView> view) {
  if (_preparing.Running()) return;
  TakeBackButtons();
  _cancelButton->clicked.Set({this, &EventAreaChargeSelectController::OnCancelButton});
  _chargeButton->clicked.Set({this, &EventAreaChargeSelectController::OnChargeButton});

  if (view == _eventAttractionView && _isCanShow) {
    _unitController->PlayAnimation();
    ShowRates();  // its level may be another one by now
    SetData();
    return ChangeChargeValue();
  }
  _eventAttractionView = view;
  _isCanShow = false;
  _gaugeController->Initialize(view);
  _deckView->Initialize(view, {this, &EventAreaChargeSelectController::ChangeChargeValue});
  _preparing = TaskManager::StartCoroutine(Prepare());
}

Task EventAreaChargeSelectController::Prepare() {
  co_await Until([this] { return _deckView->IsInitialized() || !_deckView->IsSaving(); });
  if (!_deckView->IsInitialized()) {
    UnityAndroid::ShowToast("チャージデッキを編成できませんでした");
    OnCancelButton();
    co_return;
  }
  _unitController->Initialize(_eventAttractionView);
  ShowRates();
  SetColor();
  SetData();
  ChangeChargeValue();
  co_await NextFrame();
  _isCanShow = true;
}

void EventAreaChargeSelectController::Show() { TaskManager::StartCoroutine(ShowWhenPrepared()); }

Task EventAreaChargeSelectController::ShowWhenPrepared() {
  co_await Until([this] { return !_preparing.Running(); });
  if (!_isCanShow) co_return;
  GetObject().SetActive(true);
  _eventAttractionView->ShowFeverOn(FeverText);
}

void EventAreaChargeSelectController::OnCancelButton() {
  _preparing.Stop();
  GetObject().SetActive(false);
  HeaderController::instance()->AddButtonEvent([] { AppSceneManager::ChangeScene<EventAreaTopScene>(); }, false);
  UnityAndroid::ReleaseEscapeCallback({this, &EventAreaChargeSelectController::OnCancelButton});
}

// The back key returns to the attraction's menu afterwards, whose entry stays below this one.
void EventAreaChargeSelectController::TakeBackButtons() {
  const Callback<void()> cancel{this, &EventAreaChargeSelectController::OnCancelButton};
  HeaderController::instance()->AddButtonEvent(cancel, false);
  UnityAndroid::ReleaseEscapeCallback(cancel);  // the panel may have been asked for twice
  UnityAndroid::StackEscapeCallback(cancel);
}

void EventAreaChargeSelectController::OnEnable() {
  if (coveredButtons) coveredButtons->SetActive(false);
}

void EventAreaChargeSelectController::OnDisable() {
  if (coveredButtons) coveredButtons->SetActive(true);
}

void EventAreaChargeSelectController::OnUpdate() { _eventAttractionView->ShowFeverOn(FeverText); }

// ---- what it shows --------------------------------------------------------------------------------------------------
void EventAreaChargeSelectController::SetColor() {
  const auto index = std::size_t(_eventAttractionView->GetAttaractionIndex());
  _nameBaseImage->picture = _nameBaseSprites[index];
  for (const auto& line : {_titleLineImage, _necessaryValueLineImage, _advantageousAttrLineImage})
    line->colour = _lineColors[index];
  for (const auto& text : {_titleText, _necessaryValueNumText, _advantageousAttrText})
    text->colour = _textColors[index];
  for (const auto& label : {_necessaryValueLabelText, _advantageousAttrLabelText}) label->colour = _labelColors[index];
}

void EventAreaChargeSelectController::SetData() {
  const DB::EventAttraction& attraction = *_eventAttractionView->GetEventAtraction();
  SetAttractionName(attraction.name, _eventAttractionView->GetUserEventAtraction()->level);
  SetAttractionNeedPoint(kFromStore);
  _attractionRawImage->picture = _eventAttractionView->GetAttractionTexture();

  const int element = attraction.adv_elem;
  const bool favoursOne = element >= 1 && element <= std::ssize(kAttrTexts);
  advantageousAttrIconImage->GetObject().SetActive(favoursOne);
  _advantageousAttrText->text = favoursOne ? kAttrTexts[element - 1] : "なし";
  if (favoursOne) advantageousAttrIconImage->picture = ResourcesUiSpriteUtility::LoadAttrIconSpriteS(element);
}

void EventAreaChargeSelectController::SetAttractionName(const std::string& name, int level) {
  _titleText->text = fmt::format("{}　Lv.{}", name, level);
}

void EventAreaChargeSelectController::SetAttractionNeedPoint(int needPoint) {
  if (needPoint == kFromStore) {
    const auto* level = _eventAttractionView->GetLevel();
    const int full = level ? level->charge_success_point : 0;
    // A higher level's gauge may have held more.
    needPoint = std::max(full - _eventAttractionView->GetUserEventAtraction()->charged_point, 0);
  }
  _necessaryValueNumText->text = std::to_string(needPoint);
}

void EventAreaChargeSelectController::SetChargeInfo() {
  const auto* level = _eventAttractionView->GetLevel();
  if (!level || level->charge_info.empty()) return;
  _chargeInfos = Json::ReadList<ChargeInfoRecord>(level->charge_info);
  if (_chargeButtonIndex >= std::ssize(_chargeInfos)) return;
  _chargeRate = _chargeInfos[std::size_t(_chargeButtonIndex)].rate;
  _chargeBp = _chargeInfos[std::size_t(_chargeButtonIndex)].bp;
}

void EventAreaChargeSelectController::ShowRates() {
  SetChargeInfo();
  _magnificationButtonController->Initialize(_chargeInfos, {this, &EventAreaChargeSelectController::OnRateChosen});
}

void EventAreaChargeSelectController::OnRateChosen(int index, float rate, int bp) {
  _chargeButtonIndex = index;
  _chargeRate = rate;
  _chargeBp = bp;
  ChangeChargeValue();
}

void EventAreaChargeSelectController::ChangeChargeValue() {
  _gaugeController->SetData(_deckView->GetAddGaugePoint(), _deckView->TotalEventSpecialEffectValue(), _chargeRate);
  _chargeValueText->text = fmt::format("-{}", _chargeBp);
  const bool hasCards = _deckView->GetAddGaugePoint() > 0;
  UICommonUtility::ShowHideButton(_chargeButton->GetObject(), hasCards);
  _chargeButton->interactable = hasCards;
}

// ---- the charge -----------------------------------------------------------------------------------------------------
void EventAreaChargeSelectController::OnChargeButton() {
  if (_charging.Running() || LeaveIfEnded(_eventAttractionView->GetEventId())) return;
  if (StageDataManager::instance().GetBp() >= _chargeBp)
    _charging = TaskManager::StartCoroutine(SendApiCharge());
  else
    PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::BP_RECOVER, _chargeBp);
}

void EventAreaChargeSelectController::EntryPreUserCardData(DeckResultInfoEntity& entity) const {
  for (const auto* row : DeckRows(_eventAttractionView->GetUserEventAtraction()->deck_no))
    if (const auto* card = CardDataManager::instance().GetUserCard(row->user_card_id))
      entity.EntryPreData(card->card_id);
}

Task EventAreaChargeSelectController::SendApiCharge() {
  const Ref<EventAttractionView> view = _eventAttractionView;
  ChargeOutcome outcome;
  outcome.currentPoint = _gaugeController->CurrentPoint();
  outcome.chargeCostBp = _chargeBp;
  outcome.beforeBp = std::max(0, StageDataManager::instance().GetBp() - _chargeBp);
  outcome.beforeMaxBp = StageDataManager::instance().GetMaxBp();
  EntryPreUserCardData(outcome.deckResultInfoEntity);

  using Reply = API::EventAttractionChargeResponse;
  const DB::EventAttraction* attraction = view->GetEventAtraction();
  Answer<std::optional<Reply>> reply;
  co_await APIManager::Get<Reply>(
      "event_attraction/charge", reply, {},
      {{"event_id", attraction->event_id}, {"attraction_id", attraction->id}, {"type", _chargeButtonIndex + 1}});
  if (!reply.Given()) {
    _animationController->OnCloseCallback();  // "once more" has left the show standing
    co_return;
  }
  outcome.chargeResponse = (co_await reply).value_or(Reply());

  view->UpdateUserData();
  _deckView->UpdateDeck();
  SetAttractionNeedPoint(kFromStore);
  ChangeChargeValue();
  outcome.resultPoint = _gaugeController->CurrentPoint();
  outcome.maxPoint = _gaugeController->MaxPoint();
  if (outcome.chargeResponse.fever) view->FeverEndTime = view->GetUserEventAtraction()->fever_end_time;

  _animationController->Initialize(std::move(outcome), view->GetAttractionTexture(),
                                   _unitController->GetCurrentUnitObject(),
                                   {this, &EventAreaChargeSelectController::OnChargeButton});
  _animationController->StartAnimation(view);
}
}  // namespace EventArea
