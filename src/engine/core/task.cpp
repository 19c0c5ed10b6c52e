// Tasks. A TaskState stands for a started task; its coroutines hang together through TaskFrame::parent, and the
// innermost one is resumed. Stopping marks a task and frees its coroutines, unless a step of it is on the stack: then
// the end of that step frees them. Guards inside a task run while it is freed, and may do anything.
#include "engine/core/task.h"
#include <algorithm>
#include <cstdio>
#include "engine/core/internal.h"

namespace engine {
struct TaskState {
  enum class Status : std::uint8_t { Running, Ended, Stopped };
  Task root;
  TaskFrame* leaf;               // the innermost coroutine
  TaskWait* wait = nullptr;      // what that one waits for; none: the next frame
  TaskState* joining = nullptr;  // the task that it waits for
  std::uint64_t frame = 0;       // of its last step
  double since = 0;              // the time of its last step
  const char* file = "";         // where it waited before that
  int line = 0;
  Status status = Status::Running;
  bool onStack = false, paused = false, byHand = false;
  int uses = 0;  // handles
  Component* host = nullptr;
  TaskState *next = nullptr, *before = nullptr;  // among the tasks of its host
  std::string name;
  std::vector<TaskHandle> joiners;  // tasks that wait for this one

  explicit TaskState(Task t) : root(std::move(t)), leaf(root.Root()) { leaf->task = this; }

  bool Runs() const { return status == Status::Running; }
};

static TaskWait oneFrame;

// ---- coroutines ---------------------------------------------------------------------------------------------------
TaskFrame::TaskFrame(Entity* o) : owner(o), next(o->frames_) {
  if (next) next->before = this;
  o->frames_ = this;
}

TaskFrame::~TaskFrame() {
  if (!owner) return;
  (before ? before->next : owner->frames_) = next;
  if (next) next->before = before;
}

std::coroutine_handle<> TaskFrame::Enter(TaskFrame& outer, TaskFrame& inner) noexcept {
  if (inner.owner && !inner.owner->Alive()) {  // destroyed between the call and the co_await
    inner.error = std::make_exception_ptr(NoneError("the object of a task has been destroyed"));
    return outer.self;
  }
  inner.parent = &outer;
  inner.task = outer.task;
  outer.task->leaf = &inner;
  return inner.self;
}

std::coroutine_handle<> TaskFrame::Leave(TaskFrame& f) noexcept {
  TaskState* task = std::exchange(f.task, nullptr);
  if (!f.parent) return std::noop_coroutine();
  task->leaf = f.parent;
  return f.parent->self;
}

void TaskFrame::Suspend(TaskFrame& f, TaskWait* wait) noexcept { f.task->wait = wait; }

// ---- handles ------------------------------------------------------------------------------------------------------
TaskHandle::TaskHandle(TaskState* t) : t_(t) {
  if (t_) ++t_->uses;
}

TaskHandle::TaskHandle(const TaskHandle& o) : TaskHandle(o.t_) {}

TaskHandle::~TaskHandle() {
  if (t_ && t_->uses == 1) Stop();  // a dropped stepper's: its guards may still make handles
  if (t_ && --t_->uses == 0) delete t_;
}

bool TaskHandle::Running() const { return t_ && t_->Runs(); }

bool TaskHandle::Ended() const { return t_->status == TaskState::Status::Ended; }

void TaskHandle::Pause() {
  if (t_) t_->paused = true;
}

void TaskHandle::Resume() {
  if (t_) t_->paused = false;
}

void TaskHandle::Join(TaskFrame& f) {
  f.task->wait = &oneFrame;  // of a task that was refused
  if (!t_) return;
  TaskHandle waiting(f.task);
  if (!t_->Runs()) return waiting.Stop();  // it was stopped before
  f.task->joining = t_;
  t_->joiners.push_back(std::move(waiting));
}

void TaskHandle::Stop() {
  if (!Running()) return;
  const TaskHandle keep(*this);  // a guard may drop the last one
  TaskState& t = *t_;
  t.status = TaskState::Status::Stopped;
  TheWorld().tasksEnded = true;
  Core::Unhost(t);
  if (!t.onStack) Core::Free(t);
  for (auto& h : std::exchange(t.joiners, {}))
    if (h.t_->joining == &t) h.Stop();
}

// ---- steps --------------------------------------------------------------------------------------------------------
void Core::Free(TaskState& t) { const Task gone(std::move(t.root)); }

void Core::Unhost(TaskState& t) {
  if (!t.host) return;
  (t.before ? t.before->next : t.host->tasks_) = t.next;
  if (t.next) t.next->before = t.before;
  t.host = nullptr;
}

// The caller holds a handle.
void Core::Resume(TaskState& t) {
  const Running before = std::exchange(running, {.task = &t});
  if (t.wait) {
    t.file = t.wait->file;
    t.line = t.wait->line;
  }
  t.wait = nullptr;
  t.joining = nullptr;
  t.frame = Clock::frame;
  t.since = Clock::realTime;
  t.onStack = true;
  t.leaf->self.resume();
  t.onStack = false;

  TaskFrame* root = t.root.Root();
  if (root->self.done()) {
    if (root->error) try {
        std::rethrow_exception(root->error);
      } catch (...) {
        ReportException("");
      }
    if (t.Runs()) t.status = TaskState::Status::Ended;
    TheWorld().tasksEnded = true;
    Unhost(t);
  }
  running = before;
  if (!t.Runs()) Free(t);
}

// Whether it may go on. The test is code of the task and may stop it.
static bool Ready(TaskState& t) {
  if (!t.wait || !t.wait->ready) return true;
  const Running before = std::exchange(running, {.task = &t});
  t.onStack = true;
  const bool ready = t.wait->ready(*t.wait);
  t.onStack = false;
  running = before;
  if (!t.Runs()) Core::Free(t);
  return ready && t.Runs();
}

// Those that waited for an ended task go on in the same frame, and those that waited for them.
static void WakeJoiners(TaskState& ended) {
  std::vector<TaskHandle> waiting = std::exchange(ended.joiners, {});
  for (std::size_t i = 0; i < waiting.size(); ++i) {
    TaskState& t = *Core::State(waiting[i]);
    if (!t.Runs()) continue;
    t.joining = nullptr;
    if (t.paused || t.byHand) continue;
    Core::Resume(t);
    if (t.status == TaskState::Status::Ended)
      for (auto& h : std::exchange(t.joiners, {})) waiting.push_back(std::move(h));
  }
}

void Core::StepTasks(bool endOfFrame) {
  World& world = TheWorld();
  for (std::size_t i = 0, n = world.tasks.size(); i < n; ++i) {
    TaskState& t = *world.tasks[i].t_;
    if (!t.Runs() || t.paused || t.joining || t.onStack) continue;
    if ((t.wait && t.wait->endOfFrame) != endOfFrame || (!endOfFrame && t.frame == Clock::frame)) continue;
    const TaskHandle keep(&t);  // the list may move
    if (!Ready(t)) continue;
    Resume(t);
    if (t.status == TaskState::Status::Ended && !t.joiners.empty()) WakeJoiners(t);
  }
  if (std::exchange(world.tasksEnded, false))
    std::erase_if(world.tasks, [](const TaskHandle& h) { return !h.Running(); });
}

int Core::TaskCount() { return int(TheWorld().tasks.size()); }

// ---- starting, stopping -------------------------------------------------------------------------------------------
static Task Nothing() { co_return; }

// Not empty, and its object still there.
static bool CanRun(const Task& t) { return t.Root() && (!t.Root()->owner || t.Root()->owner->Alive()); }

TaskHandle Core::Start(Task task, std::string_view name, Component* host) {
  if (!CanRun(task)) task = Nothing();
  auto* t = new TaskState(std::move(task));
  const TaskHandle handle(t);
  t->name = name;
  if (host) {
    t->host = host;
    t->next = std::exchange(host->tasks_, t);
    if (t->next) t->next->before = t;
  }
  TheWorld().tasks.push_back(handle);
  Resume(*t);
  return handle;
}

TaskHandle Component::StartTask(Task task, std::string_view name) {
  if (!object_ || !object_->ActiveInTree() || ending_) return {};
  return Core::Start(std::move(task), name, this);
}

void Component::StopTasks(std::string_view name) { Core::StopHosted(this, &name); }

void Component::StopTasks() { Core::StopHosted(this); }

void Core::StopHosted(Component* host, const std::string_view* name) {
  if (!host->tasks_) return;
  std::vector<TaskHandle> stopped;  // first all of them, for guards may start others
  for (auto* t = host->tasks_; t; t = t->next)
    if (!name || t->name == *name) stopped.emplace_back(t);
  while (!stopped.empty()) {  // in order of start
    stopped.back().Stop();
    stopped.pop_back();
  }
}

void Core::StopOwned(Entity* owner) {
  if (!owner->frames_) return;
  std::vector<TaskHandle> stopped;
  for (auto* f = owner->frames_; f; f = f->next)
    if (f->task) stopped.emplace_back(f->task);
  while (!stopped.empty()) {
    stopped.back().Stop();
    stopped.pop_back();
  }
}

// ---- waits --------------------------------------------------------------------------------------------------------
constexpr double tolerance = 1e-5;  // frames add up to a little less than a second

static double Now(Timing timing) {
  return timing == Timing::Game ? Clock::time : timing == Timing::Unscaled ? Clock::unscaledTime : Clock::realTime;
}

Frames::Frames(int n, const char* f, int l) : left(n) {
  file = f;
  line = l;
  ready = [](TaskWait& w) { return --static_cast<Frames&>(w).left <= 0; };
}

Seconds::Seconds(float s, const char* f, int l) : until(Clock::time + double(s) - tolerance) {
  file = f;
  line = l;
  ready = [](TaskWait& w) { return Clock::time >= static_cast<Seconds&>(w).until; };
}

RealSeconds::RealSeconds(float s, const char* f, int l) : until(Clock::realTime + double(s) - tolerance) {
  file = f;
  line = l;
  ready = [](TaskWait& w) { return Clock::realTime >= static_cast<RealSeconds&>(w).until; };
}

static void Ring(const Callback<void()>& callback) {
  try {
    callback();
  } catch (...) {
    ReportException("a timer");
  }
}

static Task Once(float seconds, Callback<void()> callback, Timing timing) {
  const double due = Now(timing) + double(seconds) - tolerance;
  co_await NextFrame();
  co_await Until([timing, due] { return Now(timing) >= due; });
  Ring(callback);
}

static Task Again(float first, float period, Callback<void()> callback, Timing timing) {
  double due = Now(timing) + double(first) - tolerance;
  if (first > 0) co_await Until([timing, due] { return Now(timing) >= due; });
  while (callback) {  // until its owner has gone
    Ring(callback);
    due = std::max(due + double(period), Now(timing) - tolerance);  // no drift, and no burst after a long frame
    co_await NextFrame();
    co_await Until([timing, due] { return Now(timing) >= due; });
  }
}

TaskHandle Component::After(float seconds, Callback<void()> c, Timing timing) {
  return StartTask(Once(seconds, std::move(c), timing), "After");
}

TaskHandle Component::Every(float first, float period, Callback<void()> c, Timing timing) {
  return StartTask(Again(first, period, std::move(c), timing), "Every");
}

// ---- stepped by hand ----------------------------------------------------------------------------------------------
Stepper::Stepper(Task task) : t_(new TaskState(CanRun(task) ? std::move(task) : Nothing())) {
  Core::State(t_)->byHand = true;
}

bool Stepper::Step() {
  const TaskHandle keep(t_);  // its own step may drop the stepper
  if (!keep.Running()) return false;
  TaskState& t = *Core::State(keep);
  if (t.joining || t.onStack) return true;
  if (Ready(t)) Core::Resume(t);
  return keep.Running();
}

// ---- reports ------------------------------------------------------------------------------------------------------
std::string Core::Describe(const Component* c) {
  return c->type_->name + (c->object_ ? " on " + c->object_->Path() : " (destroyed)");
}

std::string Core::Describe(const TaskState& t) {
  return "\"" + t.name + "\"" + (t.host ? " of " + Describe(t.host) : "");
}

static std::string SourceLine(const char* file, int line) {
  const std::string_view path = file;
  return path.empty() ? "" : std::string(path.substr(path.rfind('/') + 1)) + ":" + std::to_string(line);
}

std::string Core::LastWait(const TaskState& t) { return SourceLine(t.file, t.line); }

std::string Loop::Report() {
  std::string report;
  for (auto& h : TheWorld().tasks) {
    const TaskState& t = *Core::State(h);
    if (!t.Runs()) continue;
    report += Core::Describe(t) + (t.paused ? ", paused, " : ": ");
    if (t.joining)
      report += "waits for " + Core::Describe(*t.joining);
    else if (t.wait)
      report += SourceLine(t.wait->file, t.wait->line);
    char seconds[32];
    std::snprintf(seconds, sizeof seconds, ", for %.1f s\n", Clock::realTime - t.since);
    report += seconds;
  }
  return report;
}
}  // namespace engine
