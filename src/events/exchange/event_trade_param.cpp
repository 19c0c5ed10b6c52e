#include "events/exchange/event_trade_param.h"
#include <algorithm>
#include "events/area/event_area_rules.h"
#include "events/exchange/exchange_stock.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/player.h"

namespace {
constexpr int MostAtOnce = 9999;
}

DB::Item* EventTradeParam::GetTradeItemData() const { return TableManager<DB::Item>::Get(_id); }

DB::UserItem* EventTradeParam::GetTradeUserItemData() const {
  return OwnRow<DB::UserItem>([this](auto& row) { return row.item_id == _id; });
}

DB::Card* EventTradeParam::GetTradeCardData() const { return TableManager<DB::Card>::Get(_id); }

DB::UserCard* EventTradeParam::GetTradeUserCardData() const {
  return OwnRow<DB::UserCard>([this](auto& row) { return row.card_id == _id; });
}

DB::Decoration* EventTradeParam::GetTradeDecorationData() const { return TableManager<DB::Decoration>::Get(_id); }

int EventTradeParam::MostTrades() const {
  using namespace EventArea::Exchange;
  int most = _exchangeCount == Unlimited ? MostAtOnce : std::min(_exchangeCount, MostAtOnce);
  if (const int room = RoomFor(_type, _id); room != Unlimited) most = std::min(most, room / std::max(_amount, 1));
  for (const EventTradeCostParam& cost : _costParams)
    if (cost.GetUseNum() > 0) most = std::min(most, int(EventArea::HeldAmount(cost.GetId()) / cost.GetUseNum()));
  return most;
}
