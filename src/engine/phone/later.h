#pragma once
// A phone's services never answer inside the call: their answers come at the start of a later frame.
#include "engine/core.h"

namespace engine {
// In the next frame.
void Later(Callback<void()> answer);

// A file of the phone itself, not of the game: purchases, accounts.
std::string PhoneFile(std::string_view name);
}  // namespace engine
