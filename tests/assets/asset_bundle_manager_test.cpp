// What screens get when the asset server, the device or the player says no.
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>
#include <cstdlib>
#include <map>
#include <mutex>

#include "app/common_objects.h"
#include "assetfw/brisklet.h"
#include "assets/asset_bundle_manager.h"
#include "assets/loading_manager.h"
#include "net/error_pop_up_manager.h"
#include "support/folder_test.h"
#include "support/http_server.h"
#include "ui/pop_up_manager.h"

namespace {
// Checks how loading behaves when answers are lost, lists change, the disk is full or the player
// refuses a download. The fixture publishes small text bundles on a local server that can drop a
// chosen number of answers, starts the framework against it, and steps the loop by hand. Tests
// then ask AssetBundleManager for assets and compare callbacks, pop-ups and the number of requests
// per path. The server's threads and the test share the maps of files and counts, under one mutex.
const std::string listFile = "/as//main_assets/Android/1.0.0/main_assets.json",
                  folderOfBundles = "/as//main_assets/Android/1.0.0/";

class Assets : public FolderTest {
 protected:
  Assets() {
    server.http.Get(".*", [this](const httplib::Request& request, httplib::Response& reply) {
      // Requests are handled on the server's own threads, while the test changes the same maps
      // through Publish and Lose.
      std::lock_guard lock(mutex);
      ++asked[request.path];
      auto file = files.find(request.path);
      // Each request for a known file uses up one loss: after Lose(path, 2) two requests fail and
      // the third is answered. Looking with contains first keeps paths that were never lost out of
      // the map.
      if (file == files.end() || (lost.contains(request.path) && lost[request.path]-- > 0))
        reply.status = 500;
      else
        reply.set_content(file->second, "application/octet-stream");
    });
    const std::string url = server.Start();
    Config::Set("assets", url);
    Config::Set("server", url);
    // The list has to be on offer before the framework starts and asks for it.
    Publish({{"hero", "hero"}, {"park", "park"}});
    Brisklet::EntryPoint();
    Copy(Templates::Get("ui/Scene"));
    PopUpManager::Create();
    Play();
  }

  // Drops what the loop still holds while the members that callbacks write to exist; they are
  // destroyed only after this body.
  ~Assets() override { Loop::Reset(); }

  // Sixty steps make one second of the program's time, however long they really take.
  static void Play(int frames = 60) {
    while (frames--) Loop::Step(1 / 60.0);
  }

  // Publishing again under the same name and version changes only the checksums in the list entry,
  // since path and stated size stay equal.
  void Publish(const Pairs& bundles) {  // names and what they hold
    std::lock_guard lock(mutex);
    AssetBundleList list{"main_assets", "Android", "1.0.0", {}};
    for (auto& [bundle, text] : bundles) {
      const std::string path = "Assets/" + bundle + ".txt", bytes = PackBundle({{path, text}});
      files[folderOfBundles + bundle] = bytes;
      // A size that makes the program ask first.
      list.assetBundles.push_back({bundle, {path}, {}, Crc32(bytes), Hex(Md5(bytes)), 12 << 20});
    }
    files[listFile] = Json::Write(list);
  }

  int Asked(const std::string& path) {
    std::lock_guard lock(mutex);
    return asked[path];
  }

  void Lose(const std::string& path, int times) {
    std::lock_guard lock(mutex);
    lost[path] = times;
  }

  // Gives the text, "failed" when the failure callback came, or an empty string when neither came
  // within the second.
  std::string Load(const std::string& path) {
    std::string result;
    AssetBundleManager::GetObject<TextAsset>(path, {anyone, [&](Ref<TextAsset> asset) { result = asset->text; }},
                                             {anyone, [&] { result = "failed"; }});
    Play();
    return result;
  }

  // Ends with the question about the download still open; nothing is fetched until a test presses
  // one of its buttons. The answers gather in told.
  void Preload() {
    Scenes::Load("TitleScene");
    Play();
    ErrorPopUpManager::ClosePopUp();  // of the title, which finds no game server here
    task = AssetBundleManager::instance()->StartTask(AssetBundleManager::PreLoadByList(
        {"hero", "park"}, {}, {anyone, [this] { told += "done "; }}, {anyone, [this] { told += "failed "; }}));
    Play();
  }

  // The button must exist at this moment, since the result of the search is used unchecked.
  static void Press(const char* button) {
    FindObject(button)->Get<Button>()->clicked();
    Play();
  }

  std::string told;
  std::mutex mutex;
  std::map<std::string, std::string> files;
  std::map<std::string, int> asked, lost;  // lost: how many of the next requests fail
  TaskHandle task;
  // Declared last and so destroyed first, before the mutex and maps that its handler uses.
  TestServer server;
};
}  // namespace

TEST_F(Assets, ListAndAssetAreTriedThreeTimesEach) {
  // Two losses leave the third try to succeed, for the list as well as for the bundle.
  Lose(listFile, 2);
  Lose(folderOfBundles + "hero", 2);
  EXPECT_EQ(Load("Assets/hero.txt"), "hero");
  // Three losses use up every try of one load. They are then spent, so the next load of the same
  // asset succeeds.
  Lose(folderOfBundles + "park", 3);
  EXPECT_EQ(Load("Assets/park.txt"), "failed");
  EXPECT_EQ(Asked(folderOfBundles + "park"), 3);
  EXPECT_EQ(Load("Assets/park.txt"), "park");
  // Two lost answers and one good one: the later loads reused the list.
  EXPECT_EQ(Asked(listFile), 3);
}

TEST_F(Assets, WhoeverAsksForAPictureOrAFigureLearnsThatItIsMissing) {
  int failures = 0;
  const Callback<void()> failed{anyone, [&] { ++failures; }};
  const Ref<Object> place = Object::Create("Place");
  place->Add<Rect>();
  AssetBundleManager::GetTexture("Assets/none.png", place->Add<Image>(), {}, failed);
  AssetBundleManager::GetCardImage("none", AssetBundleManager::Size::S, 0, {}, failed);
  AssetBundleManager::GetEventAttractionImage(1, {}, failed);
  AssetBundleManager::GetGuestSpine("none", place, {}, failed);
  AssetBundleManager::GetMyRoomSpine("none", place, {}, failed);
  AssetBundleManager::GetAdvCharaData("none", place, {}, failed);
  Play();
  // Each of the six loaders must report exactly once; one that stayed silent or reported twice
  // would change the sum.
  EXPECT_EQ(failures, 6);
}

// The title asks when the server's assets have changed, also in the middle of a run.
TEST_F(Assets, ANewListTakesThePlaceOfTheOneInUse) {
  EXPECT_EQ(Load("Assets/hero.txt"), "hero");
  Publish({{"hero", "a new hero"}, {"park", "park"}});
  // The running program learns of new checksums by loading the list again, and must then not serve
  // the old hero.
  AssetBundleManager::LoadAssetBundleList();
  Play();
  EXPECT_EQ(Load("Assets/hero.txt"), "a new hero");
}

TEST_F(Assets, WithoutAnyListTheGameGoesBackToTheTitle) {
  // With all three tries for the list lost, neither callback of the load is called, hence the
  // empty string. The title scene and an error pop-up take its place.
  Lose(listFile, 3);
  EXPECT_EQ(Load("Assets/hero.txt"), "");
  Play();
  EXPECT_EQ(Scenes::Active(), "TitleScene");
  EXPECT_TRUE(ErrorPopUpManager::IsOpenPopup());
}

TEST_F(Assets, ElevenLoadsRunAtATimeAndTheNextOnesFollow) {
  // Brings the list in first, so that the loads below wait for a free place and not for the list.
  Load("Assets/hero.txt");
  std::vector<TaskHandle> waiting;
  int done = 0;
  for (int i = 0; i < 24; ++i)
    waiting.push_back(
        AssetBundleManager::GetObject<TextAsset>("Assets/park.txt", {anyone, [&](Ref<TextAsset>) { ++done; }}));
  // A task runs on only while its load waits for a place. Eleven of the 24 got one and their tasks
  // have ended, so 13 are still running, before any frame has passed.
  EXPECT_EQ(std::count_if(waiting.begin(), waiting.end(), [](auto& load) { return load.Running(); }), 24 - 11);
  Play();
  EXPECT_EQ(done, 24);
}

TEST_F(Assets, WhatIsKeptIsThereAtOnce) {
  AssetBundleManager::SetEnebaleObjectCash();
  // The calls are counted: two to enable and one to disable leave keeping switched on, so the
  // asset loaded in between stays.
  AssetBundleManager::SetEnebaleObjectCash();
  Load("Assets/hero.txt");
  AssetBundleManager::SetDisableObjectCash();
  int there = 0;
  auto ask = [&] {
    AssetBundleManager::GetObject<TextAsset>("Assets/hero.txt", {anyone, [&](Ref<TextAsset>) { ++there; }});
  };
  ask();
  // No frame has run since the request, so the answer came within the call itself.
  EXPECT_EQ(there, 1);
  AssetBundleManager::SetDisableObjectCash();
  ask();
  EXPECT_EQ(there, 1);
  // The last request is still open and writes to a local variable, so it must finish before the
  // test returns.
  Play();
}

TEST_F(Assets, ARefusedPreloadDownloadsNothing) {
  Preload();
  ASSERT_TRUE(FindObject("DownloadConfirmation(Clone)"));
  // Two bundles at a stated 12 MB each give 24.00MB; the text comes from the list, not from the
  // few bytes really served.
  EXPECT_NE(FindObject("DownloadConfirmation(Clone)")->Get<Text>("Message")->text.find("24.00MB"), std::string::npos);
  Press("Cancel");
  EXPECT_EQ(Asked(folderOfBundles + "hero") + Asked(folderOfBundles + "park"), 0);
  // Cancelling calls neither the callback for success nor the one for failure.
  EXPECT_EQ(told, "");
}

TEST_F(Assets, AFullDeviceIsToldAndThePreloadEnds) {
  Preload();
  // A write beyond the file size limit would otherwise kill the process with this signal. Ignored,
  // it makes the write fail with an error, much as a full disk does.
  std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit drops to 20 bytes. The hard limit stays open, because an ordinary process
  // could not raise it again afterwards.
  rlimit full{20, RLIM_INFINITY}, free{RLIM_INFINITY, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &full);
  Press("Ok");
  setrlimit(RLIMIT_FSIZE, &free);
  ASSERT_TRUE(ErrorPopUpManager::IsOpenPopup());
  EXPECT_NE(FindObject("ErrorPopup(Clone)")->Get<Text>("Window/Body/Message")->text.find("空き容量がない"),
            std::string::npos);
  // Each bundle reports its own failure, and the preload still finishes, so whoever waits for the
  // end is not left hanging.
  EXPECT_EQ(told, "failed failed done ");
}

TEST_F(Assets, NoTipComesTwiceInARow) {
  // Starts empty, so the first round also demands that some tip is shown.
  std::string before;
  for (int i = 0; i < 40; ++i) {
    LoadingManager::Show(LoadingManager::LoadingType::FULL_SCREEN_LOADING);
    const std::string tip = FindObject("TipsText")->Get<Text>()->text;
    EXPECT_NE(tip, before);
    before = tip;
  }
}

// Writes through the pointer after each wait, so the string must outlive the task; the test passes
// a member of the fixture.
static Task LoadThree(std::string* heard) {
  *heard += (co_await CommonUtility::LoadScriptObjectAsync<TextAsset>("Assets/hero.txt"))->text;
  *heard +=
      co_await CommonUtility::LoadPrefabAsync_2("Assets/hero.txt", FindObject("UI_CameraBase")) ? " copy" : " none";
  *heard += co_await CommonUtility::LoadPrefabAsync_2("Assets/nothing.prefab", true) ? " copy" : " none";
}

TEST_F(Assets, TheCommonLoadersAnswerAlsoWhenAnAssetIsMissingOrOfAnotherKind) {
  task = AssetBundleManager::instance()->StartTask(LoadThree(&told));
  Play();
  // The text loads as text. The same file asked for as a prefab, and a path in no bundle, both
  // give null rather than an endless wait.
  EXPECT_EQ(told, "hero none none");
}
