#pragma once

namespace engine::Sound {
// While it is on, all sounds stand still, also those that begin meanwhile and those of movies. Which of them were
// paused before stays as it is.
void Hold(bool on);
}  // namespace engine::Sound
