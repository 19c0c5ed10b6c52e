// The event area with its strollers, its trader and its visitor.
#include "bench.h"
#include "tools/event_area_visit.h"

namespace {
void Time(Meter& meter) {
  EventAreaVisit::EnterTop(meter);
  meter.Enter("EnterBtn", "EventAreaScene");
  meter.Frames(30);
}

const TimedScene eventArea("event-area", Begin::Advanced, Time);
}  // namespace
