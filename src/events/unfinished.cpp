// Stand-ins for what other screens call, until events are written.
#include "events/event_utility.h"

namespace EventUtility {
static Lasting<std::int64_t, -1> current;

void EntryEventId(std::int64_t event) { *current = event; }

std::int64_t GetEventId() { return *current; }
}  // namespace EventUtility
