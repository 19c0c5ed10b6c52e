// Somebody taps everywhere without looking, and presses the back key now and then: nothing may break, and there is
// always a way on.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "app/scene_base.h"
#include "support/demo_server.h"
#include "tools/finger.h"
#include "tools/player.h"

TEST(HastyFingers, TheProgramLivesOn) {
  const char* chosen = std::getenv("FINGERS_FROM");
  const char* many = std::getenv("FINGERS_RUNS");
  const int first = chosen ? std::atoi(chosen) : 1, runs = many ? std::atoi(many) : 1;
  for (int seed = first; seed < first + runs; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 draw{unsigned(seed)};
    auto below = [&](int n) { return int(draw() % unsigned(n)); };
    DemoServer server;
    const std::string folder = testing::TempDir() + "fingers-" + NewId();
    {
      Player player(server.url(), folder);
      player.WaitForScene("TitleScene");
      for (int i = 0; i < 250; ++i) {
        const Vec2 at{float(below(Screen::Size().x)), float(below(Screen::Size().y))};
        if (below(12) == 0)
          finger::Key(SDLK_ESCAPE);
        else if (below(6) == 0) {
          finger::Press(at);
          finger::Move({at.x + float(below(200) - 100), at.y + float(below(200) - 100)});
          finger::Release(at);
        } else
          finger::Tap(at);
        player.Wait(below(10) * .1);
      }
      player.Wait(70);  // whatever was under way has ended
      player.WaitFor("a screen that answers",
                     {anyone, [] { return *AppFw::SceneBase::isInitializeScene || Scenes::Active() == "TitleScene"; }});
    }
    RemoveFile(folder);
  }
}
