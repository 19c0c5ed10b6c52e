#include "engine/core/internal.h"
#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
using namespace engine;
static std::vector<Ref<Object>> all; static std::vector<TaskHandle> handles; static int depth = 0; static long ops = 0; static Event<void(int)> bus;
class Fuzz : public Component {
 public:
  FIELDS(peer, list, text)
  Ref<Fuzz> peer; std::vector<Ref<Object>> list; std::string text = "some text that is long enough for the heap";
  Task Work(int n) { Finally f([this] { text += "x"; Act(); }); for (int i = 0; i < n; ++i) { Act(); if (i % 3 == 1) co_await Inner(i); else if (i % 3 == 2) co_await EndOfFrame(); else co_await NextFrame(); text += "y"; } }
  Task Inner(int n) { Act(); co_await Frames(n); Act(); if (Random::Int(0, 20) == 0) throw std::runtime_error("x"); }
  Task Join(TaskHandle h) { co_await h; Act(); }
  void Hear(int) { text += "z"; Act(); }
  static Ref<Object> Any() { return all.empty() ? Ref<Object>() : all[std::size_t(Random::Int(0, int(all.size())))]; }
  void Act() {
    if (depth > 6) return;
    ++depth; ++ops; struct D { ~D() { --depth; } } d; auto o = Any(); auto p = Any();
    switch (Random::Int(0, 22)) {
      case 0: case 1: if (all.size() < 300) { auto n = Object::Create("n", Random::Int(0, 2) ? o : nullptr); all.push_back(n); n->Add<Fuzz>(Random::Int(0, 3) > 0); } break;
      case 2: if (o) DestroyNow(o); break;
      case 3: if (o) Destroy(o); break;
      case 4: case 5: if (o) o->SetActive(!o->Active()); break;
      case 6: if (o && o->Components().size()) o->Components()[0]->SetEnabled(!o->Components()[0]->Enabled()); break;
      case 7: if (o && p) { errorsLogged = 0; o->SetParent(p, Keep::Local); } break;
      case 8: if (o && all.size() < 300) all.push_back(Copy(o, p)); break;
      case 9: if (auto c = o ? o->Get<Fuzz>() : nullptr) handles.push_back(c->StartTask(c->Work(Random::Int(0, 8)), "W")); break;
      case 10: if (auto c = o ? o->Get<Fuzz>() : nullptr) handles.push_back(StartTask(c->Work(Random::Int(0, 8)), "other")); break;
      case 11: if (auto c = o ? o->Get<Fuzz>() : nullptr) c->StopTasks("W"); break;
      case 12: if (auto c = o ? o->Get<Fuzz>() : nullptr) c->StopTasks(); break;
      case 13: if (!handles.empty()) handles[std::size_t(Random::Int(0, int(handles.size())))].Stop(); break;
      case 14: if (!handles.empty()) { auto& h = handles[std::size_t(Random::Int(0, int(handles.size())))]; if (Random::Int(0, 2)) h.Pause(); else h.Resume(); } break;
      case 15: if (!handles.empty()) { TaskHandle h = handles[std::size_t(Random::Int(0, int(handles.size())))]; handles.push_back(StartTask(Join(h))); } break;
      case 16: bus.Add({this, &Fuzz::Hear}); break;
      case 17: bus.Remove({this, &Fuzz::Hear}); break;
      case 18: bus(1); break;
      case 19: if (o && o->Components().size()) DestroyNow(*o->Components()[0]); break;
      case 20: if (Random::Int(0, 40) == 0) Scenes::Load(Random::Int(0, 2) ? "One" : "Two", Random::Int(0, 2) ? LoadMode::Single : LoadMode::Additive); break;
      case 21: if (o && Random::Int(0, 10) == 0 && !o->Parent()) o->Persist(); break;
    }
    text += "w";
  }
 protected:
  void OnCreate() override { Act(); text += "c"; } void OnEnable() override { Act(); text += "e"; } void OnStart() override { Act(); text += "s"; } void OnUpdate() override { if (Random::Int(0, 4) == 0) Act(); text.resize(20); }
  void OnLateUpdate() override { if (Random::Int(0, 9) == 0) Act(); } void OnDisable() override { Act(); text += "d"; } void OnDestroy() override { Act(); text += "x"; }
};
REGISTER(Fuzz, Component)
TEST(Random, OperationsFromInsideEveryCallback) {
  const char* e = std::getenv("FROM"); const int from = e ? std::atoi(e) : 0, n = e ? 300 : 20;
  for (int seed = from; seed < from + n; ++seed) {
    Random::Seed(std::uint32_t(seed)); all.clear(); handles.clear();
    for (int i = 0; i < 20; ++i) { auto o = Object::Create("r"); all.push_back(o); o->Add<Fuzz>(); }
    for (int f = 0; f < 150; ++f) { Loop::Step(1 / 60.0); std::erase_if(all, [](auto& o) { return !o; }); if (handles.size() > 200) handles.erase(handles.begin(), handles.begin() + 100); if (all.size() < 5) { auto o = Object::Create("r"); all.push_back(o); o->Add<Fuzz>(); } }
    handles.clear(); all.clear(); bus.Clear(); Loop::Reset(); EXPECT_EQ(Core::TaskCount(), 0);
  }
  EXPECT_GT(ops, 10000);
}
