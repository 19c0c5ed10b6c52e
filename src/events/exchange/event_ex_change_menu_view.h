#pragma once
#include "events/exchange/exchange_stock.h"

namespace EventArea {
// The menu of the trader who was tapped in the event area: trade, or draw another trader.
class EventExChangeMenuView : public Component {
 public:
  FIELDS(_exchangeCharNameText, _exchangeCharIcon, _animator, _holdItemViews, _relotteryButtonOnOffObject,
         _remainLotteryCountObj, _remainLotteryCountText, _nextLotteryTimeObj, _nextLotteryTimeText)
  int _tradedCount = 0;  // traders who are sold out

  // A drawn trader who is sold out makes the scene load anew: the server then sends another one.
  void Show(const DB::EventExchangeCharacter& trader);

  // Plays its way out. Whoever calls it switches it off when that has ended.
  void Hide();
  bool IsEndAnimation() const;
  void SetActive(bool active);

  // After trades.
  void UpdateData();

  void OnExchangeButton();
  void OnLotteryButton();

 protected:
  void OnUpdate() override;

 private:
  void UpdateRelottery();
  void UpdateItem();

  Ref<Text> _exchangeCharNameText;
  Ref<Image> _exchangeCharIcon;
  Ref<Animator> _animator;
  std::vector<Ref<SimpleItemView>> _holdItemViews;
  std::vector<Ref<Object>> _relotteryButtonOnOffObject;  // its live look, then its grey one
  Ref<Object> _remainLotteryCountObj, _nextLotteryTimeObj;
  Ref<Text> _remainLotteryCountText, _nextLotteryTimeText;

  const DB::EventExchangeCharacter* _exchangeChar = nullptr;
  std::int64_t _eventId = 0, _exchageCharaId = 0;
  Exchange::StayClock _stay;
  int _lotCount = 0;  // draws so far
  bool _isExistLottery = false;
  bool _isExchangeTimeOver = false;
};
}  // namespace EventArea
