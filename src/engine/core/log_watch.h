#pragma once
// For tools that read the log: the game itself only writes it.
#include "engine/core/callback.h"

namespace engine::Log {
// How many errors were logged since the program began.
int ErrorCount();

// Every line as it is written.
extern Event<void(const std::string& line, bool isError)> written;
}  // namespace engine::Log
