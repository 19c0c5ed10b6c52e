#pragma once
#include "app/engine.h"
#include "net/records/names.h"
#include "net/records/record.h"
class CommonCardS;
class SimpleItemView;

namespace EventArea {
// One row of goods: what it gives, what it costs, how often it can still be had.
class EventAreaExchangePopupList : public Component {
 public:
  // Element of DB::EventExchangeGoodsTable::consume_item.
  struct ConsumeItem : DB::Record {
    FIELDS(item_id, amount)
    std::int64_t item_id = 0;
    std::int32_t amount = 0;
  };

  FIELDS(_useItemViews, _PlusFont, _itemIconRawImage, _itemNameText, _cardObject, _remainingText, _getStampObject,
         _infoButton, _receiveOnObject, _receiveOffObject, _warningObject, _warningText, _warningEnoughItemString,
         _warningMaxItemString)

  // exchangeCount: trades left, below 0 without a limit. isReceiveButtonActive: its trader is in the area.
  void Initialize(const DB::EventExchangeGoodsTable& record, int exchangeCount, std::int64_t eventId,
                  bool isReceiveButtonActive, Callback<void()> tradeEndCallback);

  void SetActive(bool active);
  void Hide();
  void OnInfoButton();
  void OnReceiveButton();

 private:
  void ShowCosts();
  void ShowReward();

  // Why goods that are in stock cannot be had; none when they can.
  std::optional<std::string> Obstacle() const;

  std::vector<Ref<SimpleItemView>> _useItemViews;
  std::vector<Ref<Object>> _PlusFont;  // between the costs
  Ref<Image> _itemIconRawImage;
  Ref<CommonCardS> _cardObject;
  Ref<Text> _itemNameText, _remainingText, _warningText;
  Ref<Object> _getStampObject, _infoButton, _receiveOnObject, _receiveOffObject, _warningObject;
  std::string _warningEnoughItemString, _warningMaxItemString;

  const DB::EventExchangeGoodsTable* _record = nullptr;
  std::vector<ConsumeItem> _costItems;
  int _exchangeCount = 0;
  std::int64_t _eventId = 0;
  Callback<void()> _tradeEndCallback;
};

// The goods of one trader; what is sold out sinks to the end.
class EventAreaExchangeScrollView : public Component {
 public:
  FIELDS(_scrollRect, _content, _prefab, _noTaradeMask)

  // exchageCharaId: the trader in the area, the only one who trades. updateData runs after each trade.
  void Initialize(std::int64_t eventId, std::int64_t exchageCharaId, Callback<void()> updateData);

  // Shows that trader's goods.
  void SetNodeData(std::int64_t exchageCharaId);

 private:
  void EntryNode(int index, const DB::EventExchangeGoodsTable& record, int exchangeCount);

  // After a trade.
  void UpdateNode();

  // No scrolling while the rows settle.
  Task RestScrolling();

  Ref<ScrollView> _scrollRect;
  Ref<Object> _content, _prefab;
  Ref<Object> _noTaradeMask;  // over the goods of a trader who is away
  std::vector<Ref<EventAreaExchangePopupList>> _nodes;
  std::int64_t _eventId = 0;
  std::int64_t _activeExchageCharaId = 0, _exchageCharaId = 0;  // in the area; shown
  Callback<void()> _updateData;
};
}  // namespace EventArea
