// A team's area with its heroes and guests.
#include "bench.h"
#include "tools/area_visit.h"

namespace {
void Time(Meter& meter) {
  AreaVisit::Enter(meter, AreaVisit::CallGuests(meter));
  meter.Frames(30);
}

const TimedScene area("area", Begin::Advanced, Time);
}  // namespace
