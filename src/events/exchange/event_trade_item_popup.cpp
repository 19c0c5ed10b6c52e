#include "events/exchange/event_trade_item_popup.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "events/area/event_area_rules.h"
#include "events/event_utility.h"
#include "events/exchange/event_trade_info.h"
#include "events/exchange/exchange_stock.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "rewards/receive_prize_util.h"
#include "rewards/reward_view.h"
#include "shop/popups/result_popups.h"
#include "ui/change_text.h"
#include "ui/pop_up_manager.h"
#include "ui/simple_item_view.h"
#include "ui/ui_common_utility.h"

REGISTER(EventTradeItemPopup, Component, OnClickPlus, OnClickMinus, OnDownPuls, OnUpPulus, OnDownMinus, OnUpMinus,
         OnTradeButton)

namespace Exchange = EventArea::Exchange;
namespace ItemManager = Utility::ItemManager;
using PopUpType = PopUpManager::PopUpType;
using Utility::Const::ItemType;

namespace {
constexpr int LimitBreaks = 4;  // a card has so many

// A held button waits so many frames, makes so many slow steps, and then quick ones.
constexpr int FramesBeforeRepeat = 30;
constexpr int SlowSteps = 9;
constexpr float SlowStepSeconds = .2f, QuickStepSeconds = .04f;
}  // namespace

void EventTradeItemPopup::Initialize(const EventTradeParam& tradeParam, Callback<void()> tradeEndCallback) {
  _tradeParam = tradeParam;
  _tradeEndCallback = tradeEndCallback;
  _isSent = false;
  const auto allowed = [this](int count) { return count <= _tradeMaxNum; };
  _quantity.Begin({this, allowed}, {this, &EventTradeItemPopup::OnStepped});
  SetUIItemImage();
  InitCostItem();
  UpdateNumButton();
}

// ---- the goods ------------------------------------------------------------------------------------------------------
void EventTradeItemPopup::SetUIItemImage() {
  for (auto card : {_tradeInfoCard, _tradeLimitBreakCard, _tradeConversionCard}) card->SetActive(false);
  _tradeInfoItem->SetActive(false);
  _tradeInfoDeco->SetActive(false);
  _limitBreakCardTextObject->SetActive(false);
  _tradeConversionCardTextObject->SetActive(false);
  _tradeItemName.clear();
  _holdAmount = 0;
  _cardLimitBreakCount = 0;
  _velkwinNum = 0;

  const int amount = _tradeParam.GetAmount();
  switch (_tradeParam.GetTradeItemType()) {
    case ItemType::DIA:
    case ItemType::KISEKI:
    case ItemType::DRESS:
      _tradeInfoItem->SetData(_tradeParam.GetTradeType(), _tradeParam.GetId(), amount);
      _tradeItemName = _tradeInfoItem->ItemName;
      _holdAmount = _tradeInfoItem->HoldAmount;
      break;
    case ItemType::ITEM:
      if (const DB::Item* item = _tradeParam.GetTradeItemData()) {
        _tradeInfoItem->SetData(*item, _tradeParam.GetTradeUserItemData(), amount);
        _tradeItemName = item->name;
        _holdAmount = _tradeInfoItem->HoldAmount;
      }
      break;
    case ItemType::DECO:
      if (const DB::Decoration* decoration = _tradeParam.GetTradeDecorationData()) {
        _tradeInfoDeco->SetData(*decoration, amount);
        _tradeItemName = decoration->name;
        _holdAmount = _tradeInfoDeco->HoldAmount;
      }
      break;
    case ItemType::CARD:
      if (DB::Card* card = _tradeParam.GetTradeCardData()) ShowCard(*card);
      break;
    default: break;
  }
}

void EventTradeItemPopup::ShowCard(DB::Card& card) {
  _tradeItemName = RewardView::WithHero(card.name, card.id);
  const DB::UserCard* owned = _tradeParam.GetTradeUserCardData();
  if (!owned) return _tradeInfoCard->SetData(card, _tradeParam.GetAmount());

  _holdAmount = 1;
  _cardLimitBreakCount = owned->over_limit_count;
  _velkwinNum = EventArea::HeldAmount(ItemManager::VelkwinWhiteID);
  if (owned->over_limit_count >= LimitBreaks) {
    _tradeConversionCard->SetData(card, _tradeParam.GetAmount());
    _tradeConversionCard->SetConversionIcon(true);
    _tradeConversionCardTextObject->SetActive(true);
  } else {
    _tradeLimitBreakCard->SetData(card, _tradeParam.GetAmount());
    _tradeLimitBreakCard->SetLimitBreakIcon(owned);
    _limitBreakCardTextObject->SetActive(true);
  }
}

// ---- how many -------------------------------------------------------------------------------------------------------
void EventTradeItemPopup::InitCostItem() {
  _tradeMaxNum = _tradeParam.MostTrades();
  UICommonUtility::ShowHideButton(_tradeButton, _tradeMaxNum > 0);
  const std::size_t rows = std::min(_tradeParam.GetCostParams().size(), _constItemViews.size());
  Get<Rect>()->size.y = _heightWithoutCosts + _costHeight * float(rows);
  UpdateCostItem();
}

void EventTradeItemPopup::UpdateCostItem() {
  const auto& costs = _tradeParam.GetCostParams();
  for (std::size_t i = 0; i < _constItemViews.size(); ++i) {
    _constItemViews[i]->SetActive(i < costs.size());
    if (i >= costs.size()) continue;
    const int held = EventArea::HeldAmount(costs[i].GetId());
    const int need = int(costs[i].GetUseNum() * _quantity.Count());
    _constItemViews[i]->Initialize(costs[i].GetId(), std::to_string(need), ChangeText(held, held - need));
  }
}

void EventTradeItemPopup::UpdateNumButton() {
  Log::Debug(
      fmt::format("##### UpdateNumButton() _tradeNum = {} : _tradeMaxNum = {}", _quantity.Count(), _tradeMaxNum));
  _quantity.Show(_tradeNumText, _minusButton, _plusButton);
}

void EventTradeItemPopup::OnClickPlus() {
  if (!_isSent && _quantity.Raise()) Log::Debug(" --- プラスボタン--- ");
}

void EventTradeItemPopup::OnClickMinus() {
  if (!_isSent && _quantity.Lower()) Log::Debug(" --- マイナスボタン --- ");
}

void EventTradeItemPopup::OnStepped() {
  UpdateNumButton();
  UpdateCostItem();
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0009_Tab");
}

void EventTradeItemPopup::OnDownPuls() { StartPush({this, &EventTradeItemPopup::OnClickPlus}); }

void EventTradeItemPopup::OnDownMinus() { StartPush({this, &EventTradeItemPopup::OnClickMinus}); }

void EventTradeItemPopup::OnUpPulus() { EndPush(); }

void EventTradeItemPopup::OnUpMinus() { EndPush(); }

void EventTradeItemPopup::StartPush(Callback<void()> step) {
  EndPush();
  _pushCoroutine = StartTask(Repeat(step));
}

void EventTradeItemPopup::EndPush() { _pushCoroutine.Stop(); }

Task EventTradeItemPopup::Repeat(Callback<void()> step) {
  step();
  co_await Frames(FramesBeforeRepeat);
  for (int made = 0;; ++made) {
    step();
    co_await Seconds(made < SlowSteps ? SlowStepSeconds : QuickStepSeconds);
  }
}

// ---- the trade ------------------------------------------------------------------------------------------------------
void EventTradeItemPopup::OnTradeButton() {
  if (_isSent || _tradeMaxNum < 1 || Exchange::LeaveIfOver(_tradeParam.GetEventid())) return;
  _isSent = true;
  TaskManager::StartCoroutine(Trade());
}

Task EventTradeItemPopup::Trade() {
  Answer<std::optional<API::RecievePrizeResult>> traded;
  const ErrorManager::LateRefusal refusal;
  co_await APIManager::Get<API::RecievePrizeResult>(
      "event_attraction/trade", traded, {},
      {{"event_id", _tradeParam.GetEventid()}, {"trade_id", _tradeParam.GetTradeId()}, {"num", _quantity.Count()}});
  if (traded.Given()) {
    OnTradeSuccess((co_await traded).value_or(API::RecievePrizeResult()));
    co_return;
  }
  _isSent = false;
  if (refusal.Code()) EventUtility::OpenErrorPopup("交換できませんでした。\n売り切れたか、持てる数をこえています。");
}

void EventTradeItemPopup::OnTradeSuccess(const API::RecievePrizeResult& reply) {
  const auto after = ItemManager::GetItem(_tradeParam.GetTradeItemType(), _tradeParam.GetId());
  const Ref<ReceivePrizeUtil> extras =
      ReceivePrizeUtil::Extras(reply, _tradeParam.GetTradeItemType(), _tradeParam.GetId());
  const Callback<void()> closed{extras, [extras] { extras->OpenPopups(); }};  // over the list, which is still open
  PopUpManager::SwitchPopUp<PopUpShopBuyResult>(PopUpType::ShopTradeResult, closed)
      ->TradeInitialize({.id = _tradeParam.GetId(),
                         .type = _tradeParam.GetTradeType(),
                         .itemName = _tradeItemName,
                         .tradeOnceNum = _tradeParam.GetAmount(),
                         .beginHoldAmount = _holdAmount,
                         .holdAmount = after ? after->Num : 0,
                         .tradeNum = _quantity.Count() * _tradeParam.GetAmount(),
                         .cardLimitBreakCount = _cardLimitBreakCount,
                         .beforeVelkwinNum = _velkwinNum});
  _tradeEndCallback();
}
