// A team's area with its heroes and guests.
#include "bench.h"
#include "tools/area_visit.h"

namespace {
void Time(Meter& meter) {
  meter.Ask("work/pickup", {{"kind", "1"}});
  AreaVisit::Enter(meter);
  meter.Frames(30);
}

const TimedScene area("area", Begin::Advanced, Time);
}  // namespace
