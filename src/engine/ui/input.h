#pragma once
// Keys, and the events of SDL as they come. For engine source files only: screens use Pointer, InputField and Phone::BackPressed.
#include "engine/core.h"

union SDL_Event;

namespace engine {
namespace Keys {
bool Pressed(int key);                                       // an SDLK_… code, in this frame, and no input field took it
}
inline bool (*takeEvent)(const SDL_Event&) = nullptr;        // the developer tools look first; true: nobody else gets it
}  // namespace engine
