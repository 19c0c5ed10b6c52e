#include "engine/core/internal.h"
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <cstring>
#include <fstream>
using namespace engine;

static std::string out;                                  // what happened, in order
static void Frame_(int n = 1, double dt = 1 / 60.0) { while (n--) Loop::Step(dt); }
struct Engine : testing::Test { void SetUp() override { out.clear(); errorsLogged = 0; } void TearDown() override { Loop::Reset(); EXPECT_EQ(Core::TaskCount(), 0); } };

class Host : public Component { public: FIELDS() Task Lines(std::string s) { for (char c : s) { out += c; co_await NextFrame(); } } };
REGISTER(Host, Component)
static Ref<Host> NewHost(const char* name = "Host") { return Object::Create(name)->Add<Host>(); }

// ---- tasks --------------------------------------------------------------------------------------------------------
class Worker : public Component {
 public:
  FIELDS()
  Ref<Host> other; TaskHandle inner, outer; int n = 0;
  Task Polite() { Finally f([this] { out += GetObject().name; }); co_await Frames(9); }
  Task Guarded(std::string tag) { Finally f([tag] { out += "~" + tag; }); for (;;) { out += tag; co_await NextFrame(); } }
  // the lottery of a park character: ends itself by name, goes on in the same step, starts the next one
  Task Next() { StopTasks("Next"); StopTasks("Act"); out += "n"; outer = StartTask(Act(), "Act"); co_await outer; out += "never"; }
  Task Act() { out += "a"; co_await NextFrame(); out += "b"; StartTask(Next(), "Next"); }
  Task Close() { Finally f([this] { out += "~" + std::to_string(n); }); co_await NextFrame(); GetObject().SetActive(false); n = 5; out += "after"; co_await NextFrame(); out += "never"; }
  Task OnOther() { inner = other->StartTask(other->Lines("xy")); co_await inner; out += "z"; }
  TaskOf<int> Ask(int v) { co_await NextFrame(); co_return v * 2; }
  Task Sum() { int a = co_await Ask(1); if (co_await Ask(a) == 4 && a == 2) out += "4"; }
  Task Fails() { co_await NextFrame(); Ref<Host> none; none->GetObject(); out += "never"; }
  Task Catches() { try { co_await Fails(); } catch (const NoneError&) { out += "caught"; } }
  Task Joins() { co_await StartTask(Fails()); out += "on"; }
  Task Times() { co_await Seconds(0.5f); out += "s"; co_await RealSeconds(0.5f); out += "r"; co_await Frames(3); out += "f"; co_await Until([this] { return n > 0; }); out += "u"; }
  Task End() { co_await EndOfFrame(); out += "e"; co_await NextFrame(); out += "x"; }
};
REGISTER(Worker, Component, Act)
static Ref<Worker> NewWorker() { return Object::Create("Worker")->Add<Worker>(); }

TEST_F(Engine, TaskStartsInsideTheCallAndStepsOnceAFrame) {
  auto h = NewHost(); auto t = h->StartTask(h->Lines("abc")); EXPECT_EQ(out, "a");
  Frame_(); EXPECT_EQ(out, "ab"); Frame_(2); EXPECT_EQ(out, "abc"); EXPECT_FALSE(t.Running());
}
TEST_F(Engine, TaskMayStopItselfByNameAndStartTheNext) {
  auto w = NewWorker(); w->StartTask(w->Next(), "Next"); EXPECT_EQ(out, "na");
  Frame_(3); EXPECT_EQ(out, "nabnabnabna"); EXPECT_LE(Core::TaskCount(), 2);               // nothing piles up
}
TEST_F(Engine, StopRunsGuardsAndSparesOthers) {
  auto w = NewWorker(); auto a = w->StartTask(w->Guarded("a"), "G"), b = w->StartTask(w->Guarded("b"), "G"), c = w->StartTask(w->Guarded("c"));
  a.Stop(); EXPECT_EQ(out, "abc~a"); w->StopTasks("G"); EXPECT_EQ(out, "abc~a~b"); EXPECT_TRUE(c.Running());
  w->SetEnabled(false); Frame_(); EXPECT_EQ(out, "abc~a~bc");                              // a disabled component keeps its tasks
  w->StopTasks(); EXPECT_EQ(out, "abc~a~bc~c");
}
TEST_F(Engine, StepThatDeactivatesItsHostRunsToItsNextWait) {
  auto w = NewWorker(); w->StartTask(w->Close()); Frame_(); EXPECT_EQ(out, "after~5"); Frame_(2); EXPECT_EQ(out, "after~5");
  EXPECT_FALSE(w->StartTask(w->Guarded("g"))); EXPECT_EQ(out, "after~5");                  // refused on an inactive object
}
TEST_F(Engine, WaitsForTaskOnAnotherHostAndEndsWithItWhenItIsStopped) {
  auto w = NewWorker(); w->other = NewHost(); w->StartTask(w->OnOther()); Frame_(2); EXPECT_EQ(out, "xyz");   // same frame
  out.clear(); auto t = w->StartTask(w->OnOther()); w->inner.Stop(); EXPECT_FALSE(t.Running()); Frame_(3); EXPECT_EQ(out, "x");
  out.clear(); t = w->StartTask(w->OnOther()); t.Stop(); Frame_(3); EXPECT_EQ(out, "xy");  // stopping the outer one spares the inner one
}
TEST_F(Engine, PauseKeepsThePlaceAndNeverGivesASecondRunner) {
  auto h = NewHost(); auto t = h->StartTask(h->Lines("abcd")); t.Resume(); Frame_(); EXPECT_EQ(out, "ab");
  t.Pause(); Frame_(5); EXPECT_EQ(out, "ab"); t.Resume(); t.Resume(); Frame_(); EXPECT_EQ(out, "abc");
}
TEST_F(Engine, ManualSteps) {
  auto h = NewHost(); Stepper a(h->Lines("ab")), b(h->Lines("1234")); int n = 0;
  for (bool x = true, y = true; x || y; ++n) { x = a.Step(); y = b.Step(); }
  EXPECT_EQ(out, "a1b234"); EXPECT_EQ(n, 5);
  { Stepper c(h->Lines("zzz")); c.Step(); DestroyNow(h->GetObject()); Frame_(2); EXPECT_FALSE(c.Step()); }
}
TEST_F(Engine, ResultsAndErrors) {
  auto w = NewWorker(); w->StartTask(w->Sum()); Frame_(2); EXPECT_EQ(out, "4"); out.clear();
  w->StartTask(w->Catches()); Frame_(); EXPECT_EQ(out, "caught"); EXPECT_EQ(errorsLogged, 0); out.clear();
  auto g = w->StartTask(w->Guarded("g")); w->StartTask(w->Joins()); Frame_(2); EXPECT_EQ(out, "ggong"); EXPECT_EQ(errorsLogged, 1); g.Stop();
}
TEST_F(Engine, Waits) {
  auto w = NewWorker(); w->StartTask(w->Times());
  Clock::scale = 0; Frame_(60); EXPECT_EQ(out, ""); Clock::scale = 2; Frame_(15); EXPECT_EQ(out, "s"); Clock::scale = 0; Frame_(29); EXPECT_EQ(out, "s"); Frame_(); EXPECT_EQ(out, "sr");
  Frame_(2); EXPECT_EQ(out, "sr"); Frame_(); EXPECT_EQ(out, "srf"); Frame_(9); w->n = 1; Frame_(); EXPECT_EQ(out, "srfu");
}
TEST_F(Engine, TaskOfDestroyedObjectEndsOnEveryHost) {
  auto h = NewHost(); auto w = NewWorker(); h->StartTask(w->Guarded("g")); h->StartTask(h->Lines("....."));
  Destroy(w->GetObject()); EXPECT_TRUE(w); Frame_(); EXPECT_EQ(out, "g.g.~g"); EXPECT_FALSE(w); Frame_(); EXPECT_EQ(out, "g.g.~g.");
  w = NewWorker(); out.clear(); h->StartTask(w->Polite()); DestroyNow(w->GetObject()); EXPECT_EQ(out, "Worker"); EXPECT_EQ(errorsLogged, 0);   // its guards still reach everything
}
class SelfKiller : public Component { public: FIELDS() std::string text = std::string(50, 'k'); Task Go() { co_await NextFrame(); DestroyNow(GetObject()); out += text.substr(0, 1); co_await NextFrame(); out += "never"; } };
REGISTER(SelfKiller, Component)
TEST_F(Engine, ObjectMayDestroyItselfAtOnceFromItsOwnTask) { auto k = Object::Create("K")->Add<SelfKiller>(); k->StartTask(k->Go()); Frame_(3); EXPECT_EQ(out, "k"); EXPECT_FALSE(k); }
TEST_F(Engine, ReportNamesTheLineATaskWaitsAt) {
  auto w = NewWorker(); w->StartTask(w->Times(), "T"); Frame_(30); auto r = Loop::Report(); EXPECT_NE(r.find("\"T\" of Worker on Worker: core_test.cpp:"), r.npos) << r;
  out.clear(); w->GetObject().SetActive(false); auto h = NewHost(); struct R { static Task Go(Ref<Worker> o) { co_await o->StartTask(o->Times()); out += "on"; } }; h->StartTask(R::Go(w)); Frame_(); EXPECT_EQ(out, "on");   // waiting for a refused task takes one frame
}
TEST_F(Engine, Timers) {
  auto w = NewWorker(); w->After(0, {w.Get(), [] { out += "0"; }}); w->Every(0.5f, 0.5f, {w.Get(), [] { out += "t"; }}); w->Every(0, 100, [] { out += "now"; }); EXPECT_EQ(out, "now"); out.clear(); Frame_(); EXPECT_EQ(out, "0"); Frame_(90); EXPECT_EQ(out, "0ttt"); w->GetObject().SetActive(false); Frame_(90); EXPECT_EQ(out, "0ttt");
}

// ---- callbacks ----------------------------------------------------------------------------------------------------
class Screen : public Component { public: FIELDS() std::string got; void OnReply(int n) { got += std::to_string(n); out += "r"; } };
REGISTER(Screen, Component, OnReply)
TEST_F(Engine, LateReplyNeverTouchesADeadScreen) {
  auto s = Object::Create("Screen")->Add<Screen>(); Screen* p = s.Get();
  Callback<void(int)> member(p, &Screen::OnReply), lambda(p, [p](int n) { p->OnReply(n); }); member(1); lambda(2); EXPECT_EQ(s->got, "12");
  Event<void(int)> e; e.Add(member); e.Add(lambda); DestroyNow(s->GetObject()); Frame_(2);
  member(3); lambda(4); e(5); EXPECT_EQ(out, "rr"); EXPECT_FALSE(member); EXPECT_TRUE(e.Empty());
}
class Listener : public Component { public: FIELDS() Event<int(int)>* e = nullptr; int A(int n) { out += "a"; return n; } int Once(int n) { out += "o"; e->Remove({this, &Listener::Once}); e->Add({this, &Listener::A}); return n + 1; } };
REGISTER(Listener, Component)
TEST_F(Engine, EventOrderRemovalAndSnapshot) {
  auto l = Object::Create("L")->Add<Listener>(); Event<int(int)> e; l->e = &e;
  e.Add({l.Get(), &Listener::A}); e.Add({l.Get(), &Listener::Once}); e.Add({l.Get(), &Listener::A});
  EXPECT_EQ(e(1), 1); EXPECT_EQ(out, "aoa"); out.clear(); e(1); EXPECT_EQ(out, "aaa");
  e.Remove({l.Get(), &Listener::A}); e.Remove({l.Get(), &Listener::Once}); out.clear(); e(1); EXPECT_EQ(out, "aa");
}

// ---- lifecycle ----------------------------------------------------------------------------------------------------
class Life : public Component {
 public:
  FIELDS(id, peer) std::string id; Ref<Life> peer; bool createdAlready = false;
 protected:
  void Say(const char* s) { out += id + s + " "; }
  void OnCreate() override { createdAlready = true; Say(peer && peer->createdAlready ? "c+" : "c"); } void OnEnable() override { Say("e"); } void OnStart() override { Say("s"); }
  void OnFixedUpdate() override { Say("f"); } void OnUpdate() override { Say("u"); } void OnLateUpdate() override { Say("l"); } void OnDisable() override { Say("d"); } void OnDestroy() override { Say("x"); }
};
REGISTER(Life, Component)
static const char* family = R"(<object name="A"><Life id="1" peer="B"/><object name="B"><Life id="2" peer="/"/></object><object name="C" active="false"><Life id="3"/></object><object name="D"><Life id="4" enabled="false"/></object></object>)";
TEST_F(Engine, LifecycleOrder) {
  auto a = Copy(Templates::Read(family, "A")); EXPECT_EQ(out, "1c 2c+ 4c 1e 2e "); out.clear();
  Frame_(1, 0.02); EXPECT_EQ(out, "1s 2s 1f 2f 1u 2u 1l 2l "); out.clear();
  a->Child("C")->SetActive(true); EXPECT_EQ(out, "3c 3e "); out.clear(); a->Child("D")->Get<Life>()->SetEnabled(true); EXPECT_EQ(out, "4e "); out.clear();
  a->SetActive(false); EXPECT_EQ(out, "1d 2d 3d 4d "); out.clear(); Frame_(); EXPECT_EQ(out, ""); a->SetActive(true); EXPECT_EQ(out, "1e 2e 3e 4e "); out.clear();
  a->Child("B")->SetActive(false); out.clear(); Destroy(a); EXPECT_EQ(out, ""); Frame_(1, 0); EXPECT_EQ(out, "3s 4s 1u 3u 4u 1l 3l 4l 1d 3d 4d 1x 2x 3x 4x ");
}
class Chaos : public Component { public: FIELDS(what) std::string what; protected: void OnCreate() override { if (what == "kill") DestroyNow(*GetObject().Parent()); if (what == "off") GetObject().Parent()->SetActive(false); if (what == "throw") throw std::runtime_error("oops"); } void OnUpdate() override { if (what == "spawn") { what = ""; GetObject().Add<Chaos>(); Destroy(GetObject()); } out += "u"; } };
REGISTER(Chaos, Component)
TEST_F(Engine, CallbacksMayChangeTheTreeUnderTheLoop) {
  for (const char* w : {"kill", "off", "throw"}) { auto t = Templates::Read((std::string("<object name='R'><object name='a'><Chaos what='") + w + "'/></object><object name='b'><Life id='z'/></object></object>").c_str(), "R"); Copy(t); Frame_(1, 0.001); }
  EXPECT_EQ(out, "zc ze zs uzu zl "); EXPECT_EQ(errorsLogged, 1); out.clear(); 
  auto s = Object::Create("S")->Add<Chaos>(); s->what = "spawn"; Frame_(2); EXPECT_FALSE(s);
}

// ---- copies, markup ----------------------------------------------------------------------------------------------
ENUM(Size, S, M = 5, L, XL = 0x10)
struct Prize { int id = 0; Ref<Object> icon; FIELDS(id, icon) };
REGISTER(Prize, void)
class Holder : public Component { public: FIELDS(size, prizes, names, mark, outside, pressed, at) Size size = Size::S; std::vector<Prize> prizes; std::vector<std::string> names; Ref<Holder> mark; Ref<Object> outside; Event<void()> pressed; Vec3 at; int notAField = 0; void OnSort(int n) { out += "sort" + std::to_string(n); } void Mode(Size s) { out += ToText(s); } };
REGISTER(Holder, Component, OnSort, Mode)
TEST_F(Engine, CopyOfALiveObjectTakesItsFieldsAndRemapsInnerReferences) {
  auto far = Object::Create("Far");
  auto a = Copy(Templates::Read(R"x(<object name="A"><Holder size="XL" names="x, y" mark="In" pressed="Holder.OnSort(3); Holder.Mode(M)" at="1,2,3"><prizes id="7" icon="In"/><prizes id="8" icon="/In/Deep"/></Holder><object name="In"><Holder/><object name="Deep"/></object></object>)x", "A"));
  auto h = a->Get<Holder>(); h->outside = far; h->names.push_back("live"); h->pressed.Add({h.Get(), [] { out += "run"; }}); h->notAField = 9; a->Child("In")->Get<Holder>()->notAField = 9;
  auto b = Copy(a, a->Parent()); auto k = b->Get<Holder>(); EXPECT_EQ(b->name, "A(Clone)(Clone)");
  EXPECT_EQ(k->size, Size::XL); EXPECT_EQ(k->names.size(), 3u); EXPECT_EQ(k->at, (Vec3{1, 2, 3})); EXPECT_EQ(k->notAField, 0);
  EXPECT_EQ(k->mark, b->Child("In")->Get<Holder>()); EXPECT_EQ(k->prizes[1].icon, b->Child("In/Deep")); EXPECT_EQ(k->outside, far);
  DestroyNow(a); k->pressed(); EXPECT_EQ(out, "sort3M"); h = k; h->pressed.Clear(); h->pressed(); EXPECT_EQ(out, "sort3Msort3M"); EXPECT_EQ(errorsLogged, 0);
}
TEST_F(Engine, NewParentKeepsWorldOrLocalPlace) {
  auto a = Object::Create("a"), b = Object::Create("b"); a->SetLocal({{10, 0, 0}, Quat::Degrees({0, 0, 90}), {2, 2, 2}}); b->SetLocal({{1, 2, 3}, {}, {1, 1, 1}});
  b->SetParent(a); auto near = [](Vec3 p, Vec3 q) { Vec3 d = p - q; return d.x * d.x + d.y * d.y + d.z * d.z < 1e-8f; }; EXPECT_TRUE(near(b->World().position, {1, 2, 3})); EXPECT_TRUE(near(b->Local().position, {1, 4.5f, 1.5f}));
  b->SetParent(nullptr, Keep::Local); EXPECT_TRUE(near(b->World().position, {1, 4.5f, 1.5f})); b->SetParent(a, Keep::Nothing); EXPECT_TRUE(near(b->World().position, {10, 0, 0}));
}
TEST_F(Engine, NestedTemplateWithChanges) {
  mkdir("res", 0755); mkdir("res/templates", 0755); mkdir("res/scenes", 0755); setenv("RESOURCES", "res", 1);
  std::ofstream("res/templates/Card.xml") << R"(<object name="Card"><Holder names="a" mark="Title"/><object name="Title"><Holder size="M"/></object></object>)";
  auto t = Templates::Read(R"(<object name="List"><use template="Card" name="C1"/><use template="CARD" name="C2"><Holder names="b"/><object name="Title"><Holder size="L"/></object><object name="New"/></use></object>)", "List");
  auto l = Copy(t); EXPECT_EQ(l->Child("C1/Title")->Get<Holder>()->size, Size::M); EXPECT_EQ(l->Child("C2/Title")->Get<Holder>()->size, Size::L); EXPECT_EQ(l->Child("C2")->ChildCount(), 2);
  EXPECT_EQ(l->Child("C2")->Get<Holder>()->mark, l->Child("C2/Title")->Get<Holder>()); EXPECT_EQ(l->Child("C2")->Components().size(), 1u);
  std::ofstream("res/styles.xml") << "<styles><Holder name='big' size='XL' names='s'/></styles>";
  auto u = Templates::Read(R"(<object name="U"><use template="Card" Holder.names="u, v" Title.Holder.size="S"/><Holder style="big" names="own"/></object>)", "U");
  EXPECT_EQ(u->Child("Card")->Get<Holder>()->names.size(), 2u); EXPECT_EQ(u->Child("Card/Title")->Get<Holder>()->size, Size::S); EXPECT_EQ(u->Get<Holder>()->size, Size::XL); EXPECT_EQ(u->Get<Holder>()->names[0], "own");
  int e = Templates::Errors(); Templates::Read("<object><Holder sizze='1' size='Q' mark='Nowhere' pressed='Holder.No'/><Nope/></object>", "Bad"); EXPECT_EQ(Templates::Errors() - e, 5);
}

// ---- scenes -------------------------------------------------------------------------------------------------------
class Control : public Component { public: FIELDS() bool inLoading = true; protected: void OnDestroy() override { out += "bye "; } };
class Board : public Component { public: FIELDS() protected: void OnCreate() override { auto c = Find<Control>(); out += c && c->inLoading ? "found " : "lost "; } };
REGISTER(Control, Component)
REGISTER(Board, Component)
class Changer : public Component { public: FIELDS() Ref<Changer> runner;
  Task Change(std::string s) { runner->StopTasks(); out += "stopped "; auto load = Scenes::Load(s); while (load.Running()) co_await NextFrame(); out += "loaded "; }
  Task Button() { Finally f([] { out += "guard "; }); co_await NextFrame(); StartTask(Change("Two")); out += "still "; co_await NextFrame(); out += "never"; }
};
REGISTER(Changer, Component)
TEST_F(Engine, SceneChangeFromInsideATaskThatItStops) {
  setenv("RESOURCES", "res", 1); mkdir("res", 0755); mkdir("res/scenes", 0755);
  for (const char* s : {"One", "Two"}) std::ofstream(std::string("res/scenes/") + s + ".xml") << "<scene><object name='P'><Board/></object><object name='" << s << "' tag='ui'><Control/></object></scene>";
  auto load = Scenes::Load("One"); EXPECT_TRUE(load.Running()); Frame_(2); EXPECT_FALSE(load.Running()); EXPECT_EQ(out, "found "); EXPECT_EQ(Scenes::Active(), "One"); out.clear();
  auto keep = Object::Create("Managers"); keep->Persist(); auto m = keep->Add<Changer>(); auto r = Object::Create("Runner"); r->Persist(); m->runner = r->Add<Changer>(); m->runner->runner = m->runner;
  // the button's task runs on the runner; the change runs on the manager and stops every task of the runner
  struct Go { static Task Press(Ref<Changer> manager) { Finally f([] { out += "guard "; }); co_await NextFrame(); manager->StartTask(manager->Change("Two")); out += "still "; co_await NextFrame(); out += "never"; } };
  m->runner->StartTask(Go::Press(m)); auto old = Find<Control>(); Frame_(3);
  EXPECT_EQ(out, "stopped still guard bye found loaded "); EXPECT_FALSE(old); EXPECT_TRUE(m); EXPECT_EQ(Scenes::Active(), "Two"); EXPECT_EQ(FindTagged("ui")->name, "Two");
  Scenes::Load("One", LoadMode::Additive); Frame_(2); EXPECT_TRUE(Scenes::IsLoaded("Two")); EXPECT_EQ(AllTagged("ui").size(), 2u); EXPECT_EQ(Scenes::Active(), "Two");
  auto two = Scenes::Get("Two")->Roots(); for (auto& o : two) o->SetActive(false); EXPECT_EQ(Find<Control>()->GetObject().name, "One");
}
class Phased : public Component { public: FIELDS() Task Go() { for (;;) { out += "task "; co_await EndOfFrame(); out += "end "; co_await NextFrame(); } } protected: void OnStart() override { out += "start "; } void OnFixedUpdate() override { out += "fixed "; } void OnUpdate() override { out += "update "; } void OnLateUpdate() override { out += "late "; } void OnDestroy() override { out += "destroy "; } };
REGISTER(Phased, Component, Go)
TEST_F(Engine, FrameOrder) {
  Loop::At(Phase::Input, [] { out += "input "; }); Loop::At(Phase::Fixed, [] { out += "contacts "; }); Loop::At(Phase::Tasks, [] { out += "replies "; }); Loop::At(Phase::Animate, [] { out += "animate "; }); Loop::At(Phase::Layout, [] { out += "layout "; }); Loop::At(Phase::Draw, [] { out += "draw "; });
  auto o = Object::Create("P"); o->Add<Phased>(); EXPECT_TRUE(o->Call("Go")); EXPECT_FALSE(o->Call("Stay")); Frame_(1, 0.04); out.clear(); Destroy(o); Frame_(1, 0.04);
  EXPECT_EQ(out, "input fixed contacts fixed contacts update replies task animate late end destroy layout draw ");
}
class Asker : public Component { public: FIELDS() Callback<void(const std::string&)> reply; Task Ask() { Answer<std::string> a; reply = a; out += co_await a; } };
REGISTER(Asker, Component)
TEST_F(Engine, AnswerMayComeAfterItsTask) {
  auto a = Object::Create("A")->Add<Asker>(); auto t = a->StartTask(a->Ask()); Frame_(3); a->reply("x"); Frame_(); EXPECT_EQ(out, "x");
  t = a->StartTask(a->Ask()); t.Stop(); a->reply("y"); Frame_(); EXPECT_EQ(out, "x");
}
struct Hand { FIELDS(file, size, prizes) std::string file; Size size = Size::S; std::vector<Prize> prizes; };
REGISTER(Hand, void)
static void Print(const ValueType& v, const void* p, std::string& s) {   // the table is enough for a writer without templates
  switch (v.kind) {
    case Kind::Text: s += '"' + *static_cast<const std::string*>(p) + '"'; break;
    case Kind::Int: case Kind::Enum: { long n = 0; std::memcpy(&n, p, v.size); s += std::to_string(n); break; }
    case Kind::Record: s += '{'; for (auto& f : v.type().Fields()) { if (s.back() != '{') s += ','; s += '"' + std::string(f.name) + "\":"; Print(*f.value, static_cast<const char*>(p) + f.offset, s); } s += '}'; break;
    case Kind::List: s += '['; for (std::size_t i = 0, n = v.list->size(p); i < n; ++i) { if (i) s += ','; Print(*v.element, v.list->at(const_cast<void*>(p), i), s); } s += ']'; break;
    default: s += "null";
  }
}
TEST_F(Engine, DataRecords) {
  setenv("RESOURCES", "res", 1); mkdir("res/data", 0755); std::ofstream("res/data/Hand.xml") << "<Hand file='a' size='M'><prizes id='3'/></Hand>";
  auto* h = Templates::Data<Hand>("Hand"); ASSERT_TRUE(h); EXPECT_EQ(h->size, Size::M); h->file = "b"; EXPECT_EQ(Templates::Data<Hand>("Hand")->file, "b"); EXPECT_FALSE(Templates::Data<Prize>("Hand"));
  auto& t = TypeOf<Hand>(); auto* f = t.FindField("size"); EXPECT_EQ(PrintValue(*f->value, reinterpret_cast<char*>(h) + f->offset), "M"); std::int8_t neg = -3; EXPECT_EQ(IntValue(valueType<std::int8_t>, &neg), -3);
  std::string s; Print(valueType<Hand>, h, s); EXPECT_EQ(s, R"({"file":"b","size":5,"prizes":[{"id":3,"icon":null}]})");
}
TEST_F(Engine, RandomIsSeeded) { Random::Seed(50); int a = Random::Int(0, 1000); float f = Random::Float(0, 1); Random::Seed(50); EXPECT_EQ(a, Random::Int(0, 1000)); EXPECT_EQ(f, Random::Float(0, 1)); }
