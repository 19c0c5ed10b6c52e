#pragma once
// Keys and wheel. For engine source files only: screens use Pointer, InputField and Phone::BackPressed.
#include "engine/core.h"

namespace engine {
class Button;

// A key or the wheel stands in for a tap on its middle: nothing happens where that is covered.
void PressIfReached(Button& button);

namespace Keys {
// An SDLK_… code, in this frame, and no input field took it.
bool Pressed(int key);
}  // namespace Keys

namespace Wheel {
// Notches of the mouse wheel in this frame; above 0 towards the start of a list.
float Turned();
}  // namespace Wheel
}  // namespace engine
