// A team's area with its heroes and guests.
#include "bench.h"
#include "tools/area_visit.h"

namespace {
void Time(Meter& meter) {
  const TeamType team = AreaVisit::CallGuests(meter);
  meter.Enter({anyone, [&] { AreaVisit::Enter(meter, team); }});
  meter.Frames(30);
}

const TimedScene area("area", Begin::Advanced, Time);
}  // namespace
