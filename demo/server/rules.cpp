// The rules that all areas share: paying and giving, levels, days, missions, stories.
#include "server/call.h"

namespace demo {
bool Call::running(const Table::Row& row) const { return seconds(row.text("open_at")) <= world.now() && world.now() < seconds(row.text("close_at")); }
}  // namespace demo
