#pragma once
// The chapters played the hard way. Each returns whether the game came through, and saves a picture where it did not.
#include "walk.h"

// Every request of the chapters is refused, and tried again until the chapter goes on. Then each route, in the chapter
// that reaches it soonest, is refused, is lost on its way to the server, and loses its reply, and the player goes to
// the title. Nothing may go out again unasked or be carried out twice, and the way to that request must be open again.
bool PlayMishaps(const std::vector<const Chapter*>& chapters, const std::string& folder);

// Hasty fingers take over at every picture of the chapters, so many times with other seeds.
bool PlayFingers(const std::vector<const Chapter*>& chapters, const std::string& folder, int seeds);

// ---- what both are made of ----
// Begins the chapter without pictures and hands it to `play`. False, with a line and a picture: it has got stuck, or
// the game has logged an error that does not hold the expected words.
bool Try(const Chapter& chapter, const std::string& prefix, const std::string& expected,
         std::function<void(Walk&)> play);

// Ends a chapter early.
struct Interruption {};

void PlayUntilInterrupted(const Chapter& chapter, Walk& walk);
