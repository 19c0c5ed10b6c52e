#pragma once
// The chapters played the hard way. Each returns whether the game came through, and saves a picture where it did not.
#include "walk.h"

// Every request that the chapters make goes wrong three times: it is refused, it is lost on its way to the server, and
// its reply is lost. There must be a way on, and it must not go out again unless the player asks.
bool PlayMishaps(const std::vector<const Chapter*>& chapters, const std::string& folder);
