// A scenario with three actors, a voice and text that is being typed.
#include "bench.h"
#include "tools/reader.h"

namespace {
void Time(Meter& meter) {
  Reader reader(meter);
  meter.Enter({anyone, [&] { reader.Open("Opening_02"); }});
  reader.ReadUntil("声が三倍になる");
  meter.Once("tap", {anyone, [&] { reader.Panel()->OnClickDisplay(); }});
  meter.Frames(5);
}

void TimeAgain(Meter& meter) {
  meter.EnterAgain([&] { Reader(meter).Open("Opening_02"); });
}

const TimedScene scenario("scenario", Begin::New, Time);
const TimedScene again("scenario-again", Begin::New, TimeAgain);
}  // namespace
