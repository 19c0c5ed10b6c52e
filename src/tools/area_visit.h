#pragma once
#include "app/team_info.h"
#include "tools/visit.h"
class CommonAreaScene;

// Moves of a player in a team's area, for tests, tours and measurements.
namespace AreaVisit {
// The names of what can be tapped on the stage.
inline constexpr const char* kMainAttraction = "Cmn_SampleMainAttractionL";
inline constexpr const char* kFirstStall = "Cmn_SampleTimeAttractionAL";
inline constexpr const char* kSecondStall = "Cmn_SampleTimeAttractionBL";

// Straight there, without the map.
Ref<CommonAreaScene> Enter(Visit&, TeamType = TeamType::PELMORA);

// Lets guests come, and returns a team whose guest asks for items.
TeamType CallGuests(Visit&);

// Taps it above the heads of the characters, and below the mission notice.
void TapAttraction(Visit&, const char* name);

// Taps the hero with the short-cut as soon as there is one.
void TakeShortCut(Visit&);

// Moves the clocks of server and game, without a login. On a slow machine the server's runs ahead: skip generously.
void Skip(Visit&, std::int64_t seconds);

// Moves both clocks on to the next time that it is so late.
void SkipToHour(Visit&, int hour);

// From the idle main attraction until its boost runs.
void StartBoost(Visit&);
}  // namespace AreaVisit
