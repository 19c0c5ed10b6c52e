#pragma once
#include "app/engine.h"
#include "net/records/names.h"

namespace EventArea {
// The menu of the trader.
class EventExChangeMenuView : public Component {
 public:
  FIELDS()
  void Show(const DB::EventExchangeCharacter&);
  void Hide();
  void SetActive(bool);
  bool IsEndAnimation() const;
};
}  // namespace EventArea
