#pragma once
#include "events/area/event_area_buttons.h"
#include "events/area/event_area_rules.h"
#include "net/records/names.h"
class EventBonusCharaController;
class MyRoomUnit;

namespace API {
struct EventAttractionBonusResponse;
}

namespace EventArea {
class EventAreaMenuController;
class EventAttractionController;
class EventAttractionView;

// Whatever is tapped in the event area comes here: attractions, the trader, the visitor with the gift, the buttons.
class EventAreaUIManager : public EventAreaButtons {
 public:
  FIELDS(eventAttractionController, eventAreaMenuController)

  void Initialize(std::int64_t event);

  std::int64_t GetEventId() const { return eventId; }

  // False while a charge is played: characters are then not answered.
  bool IsActive() const;

  // The gift of the present bonus hours; null between them.
  void SetEventExchangeBonus(const DB::EventExchangeBonus* bonus, Ref<EventBonusCharaController> hours);

  // The visitor stands on the stage; its balloon shows while the gift waits.
  void SetBonusUnit(Ref<MyRoomUnit> unit);

  void OnSelectAttraction(Ref<EventAttractionView> view);

  // The stage reports these two.
  void OnSelectExchangeCharactor(std::int64_t exChangeCharId);
  void OnSelectBonusCharactor(Ref<MyRoomUnit> unit);

  void OnSucceedBonus(const API::EventAttractionBonusResponse& bonusResponse);

  // Announces what the gift's items have earned: mostly a story.
  void OpenPopupEventStory(const API::EventAttractionBonusResponse& bonusResponse);
  Task OpenReceivesResultSinglePopup(ItemRewards rewards);

  // Says that the visitor's stay is over.
  void OpenBonusTimeOutPopup();

 private:
  void ClaimBonus();
  Task SendClaim(std::int64_t event);

  Ref<EventAttractionController> eventAttractionController;
  Ref<EventAreaMenuController> eventAreaMenuController;

  std::int64_t eventId = -1;
  const DB::EventExchangeBonus* eventExchangeBonus = nullptr;
  Ref<EventBonusCharaController> eventBonusCharaController;
  std::int64_t eventExchangeCharacterId = 0;  // the visitor of the last hours
  Ref<MyRoomUnit> bonusUnit;
};
}  // namespace EventArea
