#pragma once
#include <string>

// From the start of the program, or from Loop::Reset, to its first scene.
namespace Program {
// The address of the local server; "" when the settings name another.
void Begin(const std::string& server);
}  // namespace Program
