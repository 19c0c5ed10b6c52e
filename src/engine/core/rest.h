#pragma once

// While nobody looks after the game it stands still, like a phone that lies aside.

namespace engine::Loop {
// Until it is switched off again, a frame only reads events, shows notifications that are due, and draws what the
// window has lost. No update and no task runs, and the clocks of Clock stand. Called while events are read.
void Rest(bool on);
bool Resting();

// Seconds since the start of the program, with those of its rests and those in which the computer slept: for what goes
// on without the player. Clock::realTime leaves them out.
double WallTime();
}  // namespace engine::Loop
