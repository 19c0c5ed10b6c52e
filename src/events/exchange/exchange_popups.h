#pragma once
// The two popups behind a trader's menu.
#include "events/exchange/exchange_stock.h"

namespace EventArea {
class EventAreaExchangeScrollView;
class EventAreaExchangeTabController;
}  // namespace EventArea

// Popup EventAreaExchange: the goods of the trader who stays in the area, and a look at those of the others.
class EventAreaExchangePopup : public Component {
 public:
  FIELDS(_tabController, _scrollView, _holdItems, _nextLotteryTimeText)
  void Show(std::int64_t eventId, std::int64_t exchageCharaId);

  // The held event items anew.
  void SetData();

 protected:
  void OnUpdate() override;

 private:
  Ref<EventArea::EventAreaExchangeTabController> _tabController;
  Ref<EventArea::EventAreaExchangeScrollView> _scrollView;
  std::vector<Ref<SimpleItemView>> _holdItems;
  Ref<Text> _nextLotteryTimeText;  // its parent is the whole countdown
  EventArea::Exchange::StayClock _stay;
  std::int64_t _eventId = 0;
};

// Popup EventAreaLotteryConfirmation: spend kiseki to have another trader drawn?
class EventAreaLotteryConfirmationPopup : public Component {
 public:
  FIELDS(_nextLotteryTimeText, _itemRawImage, _holdNumText, _noHoldNumText, _costNumText, _okButtonOnObject,
         _okButtonOffObject, _rotteryInfoText, _lotteryInfoString)

  // endDate: of the present trader's stay. lotCount: draws so far.
  void Show(std::int64_t eventId, DateTime endDate, int lotCount);

  void UpdateLotteryTimeText();

  // Draws, and loads the scene anew with the new trader in it.
  void OnLotteryButton();

 protected:
  void OnUpdate() override;

 private:
  Task Draw();

  Ref<Text> _nextLotteryTimeText, _holdNumText, _noHoldNumText, _costNumText, _rotteryInfoText;
  Ref<Image> _itemRawImage;
  Ref<Object> _okButtonOnObject, _okButtonOffObject;
  std::string _lotteryInfoString;  // "#NUM#" stands for the draws left, backslash and n for a line break
  EventArea::Exchange::StayClock _stay;
  std::int64_t _eventId = 0;
  bool _isSent = false;
};
