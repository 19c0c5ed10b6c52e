#include "events/exchange/event_ex_change_menu_view.h"
#include <fmt/format.h>
#include "app/app_scene_manager.h"
#include "events/area/event_area_rules.h"
#include "events/exchange/exchange_popups.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"
#include "ui/simple_item_view.h"

REGISTER(EventArea::EventExChangeMenuView, Component, OnExchangeButton, OnLotteryButton)

namespace EventArea {
namespace {
// Who still has something to trade, of the event's traders whom the player has met.
struct Stock {
  bool ofShown = false, ofOthers = false;
  int soldOut = 0;
};

Stock TakeStock(const DB::EventExchangeCharacter& shown) {
  Stock stock;
  for (const DB::UserEventExchange* row : OwnRows<DB::UserEventExchange>()) {
    const auto* trader = TableManager<DB::EventExchangeCharacter>::Get(row->character_id);
    if (!trader || trader->event_id != shown.event_id) continue;
    if (!Exchange::HasGoods(*row))
      ++stock.soldOut;
    else if (trader->id == shown.id)
      stock.ofShown = true;
    else
      stock.ofOthers = true;
  }
  return stock;
}
}  // namespace

void EventExChangeMenuView::Show(const DB::EventExchangeCharacter& trader) {
  _exchangeChar = &trader;
  _eventId = trader.event_id;
  _exchageCharaId = trader.id;
  _exchangeCharNameText->text = trader.name;
  Exchange::LoadIcon(Exchange::IconIdOf(trader), _exchangeCharIcon);
  UpdateData();
  SetActive(true);
  _animator->Play("In", 0, 0);
}

void EventExChangeMenuView::Hide() {
  if (_animator) _animator->Play("Out", 0, 0);
}

bool EventExChangeMenuView::IsEndAnimation() const {
  return !GetObject().ActiveInTree() || _animator->State().time >= 1;
}

void EventExChangeMenuView::SetActive(bool active) { GetObject().SetActive(active); }

void EventExChangeMenuView::UpdateData() {
  UpdateRelottery();
  UpdateItem();
}

void EventExChangeMenuView::UpdateRelottery() {
  const DB::UserEventArea* area = OwnArea(_eventId);
  const auto prices = Exchange::DrawPricesOf(_eventId);
  const Stock stock = TakeStock(*_exchangeChar);
  _lotCount = area ? area->exchange_character_lot_count : 0;
  _tradedCount = stock.soldOut;

  // A draw is offered only while somebody else has goods.
  const bool drawable = area && stock.ofOthers && _exchangeChar->type == Exchange::DrawnTrader && !prices.empty();
  const int drawsLeft = drawable ? prices.back()->pickup_count - _lotCount : 0;
  _isExistLottery = drawsLeft > 0;
  if (_isExistLottery) {
    _stay.Start(_nextLotteryTimeText, area->exchange_character_end_time);
    _remainLotteryCountText->text = fmt::format("あと{}回可能!", drawsLeft);
  }
  _remainLotteryCountObj->SetActive(_isExistLottery);

  const bool canDraw = _isExistLottery && _tradedCount < Exchange::SoldOutLimit;
  _relotteryButtonOnOffObject[0]->SetActive(canDraw);
  _relotteryButtonOnOffObject[1]->SetActive(!canDraw);
  _nextLotteryTimeObj->SetActive(canDraw);

  if (_exchangeChar->type != Exchange::FixedTrader && !stock.ofShown) AppSceneManager::ReloadScene();
}

void EventExChangeMenuView::UpdateItem() { Exchange::ShowHeldItems(_eventId, _holdItemViews); }

void EventExChangeMenuView::OnUpdate() {
  if (_isExistLottery && !_isExchangeTimeOver) _isExchangeTimeOver = _stay.Tick();
}

void EventExChangeMenuView::OnExchangeButton() {
  if (Exchange::LeaveIfOver(_eventId)) return;
  PopUpManager::OpenPopUp<EventAreaExchangePopup>(PopUpManager::PopUpType::EventAreaExchange,
                                                  {this, &EventExChangeMenuView::UpdateData})
      ->Show(_eventId, _exchageCharaId);
}

void EventExChangeMenuView::OnLotteryButton() {
  if (_relotteryButtonOnOffObject[1]->Active() || Exchange::LeaveIfOver(_eventId)) return;
  PopUpManager::OpenPopUp<EventAreaLotteryConfirmationPopup>(PopUpManager::PopUpType::EventAreaLotteryConfirmation)
      ->Show(_eventId, _stay.End(), _lotCount);
}
}  // namespace EventArea
