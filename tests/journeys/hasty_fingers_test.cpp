// Somebody taps everywhere without looking, and presses the back key now and then: nothing may break, and there is
// always a way on. `walk FOLDER all --fingers 3` does the same from every picture of the walk.
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "engine/core/log_watch.h"
#include "tools/hasty_fingers.h"
#include "tools/visit.h"

namespace {
class Hasty : public testing::TestWithParam<std::string> {
 protected:
  Hasty() { Screen::Open({1280, 720}, true); }
};
}  // namespace

TEST_P(Hasty, FingersBreakNothingAndFindAWayHome) {
  const int errorsBefore = Log::ErrorCount();
  Visit visit(Begin::Advanced);
  AppSceneManager::ChangeScene(GetParam());
  visit.WaitForScene(GetParam());
  HastyFingers fingers(visit, 1);
  fingers.TapBlindly(80);
  fingers.FindWayHome();
  EXPECT_EQ(Log::ErrorCount(), errorsBefore);
}

INSTANTIATE_TEST_SUITE_P(Scenes, Hasty,
                         testing::Values("TitleScene", "MyRoomScene", "MenuTopScene", "HeroScene", "StoryScene",
                                         "PrepareBattleScene", "AreaMapScene", "ScoutTopScene"),
                         [](auto& test) { return test.param; });
