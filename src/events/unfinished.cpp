// Stand-ins for what other screens call, until events are written.
#include "events/event_area.h"

void EventArea::EventAreaUIManager::SetMissionIcon(std::int64_t) {}

REGISTER(EventArea::EventAreaUIManager, Component)

void EventArea::EventAreaUIManager::OnSelectExchangeCharactor(std::int64_t) {}

void EventArea::EventAreaUIManager::OnSelectBonusCharactor(Ref<MyRoomUnit>) {}
