#pragma once
// Keys. For engine source files only: screens use Pointer, InputField and Phone::BackPressed.
#include "engine/core.h"

namespace engine {
namespace Keys {
// An SDLK_… code, in this frame, and no input field took it.
bool Pressed(int key);
}  // namespace Keys
}  // namespace engine
