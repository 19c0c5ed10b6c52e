#pragma once

namespace engine::Screen {
// While it is on, the window keeps the picture that it shows, unless it has lost it. The game goes on behind it.
void Hold(bool on);

bool IsHeld();
}  // namespace engine::Screen
