#include "core_case.h"

namespace {
class Scenes_ : public CoreCase {
 protected:
  void SetUp() override {
    CoreCase::SetUp();
    for (const char* s : {"One", "Two"})
      Write(std::string("scenes/") + s + ".xml",
            std::string("<scene><object name='Panel'><Board/></object><object name='") + s +
                "' tag='ui'><Control/></object></scene>");
  }
};

class Control : public Component {
 public:
  FIELDS()
  bool loading = true;

 protected:
  void OnDestroy() override { Say("bye"); }
};

class Board : public Component {
 public:
  FIELDS()
 protected:
  void OnCreate() override {
    auto control = Find<Control>();
    Say(control && control->loading && Scenes::Active() == control->GetObject().name ? "found" : "lost");
  }
};

class Changer : public Component {
 public:
  FIELDS()
  Ref<Changer> runner;

  Task Change(std::string scene) {
    runner->StopTasks();
    Say("stopped");
    co_await Scenes::Load(scene);
    Say("changed");
  }

  static Task Press(Ref<Changer> manager) {  // a button: its task ends in the change that it asks for
    Finally guard([] { Say("guard"); });
    co_await NextFrame();
    manager->StartTask(manager->Change("Two"));
    Say("still");
    co_await NextFrame();
    Say("never");
  }
};
REGISTER(Control, Component)
REGISTER(Board, Component)
REGISTER(Changer, Component)

TEST_F(Scenes_, AChangeFromInsideATaskThatItStops) {
  auto load = Scenes::Load("One");
  Frames_(1);
  EXPECT_EQ(Said(), "found ");
  EXPECT_TRUE(load.Running());  // who waits goes on in the next frame
  Frames_(1);
  EXPECT_FALSE(load.Running());

  auto managers = Object::Create("Managers");
  managers->Persist();
  auto manager = managers->Add<Changer>(), runner = managers->Add<Changer>();
  manager->runner = runner;
  runner->StartTask(Changer::Press(manager));
  auto old = Find<Control>();
  Scenes::unloaded.Add([](const std::string& name) { Say("-" + name); });
  Scenes::loaded.Add([](const std::string& name, LoadMode) { Say("+" + name); });
  Frames_(2);
  EXPECT_EQ(Said(), "stopped still guard bye -One found +Two changed ");
  EXPECT_FALSE(old);
  EXPECT_TRUE(manager);
}

TEST_F(Scenes_, AnAddedSceneLiesBesideTheOthers) {
  Scenes::Load("Two");
  Scenes::Load("One", LoadMode::Additive);
  Scenes::Load("One", LoadMode::Additive);  // is there already
  Frames_(1);
  EXPECT_EQ(Scenes::Active(), "Two");
  EXPECT_EQ(AllTagged("ui").size(), 2u);
  EXPECT_EQ(Find<Control>()->GetObject().name, "Two");
  for (auto& o : Scenes::Get("Two")->Roots()) o->SetActive(false);
  EXPECT_EQ(Find<Control>()->GetObject().name, "One");
  Scenes::Unload("One");
  Frames_(1);
  EXPECT_FALSE(Scenes::IsLoaded("One"));
  EXPECT_TRUE(Scenes::IsLoaded("Two"));
  Said();
}

class Label : public Component {
 public:
  FIELDS(text)
  std::string text;
};
REGISTER(Label, Component)

TEST_F(Scenes_, AStandInCarriesTheNameOfWhatIsMissing) {
  Write("scenes/Missing.xml",
        "<scene><object name='Window'><object name='Title'><object "
        "name='Inner'><Label/></object></object></object></scene>");
  Write("templates/ui/Missing.xml", "<object name='Missing'><object name='Title'><Label/></object></object>");
  EXPECT_FALSE(Scenes::Exists("Nowhere"));
  Scenes::Load("Nowhere");
  Frames_(1);
  EXPECT_EQ(Scenes::Active(), "Nowhere");
  EXPECT_EQ(Find<Label>()->text, "Nowhere");
  const int before = Templates::Errors();
  auto popup = Templates::Get("Prefabs/Popup/Nothing");
  EXPECT_EQ(popup->name, "Nothing");
  EXPECT_EQ(popup->GetBelow<Label>(WithHidden)->text, "Prefabs/Popup/Nothing");
  EXPECT_EQ(Templates::Errors(), before + 1);
  errors = 2;
}

class Phased : public Component {
 public:
  FIELDS()

  Task Go() {
    for (;;) {
      Say("task");
      co_await EndOfFrame();
      Say("end");
      co_await NextFrame();
    }
  }

 protected:
  void OnFixedUpdate() override { Say("fixed"); }

  void OnUpdate() override { Say("update"); }

  void OnLateUpdate() override { Say("late"); }

  void OnDestroy() override { Say("destroy"); }
};
REGISTER(Phased, Component, Go)

TEST_F(Scenes_, AFrameHasAFixedOrder) {
  const char* names[] = {"input", "contacts", "replies", "animate", "layout", "draw"};
  for (int i = 0; i < 6; ++i) Loop::At(Phase(i), {anyone, [name = names[i]] { Say(name); }});
  auto o = Object::Create("P");
  o->Add<Phased>();
  EXPECT_TRUE(o->Call("Go"));
  EXPECT_FALSE(o->Call("Stay"));
  Frames_(1, 0.04);
  Said();
  Destroy(o);
  Frames_(1, 0.04);
  EXPECT_EQ(Said(), "input fixed contacts fixed contacts update replies task animate late end destroy layout draw ");
}

TEST_F(Scenes_, ClocksFollowTheStepsAndTheScale) {
  Clock::SetUtc(DateTime::Of(2019, 4, 1));
  Clock::scale = 2;
  Frames_(1, 10);  // a long frame counts as a third of a second of the game
  EXPECT_FLOAT_EQ(Clock::delta, 2 / 3.0f);
  EXPECT_EQ(Clock::Utc(), DateTime::Of(2019, 4, 1, 0, 0, 10));
  EXPECT_DOUBLE_EQ(Clock::realTime, 10);
  Loop::Reset();
  EXPECT_EQ(Clock::scale, 1);
  EXPECT_GT(Clock::Utc().Year(), 2019);  // the device's clock again
}
}  // namespace
