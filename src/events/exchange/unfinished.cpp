// Stand-ins for what the event area calls, until the exchange is written.
#include "events/exchange/bonus_popups.h"
#include "events/exchange/event_ex_change_menu_view.h"

REGISTER(EventAreaBonusReceivePopup, Component)
REGISTER(EventAreaReceivesResultSinglePopup, Component)
REGISTER(EventArea::EventExChangeMenuView, Component)

void EventAreaBonusReceivePopup::Show(const DB::EventExchangeBonus&) {}

void EventAreaReceivesResultSinglePopup::Show(std::int64_t, int, std::int64_t, int) {}

void EventArea::EventExChangeMenuView::Show(const DB::EventExchangeCharacter&) {}

void EventArea::EventExChangeMenuView::Hide() {}

void EventArea::EventExChangeMenuView::SetActive(bool) {}

bool EventArea::EventExChangeMenuView::IsEndAnimation() const { return true; }
