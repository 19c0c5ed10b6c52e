#include "bench.h"

#include <fmt/format.h>
#include <GLES3/gl3.h>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "app/scene_base.h"
#include "assets/loading_manager.h"
#include "engine/draw/frame.h"
#include "tools/finger.h"

namespace {
constexpr double kFrame = 1 / 60.0;

struct Measurement {
  Begin begin;
  void (*time)(Meter&);
};

std::map<std::string, Measurement>& Measurements() {
  static std::map<std::string, Measurement> all;
  return all;
}

// Milliseconds to rasterise the whole present frame anew.
double TimeDrawing() {
  if (!Gpu::Ready()) return 0;
  Times times;
  for (int i = 0; i < 9; ++i) {
    times.Add([] {
      DrawFrame({.anew = true});
      glFinish();
    });
  }
  return times.Median() / 1000;
}

// The yardstick of this machine: one picture over the whole screen.
void TimeFill() {
  Copy(Templates::Read("<object><Canvas/><object><Rect at='fill'/><Image picture='icons/gem'/></object></object>",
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
  return all.empty() ? 0 : all[std::min(all.size() - 1, std::size_t(double(all.size()) * part))];
}

Meter::Meter(Begin begin, std::string name) : Visit(begin), name_(std::move(name)) {}

void Meter::Enter(const std::string& button, const std::string& scene) {
  WaitFor("a way to tap " + button, {anyone, [&] { return CanTap(button); }});
  finger::Tap(See(button));
  Enter(scene);
}

void Meter::Enter(const std::string& scene) {
  Times frames;
  const double giveUp = Clock::realTime + 60;
  while (Scenes::Active() != scene || !*AppFw::SceneBase::isInitializeScene || *LoadingManager::inLoading) {
    if (Clock::realTime > giveUp) throw Stuck("waited in vain for " + scene + "\n" + Loop::Report());
    frames.Add([] { Loop::Step(kFrame); });
  }
  // Most frames only wait: what counts is the work beyond theirs.
  const double waiting = frames.Median();
  double work = 0;
  for (double frame : frames.all) work += std::max(0.0, frame - waiting);
  Report(name_ + ".enter", work / 1000, "ms");
  Wait(1);
}

void Meter::Frames(double seconds) {
  Times frames;
  double draw = 0;
  const int count = int(seconds / kFrame);
  for (int i = 0; i < count; ++i) {
    frames.Add([] { Loop::Step(kFrame); });
    if (i == count / 2) draw = TimeDrawing();
  }
  Report(name_ + ".logic", frames.Median() / 1000, "ms");
  Report(name_ + ".worst", frames.Below(.99) / 1000, "ms");
  Report(name_ + ".draw", draw, "ms");
}

void Meter::Once(const std::string& what, Callback<void()> action) {
  const double from = Now();
  action();
  Loop::Step(kFrame);
  Report(name_ + "." + what, (Now() - from) / 1000, "ms");
}

TimedScene::TimedScene(const char* name, Begin begin, void (*time)(Meter&)) { Measurements()[name] = {begin, time}; }

int TimeScenes(const std::string& only) {
  if (!only.empty() && !Measurements().contains(only)) {
    fmt::print(stderr, "bench: there is no scene {}\n", only);
    return 2;
  }
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  TimeFill();
  int result = 0;
  for (auto& [name, measurement] : Measurements()) {
    if (!only.empty() && name != only && !name.starts_with(only + "-")) continue;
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
