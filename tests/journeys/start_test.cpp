// From the splash to the home screen and back to the title, as a patient player meets it: with and without a working
// connection.
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <memory>

#include "app/scene_base.h"
#include "assets/loading_manager.h"
#include "net/error_pop_up_manager.h"
#include "support/demo_server.h"
#include "support/temporary_folder.h"
#include "tools/player.h"

namespace {
namespace fs = std::filesystem;

// One server and one folder serve a whole test. Each device is a subfolder, so a new name starts
// with nothing stored, while a restart of the same player finds its earlier downloads.
class Journey : public testing::Test {
 protected:
  Journey() { Screen::Open({1280, 720}, true); }

  ~Journey() override {
    // Members are destroyed only after this body, so without the reset the player would outlive
    // the folder it works in.
    player.reset();
    fs::remove_all(folder);
  }

  void Begin(const std::string& device) {
    // The old player has to go first. Assignment alone would build the new one while the old one
    // still exists.
    player.reset();
    player = std::make_unique<Player>(server.url(), folder + "/" + device);
  }

  // False both for an object that is missing and for one that is there but hidden.
  bool Seen(const std::string& path) {
    Ref<Object> object = player->See(path);
    return object && object->ActiveInTree();
  }

  // Answers whatever is asked and taps the title until the home screen is there. Returns how many failures were shown
  // on the way.
  int Arrive() {
    int failures = 0;
    // WaitFor polls this, and it acts as well as checks. At most one tap is made per call, and an
    // error popup comes before the agreement and the title because it lies over them.
    const auto isHome = [&] {
      if (Clock::realTime > cutAt) Cut();
      if (ErrorPopUpManager::IsOpenPopup()) {
        ++failures;
        // The connection must be back before OK is tapped, or the next try would fail as well.
        if (isCut) Connect();
        player->Tap("ErrorPopup(Clone)/Window/Buttons/OkBtn");
      } else if (Seen("AgreeBtn")) {
        player->Tap("AgreeBtn");
      } else if (Scenes::Active() == "TitleScene") {
        player->Tap(Vec2{.5f, .4f});
      }
      // The scene's name alone is not enough: it must also have finished its setup, with no
      // loading under way.
      return Scenes::Active() == "MyRoomScene" && *AppFw::SceneBase::isInitializeScene && !*LoadingManager::inLoading;
    };
    player->WaitFor("the home screen", {anyone, isHome}, 900);
    return failures;
  }

  void Cut() {
    server.stop();
    isCut = true;
    // This makes the cut happen once, and it tells the test of lost connections that the cut took
    // place.
    cutAt = never;
  }

  void Connect() {
    server.restart();
    // The addresses are set from the server again after its restart, so nothing depends on its
    // coming back at the old one.
    for (const char* address : {"server", "assets", "staging"}) Config::Set(address, server.url());
    isCut = false;
  }

  void Visit(const std::string& tab, const std::string& scene) {
    player->Wait(1);
    player->ClearRoom();
    player->Tap("Footer(Clone)/01Canvas/Offset/Group/" + tab);
    player->WaitForScene(scene);
  }

  // Write times are kept with the paths, so a file that was fetched again makes two results differ
  // even if the set of files is the same.
  std::map<std::string, fs::file_time_type> Downloaded() {
    std::map<std::string, fs::file_time_type> files;
    for (auto& entry : fs::recursive_directory_iterator(Paths::Cache()))
      if (entry.is_regular_file() && entry.path().extension() == ".zip") files[entry.path()] = entry.last_write_time();
    return files;
  }

  std::string folder = NewTemporaryFolder();
  DemoServer server;
  std::unique_ptr<Player> player;
  // Far above any reading of the clock in a test, so the comparison in Arrive() stays false until
  // a moment is set.
  static constexpr double never = 1e9;
  double cutAt = never;  // when nobody answers any more
  bool isCut = false;
};
}  // namespace

TEST_F(Journey, ASecondStartDownloadsNothingAndIsQuicker) {
  Begin("phone");
  const double begin = Clock::realTime;
  EXPECT_EQ(Arrive(), 0);
  const double first = Clock::realTime - begin;
  const auto files = Downloaded();
  EXPECT_GT(files.size(), 2u);

  player->Restart();
  // The clock is read after Restart(), so only the way to the home screen is compared, not the
  // restart itself.
  const double again = Clock::realTime;
  EXPECT_EQ(Arrive(), 0);
  EXPECT_LT(Clock::realTime - again, first);
  EXPECT_EQ(Downloaded(), files);
}

// Each step fails so often that the program's own retries do not hide it.
TEST_F(Journey, EveryLostStepOfTheStartHasAWayOn) {
  int devices = 0;
  for (const char* step :
       {"as/atlas_assets/Android/master/2.0.2/resourceatlas", "as/atlas_assets/Android/master/2.0.2/productsatlas",
        "raw/version_host.json", "raw/main_assets_hash", "as//main_assets/Android/1.0.0/main_assets.json", "user/login",
        "user/entry_rule_version", "tutorial/update", "db/master_data", "my_room/get_data"}) {
    SCOPED_TRACE(step);
    // A fresh device for every step, because one that has already downloaded everything might not
    // send the request that is to fail.
    Begin(std::to_string(++devices));
    server.post("demo/fail", {{"path", step}, {"status", "500"}, {"times", "4"}});
    EXPECT_GT(Arrive(), 0);
  }
}

TEST_F(Journey, ALostConnectionIsOvercomeWhereverItHappens) {
  bool inTime = true;
  // Until it is lost only after the arrival.
  for (double moment = .5; inTime; moment += 1.3) {
    SCOPED_TRACE(moment);
    Begin(std::to_string(moment));
    cutAt = Clock::realTime + moment;
    Arrive();
    // Cut() sets cutAt back to never, so never here means that the cut came before the arrival and
    // a later moment is worth trying: .5, 1.8, 3.1 and so on. Any other value was still pending;
    // the exchange disarms it and the loop ends.
    inTime = std::exchange(cutAt, never) == never;
    // The cut may come so late that no popup follows and Arrive() never reconnects. The next pass
    // needs a working server either way.
    if (isCut) Connect();
  }
}

TEST_F(Journey, ASilentServerIsNotWaitedForForEver) {
  for (std::string step : {"as/atlas_assets/Android/master/2.0.2/resourceatlas", "raw/version_host.json",
                           "as//main_assets/Android/1.0.0/main_assets.json"}) {
    SCOPED_TRACE(step);
    // Arranged before the player exists, so that even its first request meets the silence.
    server.post("demo/fail", {{"path", step}, {"wait", "25000"}});
    Begin(step.substr(step.rfind('/') + 1));
    // Lasts to the end of this pass, so the next player is set up without it.
    Http::LetTimeRun minutesPassInAMoment;
    player->WaitFor("a word about it", {anyone, [] { return ErrorPopUpManager::IsOpenPopup(); }}, 400);
  }
}

TEST_F(Journey, TheBackKeyClosesOnePopupAfterTheOtherAndThenTheScreen) {
  Begin("phone");
  Arrive();
  Visit("Menu", "MenuTopScene");
  player->Tap("SupportBtn");
  player->Tap("InformationBtn");
  EXPECT_TRUE(Seen("Information(Clone)"));
  player->Back();
  player->Wait(1);
  EXPECT_FALSE(Seen("Information(Clone)"));
  EXPECT_TRUE(Seen("SupportIndex(Clone)"));
  player->Back();
  player->Wait(1);
  EXPECT_FALSE(Seen("SupportIndex(Clone)"));
  EXPECT_EQ(Scenes::Active(), "MenuTopScene");
  player->Back();
  player->WaitForScene("MyRoomScene");
}

TEST_F(Journey, AClearedCacheLeadsToTheTitleWhichDownloadsAgain) {
  Begin("phone");
  Arrive();
  // Used from the menu screen and from the title's own menu; both must end at the title with an
  // empty cache.
  auto clear = [this](const std::string& button) {
    player->Tap(button);
    player->Tap("CacheClearConfirmation(Clone)/OkBtn");
    player->Wait(1);
    player->Back();  // nothing can be closed meanwhile
    player->WaitFor("the end of the clearing", {anyone, [this] { return Seen("CacheClearCompletion(Clone)"); }});
    EXPECT_TRUE(Downloaded().empty());
    player->Wait(.5);
    player->Back();
    player->WaitForScene("TitleScene");
  };
  Visit("Menu", "MenuTopScene");
  clear("CacheBtn");
  player->Tap("MenuBtn");
  clear("TitleMenu(Clone)/List/CacheBtn");
  // No failure may show: an empty cache is an ordinary start, not an error.
  EXPECT_EQ(Arrive(), 0);
  EXPECT_GT(Downloaded().size(), 2u);
}
