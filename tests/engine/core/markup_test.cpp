#include "engine/core/internal.h"
#include <gtest/gtest.h>
using namespace engine;
static std::string out;
static void Frame_(int n = 1, double dt = 1 / 60.0) { while (n--) Loop::Step(dt); }
struct New : testing::Test { void SetUp() override { out.clear(); errorsLogged = 0; } void TearDown() override { Loop::Reset(); EXPECT_EQ(Core::TaskCount(), 0); } };

class Pic : public Counted { public: std::string name; static inline int live = 0; Pic() { ++live; } ~Pic() override { --live; }
  static Shared<Pic> Find(std::string_view s) { if (s == "none") return {}; Shared<Pic> p = new Pic; p->name = s; return p; } };
struct Row { FIELDS(id, at) KEY(id, at) int id = 0; DateTime at; };
REGISTER(Row, void)
struct Base1 { FIELDS(name, json) std::string name, json; };
struct Derived1 : Base1 { FIELDS(json) std::vector<Row> json; };
REGISTER(Base1, void)
REGISTER(Derived1, Base1)
class Shop : public Component {
 public:
  FIELDS(pic, pics, flag, row, to, layers)
  Shared<Pic> pic; std::vector<Shared<Pic>> pics; std::optional<bool> flag; Row* row = nullptr; Ref<Object> to; LayerMask layers;
  struct Best { int n = 3; };
  static inline Lasting<Best> best; static inline Lasting<std::vector<int>> list; static inline Lasting<int, 5> five; static inline Event<void()> rang;
  Answer<>* wait = nullptr;
  Task Wait(Callback<void()>* give) { Answer<> a; *give = a; co_await a; out += "answered "; }
  Task Bad() { Ref<Shop> none; co_await Until([none] { return none->flag.has_value(); }); out += "never"; }
  Task Joins() { co_await StartTask(Bad()); out += "on "; }
  Task Hook(Callback<Task()> hook) { co_await hook(); out += "hook "; co_await hook(); }
};
REGISTER(Shop, Component)
class Fight : public Entity {                                  // a plain class of the game
 public:
  ~Fight() override { out += "gone "; }
  int n = 0;
  Task Run() { Finally f([this] { out += "~" + std::to_string(n) + " "; }); for (;;) { ++n; co_await NextFrame(); } }
  void Ring() { out += "ring "; }
};

TEST_F(New, SharedFields) {
  { auto t = Templates::Read("<object name='T'><Shop pic='a/b' pics='x, y' flag='true' layers='Unit Grid'/><object name='K' layer='Popup'/></object>", "T");
    auto s = Copy(t)->Get<Shop>(); EXPECT_EQ(s->pic->name, "a/b"); EXPECT_EQ(s->pic, t->Get<Shop>()->pic); EXPECT_EQ(s->pics.size(), 2u); EXPECT_TRUE(s->flag && *s->flag);
    EXPECT_FALSE(s->layers.Has(Layer::UI)); EXPECT_TRUE(s->layers.Has(Layer::Grid)); EXPECT_EQ(s->layers.Print(), "Unit Grid"); EXPECT_EQ(t->Child("K")->layer, Layer::Popup); EXPECT_EQ(Pic::live, 3);
    EXPECT_EQ(PrintValue(*TypeOf<Shop>().FindField("pic")->value, &s->pic), "a/b");
    int n = Templates::Errors(); Templates::Read("<object><Shop pic='none'/></object>", "E"); EXPECT_EQ(Templates::Errors(), n + 1); }
  Loop::Reset(); EXPECT_EQ(Pic::live, 0);
}
TEST_F(New, HiddenFieldsAndKeys) {
  auto& f = TypeOf<Derived1>().Fields(); ASSERT_EQ(f.size(), 2u); EXPECT_EQ(f[1].value->kind, Kind::List); EXPECT_STREQ(TypeOf<Row>().keys, "id, at"); EXPECT_STREQ(TypeOf<Base1>().keys, "id");
}
TEST_F(New, LastingAndAnyone) {
  ++Shop::best->n; Shop::list->push_back(1); *Shop::five = 9; int calls = 0; Shop::rang.Add({anyone, [&calls] { ++calls; }}); Shop::rang(); EXPECT_EQ(calls, 1);
  Loop::Reset(); EXPECT_EQ(Shop::best->n, 3); EXPECT_TRUE(Shop::list->empty()); EXPECT_EQ(*Shop::five, 5); Shop::rang(); EXPECT_EQ(calls, 1);
}
TEST_F(New, AnswersUntilAndHooks) {
  auto s = Object::Create("S")->Add<Shop>(); Callback<void()> give; s->StartTask(s->Wait(&give)); Frame_(); give(); Frame_(); EXPECT_EQ(out, "answered ");
  out.clear(); auto b = s->StartTask(s->Bad()); EXPECT_FALSE(b.Running()); EXPECT_EQ(errorsLogged, 1); s->StartTask(s->Joins()); Frame_(2); EXPECT_EQ(out, "on ");
  out.clear(); s->StartTask(s->Hook({})); EXPECT_EQ(out, "hook ");
}
class Late : public Component { public: FIELDS() Ref<Shop> other; Task Go() { co_await Until([this] { return other->flag.has_value(); }); out += "never"; } Task Join() { co_await StartTask(Go()); out += "joined "; } };
REGISTER(Late, Component)
TEST_F(New, UntilThatThrowsLaterEndsItsTask) {
  auto s = Object::Create("S")->Add<Shop>(); auto l = Object::Create("L")->Add<Late>(); l->other = s; auto t = l->StartTask(l->Go()); l->StartTask(l->Join()); Frame_(3); EXPECT_TRUE(t.Running());
  DestroyNow(s->GetObject()); Frame_(3); EXPECT_FALSE(t.Running()); EXPECT_EQ(errorsLogged, 2); EXPECT_EQ(out, "joined ");
}
TEST_F(New, PlainEntities) {
  auto s = Object::Create("S")->Add<Shop>(); Ref<Fight> f = new Fight; Callback<void()> c{f, &Fight::Ring}, d{f, [] { out += "lambda "; }}; c(); d(); EXPECT_EQ(c, (Callback<void()>{f, &Fight::Ring}));
  auto t = s->StartTask(f->Run()); Frame_(2); out.clear(); Destroy(f); EXPECT_TRUE(f); Frame_(2); EXPECT_FALSE(f); EXPECT_FALSE(t.Running()); c(); d(); EXPECT_EQ(out, "~4 gone ");
}
TEST_F(New, MotionStaysOutOfTheLayout) {
  auto p = Object::Create("P"); p->SetLocal({{1, 2, 3}, Quat::Degrees({0, 90, 0}), {2, 2, 2}}); auto o = Object::Create("O", p); o->SetLocalPosition({5, 0, 0});
  o->motion.offset = {3, 4}; o->motion.rotation = 30; o->motion.scale = {2, 3}; Pose w = o->World(); o->SetWorld(w); EXPECT_LT(Distance(o->LocalPosition(), {5, 0, 0}), 1e-4f); EXPECT_LT(Distance(o->Local().scale, {1, 1, 1}), 1e-4f);
  o->SetPosition({0, 0, 0}); EXPECT_LT(Length(o->Position()), 1e-4f); o->SetParent({}); EXPECT_LT(Length(o->Position()), 1e-4f);
  Vec3 d{20, -30, 40}; EXPECT_LT(Distance(Quat::Degrees(d).Degrees(), d), 1e-3f);
}
TEST_F(New, Dates) {
  auto t = DateTime::Of(2019, 4, 30, 15, 4, 5); EXPECT_EQ(t.Print(), "2019-04-30 15:04:05"); EXPECT_EQ(t.Format("残りHH時間 yyyy/MM/dd H:mmまで"), "残り15時間 2019/04/30 15:04まで"); EXPECT_EQ(t.WeekDay(), 2);
  EXPECT_EQ(DateTime::Of(2020, 1, 31).AddMonths(1), DateTime::Of(2020, 2, 29)); EXPECT_EQ(DateTime::OfUnix(0), DateTime::Of(1970, 1, 1)); EXPECT_EQ(DateTime::Of(1970, 1, 1).ticks, 621355968000000000);
  DateTime u; EXPECT_TRUE(DateTime::Parse("2019/04/30 15:04:05", u)); EXPECT_EQ(u, t); EXPECT_TRUE(DateTime::Parse("2019-04-30", u)); EXPECT_EQ(u, t.Date()); EXPECT_FALSE(DateTime::Parse("soon", u)); EXPECT_EQ((t - u).Hours(), 15);
  for (int i = 0; i < 800000; i += 7) { DateTime x = DateTime{}.AddDays(i); if (DateTime::Of(x.Year(), x.Month(), x.Day()) != x) { FAIL() << i; } }
}
TEST_F(New, LaterByRealTime) { auto s = Object::Create("S")->Add<Shop>(); Clock::scale = 0; s->After(.5f, {s, [] { out += "real "; }}, Timing::Real); s->After(.1f, {s, [] { out += "game "; }}); Frame_(29); EXPECT_EQ(out, ""); Frame_(2); EXPECT_EQ(out, "real "); }
