#pragma once
#include "tools/visit.h"

// From the room through battle, area, story, scout and cards, and back into the room. It can be played again and again,
// and should leave nothing behind. For a visit of Begin::Advanced.
void PlayRoundTrip(Visit& visit);
