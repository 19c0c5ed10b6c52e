#include "core_case.h"

namespace {
using Callbacks = CoreCase;

class Screen : public Component {
 public:
  FIELDS()
  Event<int(int)>* event = nullptr;

  int Hear(int n) {
    Say("hear");
    return n;
  }

  int Once(int n) {
    Say("once");
    event->Remove({this, &Screen::Once});
    event->Add({this, &Screen::Hear});
    return n + 1;
  }
};
REGISTER(Screen, Component)

Ref<Screen> NewScreen() { return Object::Create("Screen")->Add<Screen>(); }

TEST_F(Callbacks, ALateReplyNeverReachesAScreenThatHasGone) {
  auto screen = NewScreen();
  Callback<int(int)> member(screen, &Screen::Hear), lambda(screen, [screen](int n) { return screen->Hear(n); });
  Event<int(int)> event;
  event.Add(member);
  event.Add(lambda);
  EXPECT_EQ(member(1) + lambda(2), 3);
  DestroyNow(screen->GetObject());
  EXPECT_FALSE(member);
  EXPECT_TRUE(event.Empty());
  EXPECT_EQ(member(1) + lambda(2) + event(3), 0);
  EXPECT_EQ(Said(), "hear hear ");
}

TEST_F(Callbacks, ASendIsNotChangedByItsListeners) {
  auto screen = NewScreen();
  Event<int(int)> event;
  screen->event = &event;
  event.Add({screen, &Screen::Hear});
  event.Add({screen, &Screen::Once});
  event.Add({screen, &Screen::Hear});
  EXPECT_EQ(event(1), 1);  // the last listener's
  EXPECT_EQ(Said(), "hear once hear ");
  event(1);
  EXPECT_EQ(Said(), "hear hear hear ");
  event.Remove({screen, &Screen::Hear});
  event.Remove({screen, &Screen::Once});  // no longer there
  event(1);
  EXPECT_EQ(Said(), "hear hear ");
  event.Set({screen, [](int) -> int { throw std::runtime_error("on purpose"); }});
  event.Add({screen, &Screen::Hear});
  EXPECT_EQ(event(4), 4);  // the error stays with its listener
  errors = 1;
}

// A plain class of the game.
class Fight : public Entity {
 public:
  ~Fight() override { Say("freed"); }

  int rounds = 0;

  void Ring() { Say("ring"); }

  Task Run() {
    Finally guard([this] { Say("stopped after " + std::to_string(rounds)); });
    for (;; ++rounds) co_await NextFrame();
  }
};

TEST_F(Callbacks, APlainEntityOwnsCallbacksAndTasksToo) {
  auto host = NewScreen();
  Ref<Fight> fight = new Fight;
  Callback<void()> ring{fight, &Fight::Ring};
  EXPECT_EQ(ring, (Callback<void()>{fight, &Fight::Ring}));
  auto task = host->StartTask(fight->Run());
  Frames_(2);
  Destroy(fight);
  ring();
  EXPECT_EQ(Said(), "ring ");
  Frames_(1);
  EXPECT_FALSE(fight || task.Running() || ring);
  EXPECT_EQ(Said(), "stopped after 3 freed ");
}

struct Best {
  int score = 3;
};

Lasting<Best> best;
Lasting<int, 5> five;
Event<void()> rang;
Ref<Fight> lastFight;

TEST_F(Callbacks, AResetGivesEverythingItsDefaultAgain) {
  best->score = *five = 9;
  rang.Add({anyone, [] { Say("rang"); }});
  lastFight = new Fight;
  rang();
  Loop::Reset();
  rang();
  EXPECT_EQ(Said(), "rang freed ");
  EXPECT_EQ(best->score, 3);
  EXPECT_EQ(*five, 5);
  EXPECT_FALSE(lastFight);
}
}  // namespace
