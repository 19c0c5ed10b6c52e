// A plain screen, as a yardstick for the others.
#include "bench.h"

namespace {
void Time(Meter& meter) {
  meter.Enter("Group/Menu", "MenuTopScene");
  meter.Frames(5);
}

const TimedScene menu("menu", Begin::New, Time);
}  // namespace
