#include "core_case.h"

namespace {
using Tasks = CoreCase;

class Worker : public Component {
 public:
  FIELDS()
  Ref<Worker> other;
  Ref<Object> target;
  TaskHandle inner;
  bool ready = false;

  Task Count(int n) {
    for (int i = 1; i <= n; ++i) {
      Say(std::to_string(i));
      co_await NextFrame();
    }
  }

  Task Endless(std::string name) {
    Finally guard([this, name] { Say("~" + name + GetObject().name); });
    for (;;) {
      Say(name);
      co_await NextFrame();
    }
  }

  // A character of the park: ends its own task by name, goes on in the same step and starts the next one.
  Task Next() {
    StopTasks("Next");
    StopTasks("Act");
    Say("next");
    co_await StartTask(Act(), "Act");
    Say("never");
  }

  Task Act() {
    co_await NextFrame();
    StartTask(Next(), "Next");
  }

  Task HidesItself() {
    Finally guard([] { Say("guard"); });
    co_await NextFrame();
    GetObject().SetActive(false);
    Say("runs on");
    co_await NextFrame();
    Say("never");
  }

  Task DestroysItself() {
    const std::string text = GetObject().name;
    co_await NextFrame();
    DestroyNow(GetObject());
    ready = true;  // its memory is still there
    Say("runs on");
    co_await NextFrame();
    Say("never");
  }

  Task Joins(Ref<Worker> on) {
    co_await (inner = on->StartTask(on->Count(2)));
    Say("joined");
  }

  TaskOf<int> Double(int n) {
    co_await NextFrame();
    co_return n * 2;
  }

  Task Sum() {
    const int four = co_await Double(2);
    if (co_await Double(four) == 8) Say("8");
  }

  Task Fails() {
    co_await NextFrame();
    Ref<Worker> none;
    none->ready = true;
    Say("never");
  }

  Task Catches() {
    try {
      co_await Fails();
    } catch (const NoneError&) {
      Say("caught");
    }
  }

  Task JoinsFailure() {
    co_await StartTask(Fails());
    Say("goes on");
  }

  Task FailsInATest() {
    try {
      co_await Until([this] { return !target->name.empty() && false; });
    } catch (const NoneError&) {
      Say("caught");
    }
  }

  Task Waits() {
    co_await Seconds(0.5f);
    Say("seconds");
    co_await RealSeconds(0.5f);
    Say("real");
    co_await Frames(3);
    Say("frames");
    co_await Until([this] { return ready; });
    Say("until");
  }

  Task Hook(Callback<Task()> hook) {
    co_await hook();  // an unset one gives an empty task
    Say("hooked");
  }
};
REGISTER(Worker, Component)

Ref<Worker> NewWorker(const char* name = "W") { return Object::Create(name)->Add<Worker>(); }

TEST_F(Tasks, TheFirstStepRunsInsideTheCallThenOneAFrame) {
  auto w = NewWorker();
  auto task = w->StartTask(w->Count(2));
  EXPECT_EQ(Said(), "1 ");
  Frames_(1);
  EXPECT_EQ(Said(), "2 ");
  EXPECT_TRUE(task.Running());
  Frames_(1);
  EXPECT_FALSE(task.Running());
  w->StartTask(w->Hook({}));
  EXPECT_EQ(Said(), "hooked ");
}

TEST_F(Tasks, ATaskMayStopItselfByNameAndStartTheNext) {
  auto w = NewWorker();
  w->StartTask(w->Next(), "Next");
  Frames_(3);
  EXPECT_EQ(Said(), "next next next next ");
  EXPECT_LE(Core::TaskCount(), 2);  // nothing piles up
}

TEST_F(Tasks, StoppedTasksHaveRunTheirGuardsWhenStopReturns) {
  auto w = NewWorker();
  auto a = w->StartTask(w->Endless("a"), "G"), b = w->StartTask(w->Endless("b"), "G"),
       c = w->StartTask(w->Endless("c"), "G"), d = w->StartTask(w->Endless("d"));
  a.Stop();
  w->StopTasks("G");
  EXPECT_EQ(Said(), "a b c d ~aW ~bW ~cW ");
  w->SetEnabled(false);  // a disabled component keeps its tasks
  Frames_(1);
  EXPECT_EQ(Said(), "d ");
  w->GetObject().SetActive(false);  // a hidden object loses them and takes no others
  EXPECT_FALSE(w->StartTask(w->Endless("e")));
  EXPECT_EQ(Said(), "~dW ");
}

TEST_F(Tasks, AStepThatEndsItsOwnHostRunsToItsNextWait) {
  auto w = NewWorker(), v = NewWorker();
  w->StartTask(w->HidesItself());
  v->StartTask(v->DestroysItself());
  Frames_(3);
  EXPECT_EQ(Said(), "runs on guard runs on ");
  EXPECT_FALSE(v);
}

TEST_F(Tasks, AWaitingTaskGoesOnInTheSameFrameAndIsStoppedWithTheOther) {
  auto w = NewWorker(), other = NewWorker();
  w->StartTask(w->Joins(other));
  Frames_(2);
  EXPECT_EQ(Said(), "1 2 joined ");
  auto task = w->StartTask(w->Joins(other));
  w->inner.Stop();
  EXPECT_FALSE(task.Running());
  task = w->StartTask(w->Joins(other));
  task.Stop();  // spares the one that it waits for
  Frames_(1);
  EXPECT_EQ(Said(), "1 1 2 ");
  other->GetObject().SetActive(false);
  w->StartTask(w->Joins(other));  // refused: takes one frame
  EXPECT_EQ(Said(), "");
  Frames_(1);
  EXPECT_EQ(Said(), "joined ");
}

TEST_F(Tasks, APausedTaskKeepsItsPlace) {
  auto w = NewWorker();
  auto task = w->StartTask(w->Count(9));
  task.Resume();
  task.Pause();
  Frames_(5);
  task.Resume();
  task.Resume();
  Frames_(1);
  EXPECT_EQ(Said(), "1 2 ");
}

TEST_F(Tasks, ResultsAndErrorsArriveLikeThoseOfACall) {
  auto w = NewWorker();
  w->StartTask(w->Sum());
  w->StartTask(w->Catches());
  w->StartTask(w->JoinsFailure());  // one line in the log
  Frames_(2);
  EXPECT_EQ(Said(), "caught goes on 8 ");
  w->target = Object::Create("T");
  w->StartTask(w->FailsInATest());
  DestroyNow(w->target);
  Frames_(1);
  EXPECT_EQ(Said(), "caught ");
  errors = 1;
}

TEST_F(Tasks, WaitsFollowTheirClocks) {
  auto w = NewWorker();
  w->StartTask(w->Waits());
  Clock::scale = 0;
  Frames_(60);
  Clock::scale = 2;
  Frames_(14);
  EXPECT_EQ(Said(), "");
  Frames_(1);
  EXPECT_EQ(Said(), "seconds ");
  Clock::scale = 0;
  Frames_(29);
  EXPECT_EQ(Said(), "");
  Frames_(1);
  EXPECT_EQ(Said(), "real ");
  Frames_(2);
  EXPECT_EQ(Said(), "");
  Frames_(1);
  EXPECT_EQ(Said(), "frames ");
  w->ready = true;
  Frames_(1);
  EXPECT_EQ(Said(), "until ");
}

TEST_F(Tasks, TimersRunWithTheirObject) {
  auto w = NewWorker();
  w->After(0, {w, [] { Say("soon"); }});
  w->After(0.5f, {w, [] { Say("real"); }}, Timing::Real);
  w->Every(0.5f, 0.5f, {w, [] {
    Say("tick");
    throw std::runtime_error("on purpose");
  }});
  w->Every(0, 100, {w, [] { Say("now"); }});
  EXPECT_EQ(Said(), "now ");
  Frames_(1);
  EXPECT_EQ(Said(), "soon ");
  Frames_(60);
  EXPECT_EQ(Said(), "real tick tick ");  // an error ends one call, not the timer
  w->GetObject().SetActive(false);
  Frames_(60);
  EXPECT_EQ(Said(), "");
  errors = 2;
}

TEST_F(Tasks, ATaskEndsWithItsObjectOnEveryHost) {
  auto host = NewWorker("Host"), w = NewWorker();
  host->StartTask(w->Endless("w"));
  auto notYet = w->Count(3);
  Destroy(w->GetObject());
  Frames_(1);
  EXPECT_EQ(Said(), "w w ~wW ");  // its guard still reached the object
  host->StartTask(std::move(notYet));
  Frames_(2);
  EXPECT_EQ(Said(), "");
}

TEST_F(Tasks, SteppedByHand) {
  auto w = NewWorker();
  Stepper a(w->Count(1)), b(w->Count(3));
  Frames_(2);
  EXPECT_EQ(Said(), "");
  for (bool more = true; more;) {
    a.Step();
    more = b.Step();
  }
  EXPECT_EQ(Said(), "1 1 2 3 ");
  Stepper c(w->Count(3));
  c.Step();
  DestroyNow(w->GetObject());
  EXPECT_FALSE(c.Step());
}

class Asker : public Component {
 public:
  FIELDS()
  Callback<void(const std::string&)> reply;

  Task Ask() {
    Answer<std::string> answer;
    reply = answer;
    Say(co_await answer);
  }
};
REGISTER(Asker, Component)

TEST_F(Tasks, AnAnswerMayComeWhenItsTaskHasGone) {
  auto a = Object::Create("A")->Add<Asker>();
  a->StartTask(a->Ask());
  Frames_(3);
  a->reply("yes");
  Frames_(1);
  EXPECT_EQ(Said(), "yes ");
  a->StartTask(a->Ask()).Stop();
  a->reply("late");
  Frames_(1);
  EXPECT_EQ(Said(), "");
}

TEST_F(Tasks, TheReportNamesTheLineATaskWaitsAt) {
  auto w = NewWorker();
  w->StartTask(w->Waits(), "Show");
  Frames_(60);
  EXPECT_NE(Loop::Report().find("\"Show\" of Worker on W: task_test.cpp:"), std::string::npos) << Loop::Report();
}
}  // namespace
