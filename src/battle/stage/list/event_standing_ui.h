#pragma once
#include "app/engine.h"

// The player's place, points and tickets in a battle event, beside its stages.
class EventStandingUI : public Component {
 public:
  FIELDS(EventRankText, EventPointText, EventTicketIconImage, EventTicketNumText, BonusPointNumText)

  void Show(std::int64_t event);

 private:
  Ref<Text> EventRankText, EventPointText, EventTicketNumText;
  Ref<Image> EventTicketIconImage;
  Ref<Text> BonusPointNumText;  // its parent is shown while there is a bonus; may be absent
};
