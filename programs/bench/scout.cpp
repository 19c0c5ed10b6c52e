// A draw of ten cards: the ride to the gate, then one card after another.
#include "bench.h"
#include "tools/scout_visit.h"

namespace {
// The shared way into a draw. Only the confirmation is handed to Enter to be timed; choosing the
// option comes before it, and the tap in the middle after it.
void StartTen(Meter& meter) {
  ScoutVisit scouts(meter);
  scouts.Enter();
  scouts.TapOption(0);
  meter.Enter({anyone, [&] { scouts.Confirm(); }});
  meter.Wait(2);
  meter.Tap(Vec2{.5f, .5f});
}

void Ride(Meter& meter) {
  StartTen(meter);
  meter.Frames(8);
}

void Cards(Meter& meter) {
  StartTen(meter);
  ScoutVisit(meter).WaitForCards();
  meter.Once("next", {anyone, [&meter] { meter.Tap(Vec2{.5f, .5f}); }});
  meter.Frames(4);
}

// The choice is handed over separately from the confirmation, since Confirm needs an option chosen
// first.
void Again(Meter& meter) {
  ScoutVisit scouts(meter);
  const auto ask = [&] {
    scouts.Enter();
    scouts.TapOption(0);
  };
  meter.EnterAgain([&] { scouts.Confirm(); }, ask);
}

const TimedScene again("scout-again", Begin::Rich, Again);
const TimedScene ride("scout-ride", Begin::Rich, Ride);
const TimedScene cards("scout-cards", Begin::Rich, Cards);
}  // namespace
