#pragma once
// A phone's services never answer inside the call: their answers come at the start of a later frame.
#include "engine/core.h"

namespace engine {
void Later(Callback<void()> answer);                         // in the next frame
std::string PhoneFile(std::string_view name);                // a file of the phone itself, not of the game: purchases, accounts
}  // namespace engine
