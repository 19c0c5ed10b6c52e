#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// Popup EventBonusReceive.
class EventAreaBonusReceivePopup : public Component {
 public:
  FIELDS()
  void Show(const DB::EventExchangeBonus&);
};

// Popup EventAreaReceivesResultSingle.
class EventAreaReceivesResultSinglePopup : public Component {
 public:
  FIELDS()
  void Show(std::int64_t event, int itemType, std::int64_t item, int number);
};
