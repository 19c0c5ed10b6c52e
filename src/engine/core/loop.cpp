// The frame loop and its clocks.
#include "engine/core/loop.h"
#include <time.h>
#include <algorithm>
#include <chrono>
#include <thread>
#include "engine/core/internal.h"
#include "engine/core/rest.h"

namespace engine {
namespace {
using Steady = std::chrono::steady_clock;

double Between(Steady::time_point from, Steady::time_point to) {
  return std::chrono::duration<double>(to - from).count();
}

DateTime DeviceTime() {
  return DateTime::OfUnix(std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count());
}

// In which the computer slept, since it was started: the steady clock stands still then.
double SecondsAsleep() {
  timespec all{}, awake{};
  clock_gettime(CLOCK_BOOTTIME, &all);
  clock_gettime(CLOCK_MONOTONIC, &awake);
  return double(all.tv_sec - awake.tv_sec) + double(all.tv_nsec - awake.tv_nsec) * 1e-9;
}

DateTime startOfRun;      // the device's clock at WallTime 0; none: not asked for yet
bool clockIsSet = false;  // by SetUtc: then it only runs with WallTime
double fixedTime = 0;     // not yet covered by fixed steps
double missedTime = 0;    // of rests and sleep
bool quit = false, stepping = false, stepped = false, resting = false;

constexpr int phaseCount = int(Phase::Draw) + 1;

struct HookCall {
  int order;
  void (*call)();
};

struct Hooks {
  std::vector<HookCall> forGood[phaseCount];
  Event<void()> untilReset[phaseCount];
  void (*poll)(double spare) = nullptr;
  void (*settle)() = nullptr;
  bool (*wake)() = nullptr;
};

Hooks& AllHooks() {
  static Hooks& hooks = *new Hooks;
  return hooks;
}

void Run(Phase phase) {
  Hooks& hooks = AllHooks();
  for (auto& h : hooks.forGood[int(phase)]) try {
      h.call();
    } catch (...) {
      ReportException("a hook of the frame loop");
    }
  hooks.untilReset[int(phase)]();
}
}  // namespace

// ---- clocks -------------------------------------------------------------------------------------------------------
double Clock::time, Clock::unscaledTime, Clock::realTime;
float Clock::delta, Clock::unscaledDelta, Clock::smoothDelta, Clock::scale, Clock::fixedDelta, Clock::maxDelta;
std::uint64_t Clock::frame;
int Clock::targetFps;

static void ResetClocks() {
  Clock::time = Clock::unscaledTime = Clock::realTime = fixedTime = missedTime = 0;
  Clock::delta = Clock::unscaledDelta = Clock::smoothDelta = 0;
  Clock::scale = 1;
  Clock::fixedDelta = 0.02f;
  Clock::maxDelta = 1 / 3.0f;
  Clock::frame = 0;
  Clock::targetFps = 60;
  startOfRun = {};
  clockIsSet = false;
}

static const bool clocksAreSet = (ResetClocks(), true);

DateTime Clock::Utc() {
  if (!startOfRun) startOfRun = DeviceTime() - TimeSpan::OfSeconds(Loop::WallTime());
  return startOfRun + TimeSpan::OfSeconds(Loop::WallTime());
}

void Clock::SetUtc(DateTime now) {
  startOfRun = now - TimeSpan::OfSeconds(Loop::WallTime());
  clockIsSet = true;
}

static void Advance(double seconds) {
  Clock::realTime += seconds;
  Clock::unscaledTime += seconds;
  Clock::unscaledDelta = float(seconds);
  Clock::delta = std::min(Clock::unscaledDelta, Clock::maxDelta) * Clock::scale;
  Clock::time += double(Clock::delta);
  Clock::smoothDelta =
      Clock::frame == 1 ? Clock::delta : Clock::smoothDelta + (Clock::delta - Clock::smoothDelta) * 0.2f;
}

// ---- one frame ----------------------------------------------------------------------------------------------------
void Core::CallStarts() {
  World& world = TheWorld();
  // A start may make new components.
  for (int turn = 0; turn < 100 && !world.starting.empty(); ++turn)
    for (auto* c : std::exchange(world.starting, {}))
      if (c->running_ && !std::exchange(c->started_, true) && c->type_->calls & CallsStart)
        Guarded(c, "OnStart", [c] { c->OnStart(); });
}

// Those that join the list meanwhile wait for the next frame. The guard stands around the loop, not around each call.
template <void (Component::*call)()>
void Core::CallEach(const std::vector<Component*>& list, const char* name) {
  const std::size_t n = list.size();
  std::size_t i = 0;
  running.what = name;
  while (i < n) try {
      for (; i < n; ++i) {
        Component* c = list[i];
        if (!c->running_ || !c->started_) continue;
        running.component = c;
        (c->*call)();
      }
    } catch (...) {
      ReportException("");
      ++i;
    }
  running = {};
}

void Core::Frame(double seconds) {
  stepping = true;
  ++Clock::frame;
  if (resting)
    missedTime += seconds;
  else
    Advance(seconds);
  Run(Phase::Input);  // here a rest begins and ends
  if (!resting) Play();
  Run(Phase::Layout);
  Run(Phase::Draw);
  stepping = false;
}

void Core::Play() {
  World& world = TheWorld();
  CallStarts();
  fixedTime += double(Clock::delta);
  for (; Clock::scale > 0 && Clock::fixedDelta > 0 && fixedTime >= double(Clock::fixedDelta) - 1e-6;
       fixedTime -= double(Clock::fixedDelta)) {
    CallEach<&Component::OnFixedUpdate>(world.fixed, "OnFixedUpdate");
    Run(Phase::Fixed);
  }
  CallStarts();
  CallEach<&Component::OnUpdate>(world.updating, "OnUpdate");
  Run(Phase::Tasks);
  StepTasks(false);
  Run(Phase::Animate);
  CallEach<&Component::OnLateUpdate>(world.late, "OnLateUpdate");
  StepTasks(true);
  Purge();
  ServeScenes();
  Purge();
}

namespace Loop {
Event<void(bool)> paused, focused;
Event<void()> quitting;

void At(Phase phase, Callback<void()> call) { AllHooks().untilReset[int(phase)].Add(std::move(call)); }

Hook::Hook(Phase phase, void (*call)(), int order) {
  auto& hooks = AllHooks().forGood[int(phase)];
  hooks.insert(std::find_if(hooks.begin(), hooks.end(), [order](auto& h) { return h.order > order; }), {order, call});
}

void Idle(void (*poll)(double), void (*settle)()) {
  AllHooks().poll = poll;
  AllHooks().settle = settle;
}

void WakeWhen(bool (*call)()) { AllHooks().wake = call; }

void Quit() { quit = true; }

bool Stepped() { return stepped; }

void Rest(bool on) { resting = on; }

bool Resting() { return resting; }

double WallTime() { return Clock::realTime + missedTime; }

void Step(double seconds) {
  if (stepping) return Log::Error("Loop::Step was called inside a frame");
  if (auto* settle = AllHooks().settle) settle();
  stepped = true;
  Core::Frame(seconds);
}

static void WaitUntil(Steady::time_point due) {
  const Hooks& hooks = AllHooks();
  for (auto now = Steady::now(); now < due; now = Steady::now()) {
    const auto slice = std::min(due, now + std::chrono::milliseconds(50));
    if (hooks.poll) hooks.poll(Between(now, slice));
    std::this_thread::sleep_until(slice);
    if (slice < due && hooks.wake && hooks.wake()) return;
  }
}

void Run() {
  stepped = false;
  Core::SeedFromClock(std::uint64_t(DeviceTime().ticks));
  double asleep = SecondsAsleep();
  for (auto last = Steady::now(); !quit;) {
    const int fps = resting ? 1 : std::max(Clock::targetFps, 1);
    WaitUntil(last + std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(1.0 / fps)));
    const auto now = Steady::now();
    const double asleepBefore = std::exchange(asleep, SecondsAsleep());
    missedTime += asleep - asleepBefore;
    if (!clockIsSet) startOfRun = {};  // follows a device whose clock is set while we run
    Core::Frame(Between(last, now));
    last = now;
  }
  quitting();
}

void Reset() {
  if (stepping) return Log::Error("Loop::Reset was called inside a frame");
  World& world = TheWorld();
  // Callbacks and guards may make new things.
  for (int turn = 0; turn < 10 && (turn < 2 || Core::TaskCount()); ++turn) {
    while (!world.scenes.empty()) Core::Close(world.scenes.back());
    for (auto& o : world.persistent.Roots()) DestroyNow(o);
    for (auto& task : std::vector<TaskHandle>(world.tasks)) task.Stop();
    Core::DropRequests();
    Core::Purge();
    Core::StepTasks(false);
  }
  Templates::Clear();
  Core::ForgetData();
  Core::ForgetLastings();
  Core::DestroyAllEntities();
  Core::Purge();
  Core::ForgetLastings();  // destructors may have used some
  for (auto& event : AllHooks().untilReset) event.Clear();
  paused.Clear();
  focused.Clear();
  quitting.Clear();
  Scenes::loaded.Clear();
  Scenes::unloaded.Clear();
  quit = resting = false;
  ResetClocks();
  Core::ResetRandom();
}
}  // namespace Loop
}  // namespace engine
