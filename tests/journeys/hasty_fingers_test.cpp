// Somebody taps everywhere without looking, and presses the back key now and then: nothing may break, and there is
// always a way on. `walk FOLDER all --fingers 1-3` does the same from every picture of the walk, and for longer.
#include <gtest/gtest.h>
#include <filesystem>

#include "app/app_scene_manager.h"
#include "tools/area_visit.h"
#include "tools/battle_visit.h"
#include "tools/event_area_visit.h"
#include "tools/hasty_fingers.h"
#include "tools/newcomer.h"
#include "tools/reader.h"
#include "tools/scout_visit.h"

namespace {
constexpr int kGestures = 30;
constexpr std::int64_t kFirstShow = 119001;

struct Start {
  std::string scene;
  void (*enter)(Visit&) = nullptr;  // none: a change to the scene is all that it takes
  Begin begin = Begin::Advanced;
};

void PrintTo(const Start& start, std::ostream* to) { *to << start.scene; }

void Draw(Visit& visit) {
  ScoutVisit scouts(visit);
  scouts.Enter();
  scouts.TapOption(0);
  scouts.Confirm();
}

const Start kStarts[] = {
    {"SplashScene", [](Visit&) {}, Begin::Splash},
    {"TitleScene"},
    {"TutorialScene", [](Visit& visit) { Newcomer(visit).LogIn(); }, Begin::Tutorial},
    {"MyRoomScene"},
    {"MissionScene"},
    {"MenuTopScene"},
    {"MyProfileScene"},
    {"FriendScene"},
    {"ItemListScene"},
    {"AlbumScene"},
    {"HeroScene"},
    {"CardLevelUpScene"},
    {"LimitBreakScene"},
    {"DeckEditScene"},
    {"HeroRoadScene"},
    {"HeroProfileScene"},
    {"StoryScene"},
    {"AdvScene", [](Visit& visit) { Reader(visit).Open("Opening_01"); }},
    {"PrepareBattleScene"},
    {"BattleScene", [](Visit& visit) { BattleVisit::Start(visit, kFirstShow); }},
    {"AreaMapScene"},
    {"CommonAreaScene", [](Visit& visit) { AreaVisit::Enter(visit); }},
    {"FerrisWheelScene"},
    {"EventAreaTopScene", EventAreaVisit::EnterTop},
    {"EventAreaScene", EventAreaVisit::Enter},
    {"ScoutTopScene"},
    {"ScoutActScene", Draw},
};

// For developers, gone before a finger could land, or only behind a dialog of the phone.
const std::string kNotForPlayers[] = {"AreaScene",   "DebugAddItem",    "Missing",          "PuzzleScene",
                                      "ReloadScene", "SystemMenuScene", "TutorialAdvScene", "Trouble"};

bool IsForPlayers(const std::string& scene) {
  return scene.find("Test") == scene.npos && scene.find("Editor") == scene.npos &&
         std::ranges::count(kNotForPlayers, scene) == 0;
}

class Hasty : public testing::TestWithParam<Start> {
 protected:
  Hasty() { Screen::Open({1280, 720}, true); }
};
}  // namespace

TEST_P(Hasty, FingersBreakNothingAndFindAWayHome) {
  const Start& start = GetParam();
  Visit visit(start.begin);
  if (start.enter) {
    start.enter(visit);
  } else {
    AppSceneManager::ChangeScene(start.scene);
    visit.WaitForScene(start.scene);
  }
  ASSERT_EQ(Scenes::Active(), start.scene);
  HastyFingers fingers(visit, unsigned(std::hash<std::string>()(start.scene)));
  fingers.TapBlindly(kGestures);
  fingers.FindWayHome();
}

INSTANTIATE_TEST_SUITE_P(Scenes, Hasty, testing::ValuesIn(kStarts), testing::PrintToStringParamName());

TEST(HastyFingers, BeginInEverySceneThatAPlayerCanReach) {
  for (const std::string& file : ListFiles(Paths::Resources() + "/scenes")) {
    const std::string scene = std::filesystem::path(file).stem();
    EXPECT_EQ(std::ranges::count(kStarts, scene, &Start::scene), IsForPlayers(scene)) << scene;
  }
}

TEST(HastyFingers, ASecondTapOnATabLeavesTheBackKeyAWayHome) {
  Screen::Open({1280, 720}, true);
  Visit visit;
  for (int tap = 0; tap < 2; ++tap) {
    visit.Tap("Group/Story");
    visit.Wait(1);
    visit.WaitForScene("StoryScene");
  }
  visit.Back();
  visit.WaitForScene("MyRoomScene");
}
