// What goes wrong around a player's data, and how the game comes through it.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <signal.h>
#include <sys/time.h>
#include <unistd.h>
#include <filesystem>
#include <fstream>

#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/item_manager.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "support/demo_server.h"
#include "support/temporary_folder.h"
#include "tools/bad_line.h"
#include "tools/first_days.h"
#include "ui/pop_up_manager.h"

namespace {
using Type = PopUpManager::PopUpType;
constexpr const char* kErrorOk = "ErrorPopup(Clone)/Window/Buttons/OkBtn";

class Mishaps : public testing::Test {
 protected:
  Mishaps() { Screen::Open({1280, 720}, true); }
};
}  // namespace

// An empty Url() is how a server that did not start shows itself. The second server is a temporary
// that ends with its own line, while the first still holds the file.
TEST_F(Mishaps, ASecondServerOnTheSamePlayersDoesNotStart) {
  const std::string folder = NewTemporaryFolder();
  {
    LocalServer first(folder + "/players.db");
    EXPECT_NE(first.Url(), "");
    EXPECT_EQ(LocalServer(folder + "/players.db").Url(), "");
  }
  // The block has ended the first server by now, so this looks at what its shutdown left. A
  // missing log counts the same as an empty one.
  EXPECT_EQ(ReadFile(folder + "/players.db-wal").value_or(""), "") << "a clean end leaves everything in the one file";
  RemoveFile(folder);
}

TEST_F(Mishaps, AServerThatDiedComesBackAtItsAddress) {
  const std::string folder = NewTemporaryFolder();
  {
    LocalServer server(folder + "/players.db");
    // The children list belongs to a thread, and the main thread's number equals getpid().
    // Extraction takes the first child, and without one the value stays 0.
    pid_t process = 0;
    std::ifstream("/proc/self/task/" + std::to_string(getpid()) + "/children") >> process;
    // This must stop the test on 0, because kill(0, SIGKILL) would hit the whole process group,
    // this test included.
    ASSERT_GT(process, 0);
    // SIGKILL leaves the server no time to tidy up. The loop below then waits until Running() has
    // noticed the death, so that StartAgain() meets a server known to be gone.
    kill(process, SIGKILL);
    while (server.Running()) usleep(1000);
    server.StartAgain();
    EXPECT_TRUE(server.Running());
    const Transfer transfer = Http::Send({.url = server.Url() + "/user/login", .post = true});
    Http::Settle();
    EXPECT_EQ(transfer.Status(), 200);
  }
  RemoveFile(folder);
}

TEST_F(Mishaps, SignalsDoNotDisturbTheStartOfAServer) {
  const std::string folder = NewTemporaryFolder();
  // The empty handler is needed because an unhandled SIGALRM ends the process. The flags stay
  // zero, so SA_RESTART is off and a blocking call that is interrupted can return early with
  // EINTR.
  struct sigaction ring{};
  ring.sa_handler = [](int) {};
  sigaction(SIGALRM, &ring, nullptr);
  // 5000 microseconds make a signal every 5 ms; the all-zero value disarms the timer.
  const itimerval often{{0, 5000}, {0, 5000}}, never{};
  setitimer(ITIMER_REAL, &often, nullptr);
  // The result is only noted here and checked once the timer is off, so the check itself runs
  // undisturbed.
  const bool started = !LocalServer(folder + "/players.db").Url().empty();
  setitimer(ITIMER_REAL, &never, nullptr);
  EXPECT_TRUE(started);
  RemoveFile(folder);
}

TEST_F(Mishaps, ADamagedParkIsSetAsideAndANewOneBegins) {
  const std::string folder = NewTemporaryFolder(), players = folder + "/players.db";
  // This temporary server creates the file and is gone at the end of the line, so the bytes read
  // next are complete.
  EXPECT_FALSE(LocalServer(players).FoundDamage());
  std::string bytes = *ReadFile(players);
  for (std::size_t i = bytes.size() / 2; i < bytes.size(); ++i) bytes[i] = 'x';  // the first pages are whole
  WriteFile(players, bytes);
  // This object stays in scope to the end of the test, so the file is moved and a new server opens
  // the same path while it still exists.
  const LocalServer damaged(players);
  EXPECT_EQ(damaged.Url(), "");
  EXPECT_TRUE(damaged.FoundDamage());
  LocalServer::SetAside(players);
  EXPECT_NE(LocalServer(players).Url(), "");
  EXPECT_EQ(ReadFile(players + ".damaged"), bytes);
  // Setting aside does not look at the content. The name .damaged is taken by now, so the second
  // file becomes .damaged2 and the first copy keeps its bytes.
  WriteFile(players, "the second one");
  LocalServer::SetAside(players);
  EXPECT_EQ(ReadFile(players + ".damaged"), bytes);
  EXPECT_EQ(ReadFile(players + ".damaged2"), "the second one");
  RemoveFile(folder);
}

TEST_F(Mishaps, TheGamesOwnServerAnswersNobodyWhoOnlyKnowsItsPort) {
  DemoServer server;
  auto status = [](const std::string& root) {
    Transfer transfer = Http::Send({.url = root + "/user/login", .post = true});
    Http::Settle();
    return transfer.Status();
  };
  EXPECT_EQ(status(server.url()), 200);
  // Cutting the url at its last slash drops the final path segment. The same request to the same
  // port must then get 404 instead of 200.
  EXPECT_EQ(status(server.url().substr(0, server.url().rfind('/'))), 404);
}

TEST_F(Mishaps, APlayerWhoseKeyIsLostCanBeginAnew) {
  Visit visit;
  const std::string lost = APIManager::userId();
  // The key has to go before the restart, so that the new start finds the preferences without it.
  RemoveFile(Paths::Data() + "/preferences.key");
  visit.Restart();
  visit.WaitForScene("TitleScene");
  visit.Tap(Vec2{.5f, .4f});
  // The first OK only leads to another question. The old user id must survive it, and only the
  // second OK gives it up.
  visit.Tap(kErrorOk);
  EXPECT_EQ(APIManager::userId(), lost) << "not before the second question";
  visit.Tap(kErrorOk);
  visit.Wait(2);
  visit.EnterRoom();
  EXPECT_NE(APIManager::userId(), lost);
}

TEST_F(Mishaps, NothingSealedIsSavedBeforeItsKey) {
  Visit visit(Begin::Splash);
  const std::string keyFile = Paths::Data() + "/preferences.key";
  // A folder with the key file's name keeps the key from being written, so Save() has to report
  // failure.
  std::filesystem::create_directories(keyFile);  // in its way
  Prefs().SetSecret("passwd", "sesame");
  EXPECT_FALSE(Prefs().Save());
  RemoveFile(keyFile);
  // The secret is not set again, so the failed Save() must have kept it for this one. The restart
  // then proves that key and value can be read back from disk.
  EXPECT_TRUE(Prefs().Save());
  visit.Restart();
  EXPECT_EQ(Prefs().Secret("passwd"), "sesame");
}

TEST_F(Mishaps, MasterDataWithoutTablesIsAFailure) {
  Visit visit(Begin::Splash);
  // The failure is arranged before the title is tapped, so it meets the first request for the
  // tables. Its code says success, and only the lack of tables gives it away.
  visit.Post("demo/fail", {{"path", "db/master_data"}, {"rc", "200"}});
  visit.WaitForScene("TitleScene");
  visit.Tap(Vec2{.5f, .4f});
  visit.Tap("AgreeBtn");
  visit.Tap(kErrorOk, 600);
  visit.EnterRoom();
  // The row proves that the tables did come after the popup was answered.
  EXPECT_TRUE(TableManager<DB::Item>::Get(1201));
}

TEST_F(Mishaps, ASoundFileThatLostAPartIsFetchedAgain) {
  Visit visit;
  // The callback writes to a local variable by reference, so load() must not return before done is
  // set; WaitFor sees to that.
  auto load = [&] {
    bool done = false;
    AudioManager::PreLoadAdb("SE_Common", {anyone, [&] { done = true; }});
    visit.WaitFor("the sheet", {anyone, [&] { return done; }});
  };
  load();
  const std::string waves = Paths::Cache() + "/SE_Common.awb";
  const auto size = std::filesystem::file_size(waves);
  // Half a file still exists under the right name, so a check for mere existence would take it.
  // The second load has to restore the size measured after the first.
  std::filesystem::resize_file(waves, size / 2);
  load();
  EXPECT_EQ(std::filesystem::file_size(waves), size);
}

TEST_F(Mishaps, ARetryPaysNothingForWhatTheServerHasDoneButAskingAgainDoes) {
  using Utility::Const::ItemType;
  Visit visit;
  const auto kiseki = [] { return Utility::ItemManager::GetNum(ItemType::KISEKI); };
  const int before = kiseki();
  int paid = 0;
  // Each pass is a new purchase of 100 with one mishap and one retry, so the balance goes to
  // before - 100, - 200 and - 300. If the retry were charged as well, the first pass would already
  // show before - 200.
  for (const auto mishap :
       {BadLine::Mishap::FalselyRefused, BadLine::Mishap::Refused, BadLine::Mishap::FalselyRefused}) {
    BadLine::Arrange(visit, "card/add_exp", mishap);
    APIManager::Instance().StartTask(
        APIManager::Get("card/add_exp", {}, {}, {{"card_id", 110201001}, {"kiseki", 100}}));
    BadLine::TryAgain(visit);
    visit.Wait(1);
    paid += 100;
    EXPECT_EQ(kiseki(), before - paid);
    EXPECT_EQ(FirstDays::CompareCounters(visit), "");
  }
}

// Screens ask for these only when a table is empty that the local server sends at the login, or are shown nowhere.
TEST_F(Mishaps, RequestsThatNoChapterSendsHaveAWayOnToo) {
  using enum BadLine::Mishap;
  Visit visit;
  for (const char* path : {"album/get_card_list", "hero_road/get", "mission/get"}) {
    for (const auto mishap : {Refused, Lost, ReplyLost}) {
      SCOPED_TRACE(fmt::format("{}, mishap {}", path, int(mishap)));
      BadLine::Arrange(visit, path, mishap);
      const Answer<> reply;
      APIManager::Instance().StartTask(APIManager::Get(path, reply));
      // Only a refusal is tried again, so only then may the reply arrive. The other two mishaps
      // are given up, and the caller must go on without one.
      if (mishap == Refused) {
        BadLine::TryAgain(visit);
        visit.Wait(1);
      } else {
        BadLine::GiveUp(visit);
      }
      EXPECT_EQ(reply.Given(), mishap == Refused);
      // A request given up must not stay marked as running, whichever way it ended.
      EXPECT_FALSE(APIManager::IsRequesting());
    }
  }
  visit.EnterRoom();
  EXPECT_TRUE(visit.CanTap("Group/Menu"));
}

TEST_F(Mishaps, ClosingAllPopupsGivesBackBothKeysAndForgetsNoAction) {
  Visit visit;
  const int entries = UnityAndroid::EscapeCallbackCount();
  for (Type type : {Type::CacheClearCheck, Type::UserIdCopy}) {
    PopUpManager::OpenPopUp(type);
    visit.Wait(.5);
  }
  // Each open popup adds one entry for the back key, so two popups make entries + 2.
  ASSERT_EQ(UnityAndroid::EscapeCallbackCount(), entries + 2);
  PopUpManager::CloseAllPopUp();
  int ran = 0;
  // No popup is open any more, yet the action handed over must still run, and exactly once.
  PopUpManager::ClosePopUp(0, {anyone, [&] { ++ran; }});
  visit.Wait(1);
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), entries);
  EXPECT_EQ(ran, 1);
}

TEST_F(Mishaps, TheBackKeyOpensAndClosesTheQuestionWhetherToQuit) {
  Visit visit(Begin::Splash);
  visit.WaitForScene("TitleScene");
  visit.Back();
  EXPECT_TRUE(visit.Sees("YesBtn"));
  visit.Back();
  EXPECT_FALSE(visit.Sees("YesBtn"));
  // The third press shows that closing the question gave the back key its first meaning back:
  // open, close, open.
  visit.Back();
  EXPECT_TRUE(visit.Sees("YesBtn"));
}
