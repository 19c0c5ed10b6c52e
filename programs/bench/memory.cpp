// The memory that the program holds. Each alone in a run:
//   bench scenes days      after a new player's first days, and after the same once more
//   bench scenes rounds    after each of several round trips through the large scenes, without a new start
// NAME.memory: resident now; NAME.peak: the most so far; NAME.heap: what is allocated, without the pixels of pictures.
#include <fmt/format.h>
#include <malloc.h>
#include <fstream>

#include "bench.h"
#include "engine/draw/frame.h"
#include "engine/draw/pictures.h"
#include "tools/first_days.h"
#include "tools/round_trip.h"

namespace {
constexpr double kMebibyte = 1 << 20;

// In MiB, of a line like "VmRSS:  135628 kB".
double FromStatus(std::string_view key) {
  std::ifstream lines("/proc/self/status");
  for (std::string line; std::getline(lines, line);)
    if (line.starts_with(key)) return std::stod(line.substr(key.size())) / 1024;
  return 0;
}

void ReportMemory(const std::string& name) {
  const struct mallinfo2 heap = mallinfo2();
  const double pictures = Gpu::Software() ? 4. * double(Pictures::PixelsHeld()) : 0;
  Report(name + ".memory", FromStatus("VmRSS:"), "MiB");
  Report(name + ".peak", FromStatus("VmHWM:"), "MiB");
  Report(name + ".heap", (double(heap.uordblks + heap.hblkhd) - pictures) / kMebibyte, "MiB");
}

// Twice a second, or no picture would take its memory.
void DrawNowAndThen(Meter& meter) {
  meter.whileWaiting = [frames = 0]() mutable {
    if (++frames % 30 == 0) DrawFrame({});
  };
}

void PlayDays(Meter& meter, const std::string& name) {
  DrawNowAndThen(meter);
  for (const FirstDays::Step& step : FirstDays::Steps()) step.play(meter);
  meter.Wait(10);  // until the room has given back what its way in has left free
  ReportMemory(name);
}

void PlayRounds(Meter& meter) {
  DrawNowAndThen(meter);
  for (int round = 1; round <= 4; ++round) {
    PlayRoundTrip(meter);
    if (round % 2 == 0) ReportMemory(fmt::format("rounds-{}", round));
  }
}

const TimedScene once("days", Begin::Tutorial, [](Meter& meter) { PlayDays(meter, "days"); });
const TimedScene again("days-again", Begin::Tutorial, [](Meter& meter) { PlayDays(meter, "days-again"); });
const TimedScene rounds("rounds", Begin::Advanced, PlayRounds);
}  // namespace
