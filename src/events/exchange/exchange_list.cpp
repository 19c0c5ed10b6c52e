#include "events/exchange/exchange_list.h"
#include <fmt/format.h>
#include <algorithm>
#include "cards/widgets/common_card_s.h"
#include "events/area/event_area_rules.h"
#include "events/exchange/event_trade_item_popup.h"
#include "events/exchange/exchange_stock.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "rewards/reward_view.h"
#include "ui/pop_up_manager.h"
#include "ui/simple_item_view.h"
#include "ui/ui_common_utility.h"

REGISTER(EventArea::EventAreaExchangePopupList::ConsumeItem, void)
REGISTER(EventArea::EventAreaExchangePopupList, Component, OnInfoButton, OnReceiveButton)
REGISTER(EventArea::EventAreaExchangeScrollView, Component)

using Utility::Const::ItemType;

namespace EventArea {
// ---- a row ----------------------------------------------------------------------------------------------------------
void EventAreaExchangePopupList::Initialize(const DB::EventExchangeGoodsTable& record, int exchangeCount,
                                            std::int64_t eventId, bool isReceiveButtonActive,
                                            Callback<void()> tradeEndCallback) {
  _record = &record;
  _costItems = Json::ReadList<ConsumeItem>(record.consume_item);
  _exchangeCount = std::max(exchangeCount, Exchange::Unlimited);
  _eventId = eventId;
  _tradeEndCallback = tradeEndCallback;
  SetActive(true);
  ShowCosts();
  ShowReward();

  const bool soldOut = exchangeCount == 0;
  _remainingText->text = exchangeCount < 0 ? "無制限" : fmt::format("あと{}回", exchangeCount);
  _getStampObject->SetActive(soldOut);

  const std::optional<std::string> obstacle = soldOut ? std::nullopt : Obstacle();
  _warningObject->SetActive(obstacle.has_value());
  _warningText->text = obstacle.value_or("");
  const bool canTrade = isReceiveButtonActive && !soldOut && !obstacle;
  _receiveOnObject->SetActive(canTrade);
  _receiveOffObject->SetActive(!canTrade);
}

void EventAreaExchangePopupList::ShowCosts() {
  for (std::size_t i = 0; i < _useItemViews.size(); ++i) {
    _useItemViews[i]->SetActive(i < _costItems.size());
    if (i < _costItems.size())
      _useItemViews[i]->Initialize(_costItems[i].item_id, std::to_string(_costItems[i].amount));
  }
  for (std::size_t i = 0; i < _PlusFont.size(); ++i) _PlusFont[i]->SetActive(i + 1 < _costItems.size());
}

void EventAreaExchangePopupList::ShowReward() {
  const ItemType type = ItemType(_record->reward_type);
  const auto reward = Utility::ItemManager::GetItem(type, _record->reward_id).value_or(Utility::BaseItemData{});
  RewardView::ShowThing(reward, _itemIconRawImage, _cardObject);
  _itemNameText->text = reward.Name;
  if (type == ItemType::CARD) _itemNameText->text = RewardView::WithHero(_itemNameText->text, _record->reward_id);
  if (_record->reward_amount >= 2) _itemNameText->text += fmt::format(" x {}", _record->reward_amount);
  _infoButton->SetActive(type != ItemType::DIA && type != ItemType::KISEKI);
}

std::optional<std::string> EventAreaExchangePopupList::Obstacle() const {
  auto isShort = [](const ConsumeItem& cost) { return HeldAmount(cost.item_id) < cost.amount; };
  if (std::ranges::any_of(_costItems, isShort)) return _warningEnoughItemString;
  const int room = Exchange::RoomFor(_record->reward_type, _record->reward_id);
  if (room != Exchange::Unlimited && room < _record->reward_amount) return _warningMaxItemString;
  return std::nullopt;
}

void EventAreaExchangePopupList::SetActive(bool active) { GetObject().SetActive(active); }

void EventAreaExchangePopupList::Hide() { SetActive(false); }

void EventAreaExchangePopupList::OnInfoButton() {
  UICommonUtility::OpenInfoPopup(ItemType(_record->reward_type), _record->reward_id);
}

void EventAreaExchangePopupList::OnReceiveButton() {
  EventTradeParam trade(_record->reward_type, _record->reward_id, _record->reward_amount, _exchangeCount, _eventId,
                        _record->id);
  std::vector<EventTradeCostParam> costs;
  for (const ConsumeItem& cost : _costItems) costs.emplace_back(cost.item_id, cost.amount);
  trade.SetCostParams(std::move(costs));
  PopUpManager::OpenPopUp<EventTradeItemPopup>(PopUpManager::PopUpType::EventTradeItem)
      ->Initialize(trade, _tradeEndCallback);
}

// ---- the list -------------------------------------------------------------------------------------------------------
void EventAreaExchangeScrollView::Initialize(std::int64_t eventId, std::int64_t exchageCharaId,
                                             Callback<void()> updateData) {
  _eventId = eventId;
  _activeExchageCharaId = exchageCharaId;
  _exchageCharaId = 0;
  _updateData = updateData;
  SetNodeData(exchageCharaId);
}

void EventAreaExchangeScrollView::SetNodeData(std::int64_t exchageCharaId) {
  if (std::exchange(_exchageCharaId, exchageCharaId) != exchageCharaId) {
    _scrollRect->Stop();
    _scrollRect->content->pos.y = 0;
  }
  _noTaradeMask->SetActive(exchageCharaId != _activeExchageCharaId);

  const Exchange::Lineup lineup = Exchange::ParseLineup(
      OwnRow<DB::UserEventExchange>([exchageCharaId](auto& row) { return row.character_id == exchageCharaId; }));
  std::vector<const DB::EventExchangeGoodsTable*> soldOut;
  int placed = 0;
  for (const DB::EventExchangeGoodsTable* goods : Exchange::GoodsOf(exchageCharaId)) {
    const int left = Exchange::TradesLeft(lineup, goods->id);
    if (left == 0 && goods->exchange_count != 0)
      soldOut.push_back(goods);
    else
      EntryNode(placed++, *goods, left);
  }
  for (const DB::EventExchangeGoodsTable* goods : soldOut) EntryNode(placed++, *goods, 0);
  for (auto i = std::size_t(placed); i < _nodes.size(); ++i) _nodes[i]->Hide();

  StopTasks();
  StartTask(RestScrolling());
}

void EventAreaExchangeScrollView::EntryNode(int index, const DB::EventExchangeGoodsTable& record, int exchangeCount) {
  if (index == std::ssize(_nodes))
    _nodes.push_back(Copy(_prefab, _content, Keep::Nothing)->Get<EventAreaExchangePopupList>());
  _nodes[std::size_t(index)]->Initialize(record, exchangeCount, _eventId, _exchageCharaId == _activeExchageCharaId,
                                         {this, &EventAreaExchangeScrollView::UpdateNode});
}

void EventAreaExchangeScrollView::UpdateNode() {
  SetNodeData(_exchageCharaId);
  _updateData();
}

Task EventAreaExchangeScrollView::RestScrolling() {
  _scrollRect->SetEnabled(false);
  co_await Seconds(.5f);
  _scrollRect->SetEnabled(true);
}
}  // namespace EventArea
