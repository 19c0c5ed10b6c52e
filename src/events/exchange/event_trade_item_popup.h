#pragma once
#include "app/engine.h"
#include "events/exchange/event_trade_param.h"
#include "ui/quantity.h"
class SimpleItemView;

namespace API {
struct RecievePrizeResult;
}

namespace EventArea {
class EventTradeInfoCard;
class EventTradeInfoDecoration;
class EventTradeInfoItem;
}  // namespace EventArea

// Popup EventTradeItem: how many trades? It sends them, and gives way to their result.
class EventTradeItemPopup : public Component {
 public:
  FIELDS(_tradeInfoCard, _tradeLimitBreakCard, _limitBreakCardTextObject, _tradeConversionCard,
         _tradeConversionCardTextObject, _tradeInfoItem, _tradeInfoDeco, _plusButton, _minusButton, _tradeNumText,
         _constItemViews, _tradeButton, _heightWithoutCosts, _costHeight)

  // tradeEndCallback runs after a trade, while its result is shown.
  void Initialize(const EventTradeParam& tradeParam, Callback<void()> tradeEndCallback);

  // One step.
  void OnClickPlus();
  void OnClickMinus();

  // A button that is held makes a step at once, then more and more of them.
  void OnDownPuls();
  void OnUpPulus();
  void OnDownMinus();
  void OnUpMinus();

  void OnTradeButton();

 private:
  // Shows the goods, and notes what the player has of them before the trade.
  void SetUIItemImage();
  void ShowCard(DB::Card& card);

  void InitCostItem();
  void UpdateCostItem();
  void UpdateNumButton();
  void OnStepped();

  void StartPush(Callback<void()> step);
  void EndPush();
  Task Repeat(Callback<void()> step);

  Task Trade();
  void OnTradeSuccess(const API::RecievePrizeResult&);

  // A card that is new; one that breaks a limit; one that turns into items.
  Ref<EventArea::EventTradeInfoCard> _tradeInfoCard, _tradeLimitBreakCard, _tradeConversionCard;
  Ref<Object> _limitBreakCardTextObject, _tradeConversionCardTextObject;
  Ref<EventArea::EventTradeInfoItem> _tradeInfoItem;
  Ref<EventArea::EventTradeInfoDecoration> _tradeInfoDeco;
  Ref<Object> _plusButton, _minusButton;
  Ref<Text> _tradeNumText;
  std::vector<Ref<SimpleItemView>> _constItemViews;  // one for each cost
  Ref<Object> _tradeButton;
  float _heightWithoutCosts = 0, _costHeight = 0;  // the window grows with its costs

  EventTradeParam _tradeParam;
  Callback<void()> _tradeEndCallback;
  Quantity _quantity;  // of trades
  int _tradeMaxNum = 1;
  std::string _tradeItemName;
  int _holdAmount = 0, _cardLimitBreakCount = 0, _velkwinNum = 0;  // before the trade
  TaskHandle _pushCoroutine;
  bool _isSent = false;
};
