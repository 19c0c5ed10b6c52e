#pragma once
#include "app/engine.h"

// For tools that want to know what the game asks of its server.
namespace ApiWatch {
// Each time a request goes out, also for a retry.
inline Event<void(const std::string& path)> sent;

// The server has answered the last one with this code in place of 200.
inline Event<void(int code)> refused;
}  // namespace ApiWatch
