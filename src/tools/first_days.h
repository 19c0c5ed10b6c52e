#pragma once
#include <span>

#include "tools/visit.h"

// What a new player does on the first two days, by taps alone and with nothing but what the game gives. For a test, a
// tour and a measurement:
//   for (const FirstDays::Step& step : FirstDays::Steps()) step.play(visit);
namespace FirstDays {
// The first takes a visit of Begin::Tutorial; each ends in the room.
struct Step {
  const char* name;
  void (*play)(Visit&);
};

std::span<const Step> Steps();

// From wherever the player is, with the back key as far as the footer is not in reach.
void GoHome(Visit&);

// What the header shows and what the server holds, when they differ; else nothing.
std::string CompareCounters(Visit&);
}  // namespace FirstDays
