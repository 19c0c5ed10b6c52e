#pragma once
#include "walk.h"

// The chapters on a bad line. First every request that a screen sends is refused, and tried again until the chapter
// goes on. Then each route of each scene, in the chapter that reaches it soonest, loses its reply, is refused, and is
// lost on its way to the server; each time the player goes by the title to the room. Nothing may go out again unasked
// or be carried out twice, the room must answer and show the server's counters, and the way to that request must be
// open again. After all chapters it names the routes that none has sent.
// False, with a line and a picture for each trouble: the game did not come through.
bool PlayMishaps(const std::vector<const Chapter*>& chapters, const std::string& folder);
