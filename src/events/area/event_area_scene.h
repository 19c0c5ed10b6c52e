#pragma once
#include "app/scene_base.h"
#include "net/records/names.h"
class EventBonusCharaController;

namespace Common {
class SpineManager;
}

namespace EventArea {
class EventAreaBgController;
class EventAreaChargeAnimationController;
class EventAreaUIManager;
}  // namespace EventArea

// The grounds of the event that EventUtility names: its scenery, three attractions, strollers, a trader, and during
// bonus hours a visitor with a gift. See docs/event-area.md.
class EventAreaScene : public AppFw::SceneBase {
 public:
  FIELDS(eventAreaObject, uiBackCamera, stageObject, spineManager, eventAreaUIManager, EventAreaAct)

  Task DoAwake() override;
  void DoStart() override;
  void DoUpdate() override;

  // Asks the server, and builds everything.
  Task Initialized();

  // Bonus hours have begun or ended. Nobody enters or leaves the stage for it.
  void ChangeBonusTaime(bool isActive);

  Ref<EventArea::EventAreaUIManager> GetEventAreaUIManager() const { return eventAreaUIManager; }

 protected:
  void OnDestroy() override;

 private:
  Task BuildBackground();
  Task PlaceStrollers();
  void PlaceTrader();
  void PlaceVisitor();

  Ref<Object> eventAreaObject;  // attractions, buttons and menus
  Ref<Camera> uiBackCamera;
  Ref<Object> stageObject;  // hidden until the background is there
  Ref<Common::SpineManager> spineManager;
  Ref<EventArea::EventAreaUIManager> eventAreaUIManager;
  Ref<EventArea::EventAreaChargeAnimationController> EventAreaAct;

  std::int64_t eventId = -1;
  Ref<EventArea::EventAreaBgController> eventAreaBgController;
  Ref<EventBonusCharaController> eventBonusCharaController;
  const DB::EventExchangeBonus* eventExchangeBonus = nullptr;  // of the present hours
  bool keepsObjects = false;                                   // it has switched the cache of assets on
};
