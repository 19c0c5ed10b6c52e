// Random operations from inside every callback, task and guard. Under the sanitizers this finds what no case by hand
// does. RANDOM_FROM=1000 RANDOM_RUNS=500 tries other seeds.
#include "core_case.h"

namespace {
std::vector<Ref<Object>> objects;
std::vector<TaskHandle> handles;
std::vector<Stepper> steppers;
Event<void(int)> bus;
int depth = 0;
long operations = 0;

template <class T>
T& Any(std::vector<T>& v) {
  return v[std::size_t(Random::Int(0, int(v.size())))];
}

bool Chance(int oneIn) { return Random::Int(0, oneIn) == 0; }

class Monkey : public Component {
 public:
  FIELDS(peer, list, text)
  Ref<Monkey> peer;
  std::vector<Ref<Object>> list;
  std::string text = "some text that is long enough for the heap";

  void Hear(int) { Act(); }

  Task Work(int steps) {
    Finally guard([this] { Act(); });
    for (int i = 0; i < steps; ++i) {
      Act();
      if (i % 4 == 1)
        co_await Inner(i);
      else if (i % 4 == 2)
        co_await EndOfFrame();
      else if (i % 4 == 3)
        co_await Until([this] {
          Act();
          return Chance(3);
        });
      else
        co_await NextFrame();
      text += "w";
    }
  }

  Task Inner(int frames) {
    Act();
    co_await Frames(frames);
    Act();
    if (Chance(20)) throw std::runtime_error("on purpose");
  }

  Task Join(TaskHandle other) {
    co_await other;
    Act();
  }

 protected:
  void OnCreate() override { Act(); }

  void OnEnable() override { Act(); }

  void OnStart() override { Act(); }

  void OnUpdate() override {
    if (Chance(4)) Act();
  }

  void OnLateUpdate() override {
    if (Chance(9)) Act();
  }

  void OnDisable() override { Act(); }

  void OnDestroy() override { Act(); }

 private:
  static void Add(Ref<Object> o) {
    if (o) objects.push_back(o);
  }

  void Act() {
    if (depth > 6) return;
    ++depth;
    ++operations;
    text = text.substr(0, 40) + "a";  // whoever calls us must still be there
    if (!objects.empty()) Do(Any(objects), Any(objects));
    text += "z";
    --depth;
  }

  void Do(Ref<Object> o, Ref<Object> other) {
    if (!o) return;
    auto monkey = o->Get<Monkey>();
    const bool room = objects.size() < 300;
    switch (Random::Int(0, 28)) {
      case 0:
      case 1:
        if (room) {
          Add(Object::Create("made", Chance(3) ? Ref<Object>() : o));
          objects.back()->Add<Monkey>(!Chance(3));
        }
        break;
      case 2: DestroyNow(o); break;
      case 3: Destroy(o); break;
      case 4:
      case 5: o->SetActive(!o->Active()); break;
      case 6:
        if (monkey) monkey->SetEnabled(!monkey->Enabled());
        break;
      case 7:
        if (other) o->SetParent(other, Keep::Local);
        break;
      case 8:
        if (room) Add(Copy(o, other));
        break;
      case 9:
        if (monkey) handles.push_back(monkey->StartTask(monkey->Work(Random::Int(0, 9)), "work"));
        break;
      case 10:
        if (monkey) handles.push_back(StartTask(monkey->Work(Random::Int(0, 9)), "elsewhere"));
        break;
      case 11:
        if (monkey) monkey->StopTasks("work");
        break;
      case 12:
        if (monkey) monkey->StopTasks();
        break;
      case 13:
        if (!handles.empty()) TaskHandle(Any(handles)).Stop();
        break;
      case 14:
        if (!handles.empty()) Any(handles).Pause();
        break;
      case 15:
        if (!handles.empty()) Any(handles).Resume();
        break;
      case 16:
        if (!handles.empty()) {
          TaskHandle h = Any(handles);
          handles.push_back(StartTask(Join(h)));
        }
        break;
      case 17: bus.Add({this, &Monkey::Hear}); break;
      case 18: bus.Remove({this, &Monkey::Hear}); break;
      case 19: bus(1); break;
      case 20:
        if (monkey) DestroyNow(monkey);
        break;
      case 21:
        if (monkey) Destroy(monkey);
        break;
      case 22:
        if (Chance(80))
          Scenes::Unload("One");
        else if (Chance(40))
          Scenes::Load(Chance(2) ? "One" : "Two", Chance(2) ? LoadMode::Single : LoadMode::Additive);
        break;
      case 24: handles.push_back(After(0.02f, {this, [this] { Act(); }})); break;
      case 25:
        if (monkey) handles.push_back(Every(0, 0.02f, {monkey, [monkey] { monkey->Act(); }}, Timing::Real));
        break;
      case 26:
        if (monkey && steppers.size() < 20) steppers.emplace_back(monkey->Work(5));
        break;
      case 27:
        if (!steppers.empty()) {
          Stepper s = Any(steppers);
          s.Step();
        }
        break;
      case 23:
        if (Chance(10))
          o->Persist();
        else
          o->SetIndex(Random::Int(0, 3));
        break;
    }
  }
};
REGISTER(Monkey, Component)

class RandomOperations : public CoreCase {
 protected:
  void TearDown() override {
    errors = errorsLogged;
    CoreCase::TearDown();
  }
};

int Number(const char* variable, int usual) {
  const char* s = std::getenv(variable);
  return s ? std::atoi(s) : usual;
}

TEST_F(RandomOperations, FromInsideEveryCallback) {
  for (const char* scene : {"One", "Two"})
    Write(std::string("scenes/") + scene + ".xml",
          "<scene><object name='A'><Monkey/><object name='B'><Monkey peer='..'/></object></object></scene>");
  const int from = Number("RANDOM_FROM", 0);
  for (int seed = from; seed < from + Number("RANDOM_RUNS", 20); ++seed) {
    Random::Seed(std::uint32_t(seed));
    for (int frame = 0; frame < 150; ++frame) {
      while (objects.size() < 10) objects.push_back(Object::Create("seed")), objects.back()->Add<Monkey>();
      // Many are hidden and would sit still.
      for (int i = 0; i < 10; ++i) {
        const Ref<Object> o = Any(objects);
        if (auto monkey = o ? o->Get<Monkey>() : nullptr) monkey->Hear(i);
      }
      Loop::Step(1 / 60.0);
      std::erase(objects, nullptr);
      if (steppers.size() == 20 && Chance(5)) std::exchange(steppers, {});
      if (handles.size() > 200) handles.erase(handles.begin(), handles.begin() + 100);
    }
    handles.clear();
    std::exchange(steppers, {});
    std::exchange(steppers, {});
    objects.clear();
    bus.Clear();
    Loop::Reset();
    ASSERT_EQ(Core::TaskCount(), 0) << seed;
  }
  EXPECT_GT(operations, 50000);
}
}  // namespace
