#include "core_case.h"

namespace {
using Objects = CoreCase;

class Life : public Component {
 public:
  FIELDS(id, peer)
  std::string id;
  Ref<Life> peer;
  bool made = false;

 protected:
  void OnCreate() override {
    made = true;
    Say(id + (peer && peer->made ? ":created-after-peer" : ":created"));
  }

  void OnEnable() override { Say(id + ":on"); }

  void OnStart() override { Say(id + ":start"); }

  void OnFixedUpdate() override { Say(id + ":fixed"); }

  void OnUpdate() override { Say(id + ":update"); }

  void OnLateUpdate() override { Say(id + ":late"); }

  void OnDisable() override { Say(id + ":off"); }

  void OnDestroy() override { Say(id + ":gone"); }
};
REGISTER(Life, Component)

Ref<Object> Family() {
  return Copy(Templates::Read(R"x(<object name="A"><Life id="a" peer="B"/>
      <object name="B"><Life id="b" peer="/"/></object>
      <object name="Hidden" active="false"><Life id="h"/></object>
      <object name="Disabled"><Life id="d" enabled="false"/></object></object>)x",
                              "A"));
}

TEST_F(Objects, AllAreCreatedBeforeTheFirstIsEnabledAndStartInTheirFirstFrame) {
  Family();
  EXPECT_EQ(Said(), "a:created b:created-after-peer d:created a:on b:on ");
  Frames_(1, 0.02);
  EXPECT_EQ(Said(), "a:start b:start a:fixed b:fixed a:update b:update a:late b:late ");
}

TEST_F(Objects, EnablingFollowsTheFlagsOfTheComponentAndOfAllAbove) {
  auto a = Family();
  Said();
  a->Child("Hidden")->SetActive(true);
  EXPECT_EQ(Said(), "h:created h:on ");
  a->Child("Disabled")->Get<Life>()->SetEnabled(true);
  EXPECT_EQ(Said(), "d:on ");
  a->SetActive(false);
  EXPECT_EQ(Said(), "a:off b:off h:off d:off ");
  Frames_(1);
  a->SetActive(true);
  EXPECT_EQ(Said(), "a:on b:on h:on d:on ");
}

TEST_F(Objects, DestroyWaitsForTheEndOfTheFrameAndHidesFromSearchesAtOnce) {
  auto a = Family();
  auto b = a->Child("B");
  Frames_(1, 0);
  Said();
  Destroy(b);
  EXPECT_TRUE(b);
  EXPECT_EQ(a->ChildCount(), 3);
  EXPECT_FALSE(a->Child("B"));
  EXPECT_EQ(a->AllBelow<Life>().size(), 2u);
  Frames_(1, 0);
  EXPECT_EQ(Said(), "a:update b:update a:late b:late b:off b:gone ");
  EXPECT_FALSE(b);
  DestroyNow(a);  // what was never created is not destroyed either
  EXPECT_EQ(Said(), "a:off a:gone d:gone ");
}

// What a component may do to the world while it is called.
class Rebel : public Component {
 public:
  FIELDS(what)
  std::string what;

 protected:
  void Do(const std::string& when) {
    if (what != when) return;
    if (when == "create:throws") throw std::runtime_error("on purpose");
    if (when == "create:kills parent") DestroyNow(*GetObject().Parent());
    if (when == "create:kills itself") Destroy(*this);
    if (when == "create:hides parent") GetObject().Parent()->SetActive(false);
    if (when == "disable:shows parent") GetObject().Parent()->SetActive(true);
    if (when == "destroy:kills parent") DestroyNow(*GetObject().Parent());
  }

  void OnCreate() override {
    Do("create:throws");
    Do("create:kills parent");
    Do("create:kills itself");
    Do("create:hides parent");
  }

  void OnEnable() override { Say("rebel:on"); }

  void OnDisable() override { Do("disable:shows parent"); }

  void OnDestroy() override { Do("destroy:kills parent"); }
};
REGISTER(Rebel, Component)

TEST_F(Objects, CallbacksMayTurnTheTreeUpsideDown) {
  const struct {
    const char *what, *calls;
  } cases[] = {
      {"create:throws", "rebel:on z:on z:off z:gone "},
      {"create:kills parent", ""},
      {"create:kills itself", "z:on z:off z:gone "},
      {"create:hides parent", ""},
      {"disable:shows parent", "rebel:on z:on rebel:on z:off z:gone "},
      {"destroy:kills parent", "rebel:on z:on z:off z:gone "},
  };

  for (auto& c : cases) {
    auto o = Copy(Templates::Read((std::string("<object name='R'><object name='a'><Rebel what='") + c.what +
                                   "'/></object><object name='b'><Life id='z'/></object></object>")
                                      .c_str(),
                                  "R"));
    std::string calls = Said();
    if (calls.starts_with("z:created ")) calls.erase(0, 10);
    if (o && std::string(c.what).starts_with("disable")) o->SetActive(false);
    if (o) DestroyNow(o->Child("a"));
    if (o) DestroyNow(o);
    EXPECT_EQ(calls + Said(), c.calls) << c.what;
  }
  errors = 1;  // the exception
}

TEST_F(Objects, ANewParentKeepsWhatIsAsked) {
  auto a = Object::Create("a"), b = Object::Create("b");
  a->SetLocal({{10, 0, 0}, Quat::Degrees({0, 0, 90}), {2, 2, 2}});
  b->SetLocalPosition({1, 2, 3});
  b->SetParent(a);
  EXPECT_LT(Distance(b->Position(), {1, 2, 3}), 1e-4f);
  EXPECT_LT(Distance(b->LocalPosition(), {1, 4.5f, 1.5f}), 1e-4f);
  b->SetParent(nullptr, Keep::Local);
  EXPECT_LT(Distance(b->Position(), {1, 4.5f, 1.5f}), 1e-4f);
  b->SetParent(a, Keep::Nothing);
  EXPECT_LT(Distance(b->Position(), {10, 0, 0}), 1e-4f);
  a->SetParent(b);  // refused
  EXPECT_FALSE(a->Parent());
  errors = 1;
}

TEST_F(Objects, TheMotionBlockIsSeenButNeverStored) {
  auto parent = Object::Create("P"), o = Object::Create("O", parent);
  parent->SetLocal({{1, 2, 3}, Quat::Degrees({0, 90, 0}), {2, 2, 2}});
  o->SetLocalPosition({5, 0, 0});
  o->motion.offset = {3, 4};
  o->motion.rotation = 30;
  o->motion.scale = {2, 3};
  o->SetWorld(o->World());
  EXPECT_LT(Distance(o->LocalPosition(), {5, 0, 0}), 1e-4f);
  EXPECT_LT(Distance(o->Local().scale, {1, 1, 1}), 1e-4f);
  o->SetPosition({0, 0, 0});
  o->SetParent({});
  EXPECT_LT(Length(o->Position()), 1e-4f);
}

TEST_F(Objects, ChildrenKeepTheirOrder) {
  auto parent = Object::Create("P");
  for (const char* name : {"a", "b", "c", "d"}) Object::Create(name, parent);
  const auto order = [&] {
    std::string s;
    for (auto& c : parent->Children()) s += c->name;
    return s;
  };
  parent->Child("d")->SetIndex(1);
  EXPECT_EQ(order(), "adbc");
  parent->Child("a")->SetIndex(99);
  EXPECT_EQ(order(), "dbca");
  parent->Child("b")->SetParent(parent);  // no change
  EXPECT_EQ(order(), "dbca");
  EXPECT_EQ(parent->Child("c")->Index(), 2);
}

TEST_F(Objects, SearchesTakeTheNearestFirst) {
  auto top =
      Copy(Templates::Read(R"x(<object name="Top"><object name="A"><object name="X" tag="deep"><Life/></object></object>
      <object name="X" tag="near"/><object name="Off" active="false"><Life id="off"/></object></object>)x",
                           "Top"));
  EXPECT_EQ(top->FindBelow("X")->tag, "near");
  EXPECT_EQ(top->Child("A/X/../../X")->tag, "near");
  EXPECT_EQ(top->GetBelow<Life>()->GetObject().tag, "deep");
  EXPECT_EQ(top->AllBelow<Component>(WithHidden).size(), 2u);
  EXPECT_EQ(top->Child("A/X")->GetAbove<Component>(), top->Child("A/X")->Get<Life>());
  EXPECT_EQ(FindObject("X")->tag, "deep");  // depth first
  EXPECT_FALSE(FindObject("Off"));
  EXPECT_TRUE(FindObject("Off", WithHidden));
}

// ---- copies -------------------------------------------------------------------------------------------------------
ENUM(Size, S, M = 5, L, XL = 0x10)

struct Prize {
  FIELDS(id, icon)
  int id = 0;
  Ref<Object> icon;
};
REGISTER(Prize, void)

class Holder : public Component {
 public:
  FIELDS(size, prizes, names, mark, outside, pressed)
  Size size = Size::S;
  std::vector<Prize> prizes;
  std::vector<std::string> names;
  Ref<Holder> mark;
  Ref<Object> outside;
  Event<void()> pressed;
  int notAField = 0;

  void OnSort(int n) { Say("sort" + std::to_string(n)); }

  void OnSize(Size s) { Say(ToText(s)); }
};
REGISTER(Holder, Component, OnSort, OnSize)

TEST_F(Objects, ACopyTakesTheFieldsAsTheyAreNowAndPointsIntoItself) {
  auto original = Copy(Templates::Read(R"x(<object name="A">
      <Holder size="XL" names="x, y" mark="In" pressed="Holder.OnSort(3); Holder.OnSize(M)"><prizes id="7" icon="In"/><prizes id="8" icon="/In/Deep"/></Holder>
      <object name="In"><Holder/><object name="Deep"/></object></object>)x",
                                       "A"));
  auto from = original->Get<Holder>();
  auto far = Object::Create("Far");
  from->outside = far;
  from->names.push_back("live");
  from->notAField = 9;
  from->pressed.Add({from, [] { Say("added at run time"); }});

  auto copy = Copy(original);
  auto to = copy->Get<Holder>();
  EXPECT_EQ(copy->name, "A(Clone)(Clone)");
  EXPECT_EQ(to->size, Size::XL);
  EXPECT_EQ(to->names, (std::vector<std::string>{"x", "y", "live"}));
  EXPECT_EQ(to->notAField, 0);
  EXPECT_EQ(to->outside, far);
  EXPECT_EQ(to->mark, copy->Child("In")->Get<Holder>());
  EXPECT_EQ(to->prizes[1].icon, copy->Child("In/Deep"));
  DestroyNow(original);
  to->pressed.Clear();  // calls from markup stay
  to->pressed();
  EXPECT_EQ(Said(), "sort3 M ");
}
}  // namespace
