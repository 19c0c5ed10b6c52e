// Stand-ins for the developers' switches, until their tools are written.
#include "tools/debug_park_event_data.h"

bool DebugParkEventData::IsOpenParkEvent() { return false; }

std::int64_t DebugParkEventData::GetEventId() { return -1; }
