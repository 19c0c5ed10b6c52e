#pragma once
// What the event area hands out outside of trades.
#include "app/engine.h"
#include "net/records/names.h"
#include "net/records/record.h"
class SimpleItemView;

// Popup EventBonusReceive: the visitor of the bonus hours cheers over a gift. Whoever opens it claims the gift when it
// closes, so the counts read "now → then".
class EventAreaBonusReceivePopup : public Component {
 public:
  // Element of DB::EventExchangeBonus::reward.
  struct RewardItem : DB::Record {
    FIELDS(item_id, amount)
    std::int64_t item_id = 0;
    std::int32_t amount = 0;
  };

  FIELDS(_items, _sdParent, words)
  void Show(const DB::EventExchangeBonus& bonus);

 protected:
  void OnUpdate() override;

 private:
  void ShowGifts(const DB::EventExchangeBonus& bonus);
  void ShowVisitor(const std::string& spineId);
  void EndLoadSpineData(Ref<Object> figure, const std::string& spineId);

  // Takes its shadow away, and lets it cheer.
  Task SetShadow();

  std::vector<Ref<SimpleItemView>> _items;
  Ref<Object> _sdParent;
  Ref<Text> words;             // the visitor's
  std::string _spineId;        // of the visitor who is shown or on the way
  Ref<Object> _loadSpineData;  // kept for the next opening
  Ref<Animator> _spneAnimator;
};

// Popup EventAreaReceivesResultSingle: one reward for gathered event items. A story has opened, anything else waits in
// the present box.
class EventAreaReceivesResultSinglePopup : public Component {
 public:
  FIELDS(_itemImage, _storyText, _itemNumText, titleText, presentNote, storyButton, closeButton)

  // itemNum: the event items gathered so far. amount: of the reward.
  void Show(std::int64_t eventId, int itemType, std::int64_t itemId, int itemNum, int amount);

  // To the event's stories.
  void OnStoryButton();

 private:
  Ref<Image> _itemImage;
  Ref<Text> _storyText, _itemNumText;
  Ref<Text> titleText;
  Ref<Object> presentNote, storyButton;
  Ref<Rect> closeButton;
  std::int64_t _eventId = 0;
};
