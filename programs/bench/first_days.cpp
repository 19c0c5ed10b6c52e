// The memory that the program holds after a new player's first days, and after the same once more. Alone in a run:
// `bench scenes days`.
#include <unistd.h>
#include <fstream>

#include "bench.h"
#include "engine/draw/frame.h"
#include "tools/first_days.h"

namespace {
double ResidentMebibytes() {
  double all = 0, resident = 0;  // pages
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// It draws twice a second, or no picture would take its memory.
void Play(Meter& meter, const std::string& name) {
  int frames = 0;
  meter.whileWaiting = [&frames] {
    if (++frames % 30 == 0) DrawFrame({});
  };
  for (const FirstDays::Step& step : FirstDays::Steps()) step.play(meter);
  meter.whileWaiting = {};
  Report(name, ResidentMebibytes(), "MiB");
}

const TimedScene once("days", Begin::Tutorial, [](Meter& meter) { Play(meter, "days.memory"); });
const TimedScene again("days-again", Begin::Tutorial, [](Meter& meter) { Play(meter, "days-again.memory"); });
}  // namespace
