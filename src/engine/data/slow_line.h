#pragma once

// For tests and tools: a bad connection in virtual time, the same in every run.

namespace engine::Http {
// From now on no transfer is done earlier than so many seconds of Clock::realTime after it was sent; until Loop::Reset.
void DelayReplies(double seconds);
}  // namespace engine::Http
