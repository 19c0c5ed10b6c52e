/*
 * Runs the registered scene measurements and prints one line for each figure. TimedScene objects
 * enter their functions in a shared map during static initialisation; TimeScenes first times a
 * plain full-screen picture, then hands each wanted function a new Meter. The Meter plays through
 * the scene and collects durations in Times, in microseconds, which are divided by 1000 before
 * they are reported as milliseconds.
 */
#include "bench.h"

#include <fmt/format.h>
#include <GLES3/gl3.h>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <ranges>

#include "engine/draw/frame.h"

namespace {
constexpr double kFrame = 1 / 60.0;

struct Measurement {
  Begin begin;
  void (*time)(Meter&);
};

// A static inside the function is made at first use, so scenes in other files can register in
// whatever order their globals are built.
std::map<std::string, Measurement>& Measurements() {
  static std::map<std::string, Measurement> all;
  return all;
}

// Microseconds until the present frame is on the screen.
double TimePicture(const FrameWish& wish) {
  if (!Gpu::Ready()) return 0;
  const double from = Now();
  DrawFrame(wish);
  // Drawing calls may return before the GPU is done; without this wait only their submission would
  // be timed.
  glFinish();
  return Now() - from;
}

// Milliseconds to rasterise the whole present frame anew.
double TimeDrawing() {
  Times times;
  for (int i = 0; i < 31; ++i) times.all.push_back(TimePicture({.anew = true}));
  return times.Median() / 1000;
}

// The yardstick of this machine: one picture over the whole screen. Its clear margins, which are not drawn, lie
// outside.
void TimeFill() {
  Copy(Templates::Read(
      "<object><Canvas/><object><Rect at='fill' size='400, 240'/><Image picture='icons/gem'/></object></object>",
      "Fill"));
  Loop::Step(kFrame);
  Report("fill.draw", TimeDrawing(), "ms");
  Loop::Reset();
}
}  // namespace

double Now() {
  return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void Report(const std::string& name, double value, const char* unit) {
  fmt::print("{} {:.3f} {}\n", name, value, unit);
  std::fflush(stdout);
}

double Times::Below(double part) {
  std::ranges::sort(all);
  // For 31 values the median is index 15, the middle one, and .99 gives index 30, the last. The
  // cap keeps a part of 1 inside the list.
  return all.empty() ? 0 : all[std::min(all.size() - 1, std::size_t(double(all.size()) * part))];
}

Meter::Meter(Begin begin, std::string name) : Visit(begin), name_(std::move(name)) {}

void Meter::Enter(Callback<void()> moves) {
  DrawFrame();  // the screen that is left has its drawings
  Times frames;
  double last = Now();
  // Each call stores the time since the one before. It refers to locals of this method, so it is
  // cleared before they go.
  whileWaiting = [&] {
    const double now = Now();
    frames.all.push_back(now - std::exchange(last, now));
  };
  moves();
  whileWaiting = {};

  // Most frames only wait: what counts is the work beyond theirs.
  const double waiting = frames.Median();
  double work = 0;
  // With frames of 2, 2, 2 and 50 the median is 2, and the work comes to 48.
  for (double frame : frames.all) work += std::max(0.0, frame - waiting);
  Report(name_ + ".enter", (work + TimePicture({})) / 1000, "ms");
}

void Meter::EnterAgain(const std::function<void()>& moves, const std::function<void()>& approach) {
  approach();
  moves();
  Restart();
  EnterRoom();
  approach();
  Enter({anyone, [&] { moves(); }});
}

void Meter::Enter(const std::string& button, const std::string& scene) {
  // Waiting for the button stays outside the measurement.
  WaitFor("a way to tap " + button, {anyone, [&] { return CanTap(button); }});
  Enter({anyone, [&] {
    Tap(button);
    WaitForScene(scene);
  }});
  Wait(1);
}

void Meter::Frames(double seconds) {
  Times frames;
  double draw = 0;
  const int count = int(seconds / kFrame);
  for (int i = 0; i < count; ++i) {
    frames.Add([] { Loop::Step(kFrame); });
    // Drawn halfway through and outside frames.Add, so that rasterising does not count as logic.
    if (i == count / 2) draw = TimeDrawing();
  }
  Report(name_ + ".logic", frames.Median() / 1000, "ms");
  Report(name_ + ".worst", frames.Below(.99) / 1000, "ms");
  Report(name_ + ".draw", draw, "ms");
}

void Meter::Once(const std::string& what, Callback<void()> action) {
  const double from = Now();
  action();
  // Work that the action leaves to the next frame is counted too.
  Loop::Step(kFrame);
  Report(name_ + "." + what, (Now() - from) / 1000, "ms");
}

TimedScene::TimedScene(const char* name, Begin begin, void (*time)(Meter&)) { Measurements()[name] = {begin, time}; }

int TimeScenes(const std::string& only) {
  const auto isWanted = [&only](const std::string& name) {
    return only.empty() || name == only || name.starts_with(only + "-");
  };
  if (std::ranges::none_of(Measurements() | std::views::keys, isWanted)) {
    fmt::print(stderr, "bench: there is no scene {}\n", only);
    return 2;
  }
  // The last 0 leaves a driver already set in the environment as it is.
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  TimeFill();
  int result = 0;
  for (auto& [name, measurement] : Measurements()) {
    if (!isWanted(name)) continue;
    try {
      Meter meter(measurement.begin, name);
      measurement.time(meter);
    } catch (const Player::Stuck& stuck) {
      fmt::print(stderr, "{}: {}\n", name, stuck.what());
      result = 1;
    }
  }
  return result;
}
