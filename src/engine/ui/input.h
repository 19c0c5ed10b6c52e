#pragma once
// Keys. For engine source files only: screens use Pointer, InputField and Phone::BackPressed.
#include "engine/core.h"

namespace engine {
namespace Keys {
bool Pressed(int key);                                       // an SDLK_… code, in this frame, and no input field took it
}
}  // namespace engine
