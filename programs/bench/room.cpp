// The room with its five heroes.
#include "bench.h"

namespace {
void Time(Meter& meter) { meter.Frames(30); }

const TimedScene room("room", Begin::Advanced, Time);
}  // namespace
