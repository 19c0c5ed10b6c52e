#pragma once

// Every button clicks, unless its action makes a sound of its own.
namespace ClickSound {
// Some sound was asked for in this frame: that is the answer to the tap.
void NoteOtherSound();
}  // namespace ClickSound
