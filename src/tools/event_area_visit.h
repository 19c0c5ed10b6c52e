#pragma once
#include "tools/visit.h"

// Moves of a player in the event area, for tests, tours and measurements.
namespace EventAreaVisit {
inline constexpr std::int64_t kEvent = 4001;

// To the event's front page, without the map and without its opening story.
void EnterTop(Visit&);

// Straight into the area.
void Enter(Visit&);

// Opens its menu. index: 0 to 2.
void TapAttraction(Visit&, int index);

void TapTrader(Visit&);
void TapBonusGuest(Visit&);

// From the area to the panel of the charge.
void OpenCharge(Visit&, int index);

// From the show of a charge, which has been asked for, until its result has come up.
void WatchCharge(Visit&);

// Taps the result's news away, and then that button.
void LeaveResult(Visit&, const char* button);

// Moves the clocks of server and game to so many seconds after the event's end.
void SkipPastEnd(Visit&, std::int64_t seconds);
}  // namespace EventAreaVisit
