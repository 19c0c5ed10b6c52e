#pragma once
#include "app/const.h"
#include "net/records/names.h"

// How many of an item one trade costs.
class EventTradeCostParam {
 public:
  EventTradeCostParam(std::int64_t itemId, int useNum) : _itemId(itemId), _useNum(useNum) {}

  std::int64_t GetId() const { return _itemId; }

  std::int64_t GetUseNum() const { return _useNum; }

 private:
  std::int64_t _itemId;
  int _useNum;
};

// A row of goods as the trade popup needs it.
class EventTradeParam {
 public:
  EventTradeParam() = default;

  // amount: of the goods in one trade. exchangeCount: trades left, -1 without a limit. tradeId: the row of goods.
  EventTradeParam(int type, std::int64_t id, int amount, int exchangeCount, std::int64_t eventId, std::int64_t tradeId)
      : _type(type), _id(id), _amount(amount), _exchangeCount(exchangeCount), _eventId(eventId), _tradeId(tradeId) {}

  void SetCostParams(std::vector<EventTradeCostParam> costParams) { _costParams = std::move(costParams); }

  Utility::Const::ItemType GetTradeItemType() const { return Utility::Const::ItemType(_type); }

  int GetTradeType() const { return _type; }

  std::int64_t GetId() const { return _id; }

  int GetAmount() const { return _amount; }

  int GetExchangeCount() const { return _exchangeCount; }

  std::int64_t GetEventid() const { return _eventId; }

  std::int64_t GetTradeId() const { return _tradeId; }

  const std::vector<EventTradeCostParam>& GetCostParams() const { return _costParams; }

  // The master row of the goods, and the player's own; null for none.
  DB::Item* GetTradeItemData() const;
  DB::UserItem* GetTradeUserItemData() const;
  DB::Card* GetTradeCardData() const;
  DB::UserCard* GetTradeUserCardData() const;
  DB::Decoration* GetTradeDecorationData() const;

  // The most trades that can be made at once with what the player holds and may hold; 0 when not even one.
  int MostTrades() const;

 private:
  int _type = 0;
  std::int64_t _id = 0;
  int _amount = 0, _exchangeCount = 0;
  std::int64_t _eventId = 0, _tradeId = 0;
  std::vector<EventTradeCostParam> _costParams;
};
