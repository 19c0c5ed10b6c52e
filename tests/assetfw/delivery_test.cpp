// The delivery of asset bundles against a small asset server.
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <map>
#include <mutex>

#include "assetfw/bundles/list_downloader.h"
#include "assetfw/bundles/preloader.h"
#include "assetfw/facade.h"
#include "assetfw/state.h"
#include "support/folder_test.h"
#include "support/http_server.h"
using namespace Brisklet;

// Registered below so that the bundled text of a table can be read into it by its class name.
struct FigureTable {
  std::string figure;
  FIELDS(figure)
};
REGISTER(FigureTable, void)

class Delivery : public FolderTest {
 protected:
  // One handler answers every path, on the server's threads. Bundles, list and addresses are set
  // up before EntryPoint starts the framework, so a test begins with a server that is ready and a
  // client that has fetched nothing.
  Delivery() {
    server.http.Get(".*", [this](const httplib::Request& request, httplib::Response& reply) {
      // Counted before the wait, while asked is counted after it. A test can thus see that a
      // request has arrived although it is being held.
      ++begun;
      // The exchange hands the break to a single waiting request; the others go on waiting until
      // silent ends.
      bool lost = false;
      while (silent && !(lost = breaksOff.exchange(false))) std::this_thread::yield();
      // Taken after the wait. A held request would otherwise keep the lock, and Put, Lose and
      // Asked would block the test that has to release it.
      std::lock_guard lock(mutex);
      ++asked[request.path];
      for (auto& [key, value] : announce) reply.set_header(key, value);
      auto file = files.find(request.path);
      // A missing file is answered with the set status even if the request was chosen to break
      // off. A broken line announces the full size and then delivers nothing.
      if (file == files.end())
        reply.status = status;
      else if (lost)
        reply.set_content_provider(file->second.size(), "application/octet-stream",
                                   [](std::size_t, std::size_t, httplib::DataSink&) { return false; });
      else if (mayCome >= 0)
        reply.set_content_provider(file->second.size(), "application/octet-stream",
                                   [this, text = file->second](std::size_t at, std::size_t, httplib::DataSink& sink) {
          while (came >= mayCome) std::this_thread::yield();
          // Up to four pieces: 100 bytes go as 26, 26, 26 and 22. The text is captured by value
          // because the pieces are sent after the handler has returned and given up its lock.
          const std::size_t piece = std::min(text.size() / 4 + 1, text.size() - at);
          const bool sent = sink.write(text.data() + at, piece);
          // Raised after the write, so came == n tells a test that n pieces have been handed over.
          ++came;
          return sent;
        });
      else
        reply.set_content(file->second, "application/octet-stream");
    });
    Config::Set("assets", url = server.Start());
    Config::Set("server", url);
    Put("base", {{"Assets/Base.txt", "base"}});
    // "unknown" is in no list. Loads of hero must succeed all the same, and park reaches base
    // through hero.
    Put("hero", {{"Assets/Hero.txt", "hero"}, {"Assets/Face.bytes", "face"}}, {"base", "unknown"});
    Put("park", {{"Assets/Park.txt", "park"}}, {"hero"});
    Publish();
    EntryPoint();
  }

  // Ends both kinds of waiting first: 1000 is more pieces than a file here has. A thread left
  // spinning in the handler could not finish when the server is taken down.
  ~Delivery() override {
    silent = false;
    mayCome = 1000;
    Loop::Reset();
  }

  // ---- the server's side
  void Put(const std::string& bundle, const Pairs& assets, std::vector<std::string> depends = {}) {
    // Changes the server's files and the list held here, but not the list a client can fetch; that
    // takes Publish. Checksum, hash and size come from the same bytes, so changed contents make a
    // changed entry.
    const std::string bytes = PackBundle(assets);
    AssetBundleInfo info{bundle, {}, std::move(depends), Crc32(bytes), Hex(Md5(bytes)), std::int64_t(bytes.size())};
    for (auto& asset : assets) info.assetNames.push_back(asset.first);
    // An entry of the same name is replaced and not doubled; the new one goes to the end.
    std::erase_if(list.assetBundles, [&](auto& old) { return old.bundleName == bundle; });
    list.assetBundles.push_back(std::move(info));
    std::lock_guard lock(mutex);
    // Stored under both versions, so the bundle can be had after a change of the list to 1.0.1 as
    // well.
    files["/as//main_assets/Android/1.0.0/" + bundle] = files["/as//main_assets/Android/1.0.1/" + bundle] = bytes;
  }

  void Publish(const std::string& path = "/as//main_assets/Android/1.0.0/main_assets.json") {
    std::lock_guard lock(mutex);
    files[path] = Json::Write(list);
  }

  // Counts requests below the 1.0.0 path only; a file fetched as 1.0.1 does not show here.
  int Asked(const std::string& bundle) {
    std::lock_guard lock(mutex);
    return asked["/as//main_assets/Android/1.0.0/" + bundle];
  }

  // Takes the file away while the lists go on naming it, which makes a bundle that is known but
  // cannot be downloaded.
  void Lose(const std::string& bundle) {
    std::lock_guard lock(mutex);
    files.erase("/as//main_assets/Android/1.0.0/" + bundle);
  }

  // ---- the player's side
  template <class F>
  bool Frames(F done, int most = 60) {
    // The condition is looked at before each step, so one that already holds costs no frame. A
    // condition that stays false is used by some tests to let a fixed number of frames pass.
    for (int i = 0; i < most && !done(); ++i) Loop::Step(1 / 60.0);
    return done();
  }

  // While the server's threads do their part.
  template <class F>
  static bool Until(F done) {
    // Each turn sleeps a real millisecond and moves the loop by as much, so the server's threads
    // get time while the game's clock hardly advances: at most 10 seconds for both.
    for (int i = 0; i < 10000 && !done(); ++i) {
      Loop::Step(.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return done();
  }

  // Game time in whole seconds without real waiting, for the time limits of downloads.
  static void Pass(int seconds) {
    for (int i = 0; i < seconds; ++i) Loop::Step(1);
  }

  // Gives "done", or the error and its reason in one text, or an empty text if neither callback
  // came within the frames allowed.
  std::string FetchList() {
    std::string result;
    AssetBundle_DownloadAssetBundleListsIfNeed(
        {anyone, [&](ListDownloadResult) { result = "done"; }},
        {anyone, [&](ListDownloadError error, std::string reason, BriskletStatus) {
      result = std::string(ToText(error)) + ": " + reason;
    }});
    Frames([&] { return !result.empty(); });
    return result;
  }

  std::string Load(const std::string& path) {  // the text, or the failure
    std::string result;
    AssetBundle_LoadAsset<TextAsset>(
        path, {anyone, [&](std::string, Ref<TextAsset> asset) { result = asset->text; }},
        {anyone, [&](std::string, AssetBundleLoadError error, std::string reason, BriskletStatus flags) {
      result = std::string(ToText(error)) + ": " + reason + (flags.inMaintenance ? " (maintenance)" : "");
    }});
    Frames([&] { return !result.empty(); });
    return result;
  }

  std::string url;
  AssetBundleList list{"main_assets", "Android", "1.0.0", {}};
  // Guards the files and the counters, which the server's threads and the test both use.
  std::mutex mutex;
  std::map<std::string, std::string> files;
  std::map<std::string, int> asked;
  // Headers added to the replies, also to those for missing files.
  Pairs announce;
  // The answer for a path without a file.
  int status = 404;
  std::atomic<bool> silent = false;
  std::atomic<bool> breaksOff = false;      // the line dies with the first piece of the file that waits
  std::atomic<int> begun = 0;               // requests, with those that wait
  std::atomic<int> mayCome = -1, came = 0;  // pieces of the next file, a quarter each; -1: all at once
  // Declared last and so destroyed first: the handler uses the members above it, which must still
  // exist while the server is taken down.
  TestServer server;
};

TEST_F(Delivery, AnAssetComesWithWhatItNeedsAndOnlyOnce) {
  EXPECT_EQ(Load("Assets/Hero.txt"),
            "AssetBundleListIsNotReady: code:NeedToDownloadAssetBundleList reason:need to download AssetBundleList "
            "first. use "
            "AssetBundle_DownloadAssetBundleListIfNeed().");
  ASSERT_EQ(FetchList(), "done");
  EXPECT_EQ(Load("Assets/Park.txt"), "park");
  // One digit for each bundle: 111 means one request each, and a second one for base would give
  // 211.
  EXPECT_EQ(Asked("base") * 100 + Asked("hero") * 10 + Asked("park"), 111);
  EXPECT_EQ(Load("Assets/Hero.txt"), "hero");
  EXPECT_EQ(Asked("hero"), 1);
  EXPECT_EQ(Load("Assets/None.txt"),
            "NotContained: searching asset name:Assets/None.txt is not contained by any AssetBundles in all "
            "AssetBundleList.");
  // The bundle is there and holds the asset, but not as the type asked for. This has an error of
  // its own, apart from an asset that no list contains.
  std::string wrong;
  AssetBundle_LoadAsset<PictureAsset>(
      "Assets/Hero.txt", {}, {anyone, [&](std::string, AssetBundleLoadError error, std::string reason, BriskletStatus) {
    wrong = ToText(error) + reason;
  }});
  Frames([&] { return !wrong.empty(); });
  EXPECT_EQ(wrong,
            "NullAssetFoundloaded assetName:Assets/Hero.txt type:PictureAsset is null. maybe type does not matched. "
            "from bundleName:hero. please check asset "
            "type and that bundle contains this asset.");
}

TEST_F(Delivery, ALaterStartDownloadsNothing) {
  FetchList();
  Load("Assets/Park.txt");
  // Stands for the end of the first run. The list and the bundles it stored are still there for
  // the second.
  Loop::Reset();
  Config::Set("assets", url);
  EntryPoint();
  Loop::Step(0);
  EXPECT_FALSE(AssetBundle_IsAssetBundleFeatureReady());  // a stored list is used only when somebody says so
  ASSERT_EQ(AssetBundle_AssetBundleLists().size(), 1u);
  bool accepted = false;
  SetAssetBundleNewList(AssetBundle_AssetBundleLists()[0], {anyone, [&](ListDownloadResult) { accepted = true; }}, {});
  // No frame has passed since the call, so a stored list is accepted at once.
  EXPECT_TRUE(accepted);
  EXPECT_EQ(Load("Assets/Park.txt"), "park");
  // 11 is one request for the list and one for park over both runs.
  EXPECT_EQ(Asked("main_assets.json") * 10 + Asked("park"), 11);
}

TEST_F(Delivery, TwoLoadsOfABundleAtOnceShareOneDownload) {
  FetchList();
  std::string results;
  for (const char* path : {"Assets/Hero.txt", "Assets/Face.bytes", "Assets/Park.txt"})
    AssetBundle_LoadAsset<TextAsset>(
        path, {anyone, [&](std::string, Ref<TextAsset> asset) { results += asset->text + " "; }}, {});
  // Three texts of four letters and a space make 15; counting them leaves the order of arrival
  // open.
  EXPECT_TRUE(Frames([&] { return results.size() == 15; })) << results;
  EXPECT_EQ(Asked("base") * 100 + Asked("hero") * 10 + Asked("park"), 111);
}

TEST_F(Delivery, WhoWaitsForAFailedDownloadLearnsTheReason) {
  FetchList();
  Lose("base");
  std::vector<std::string> reasons;
  for (int i = 0; i < 2; ++i)
    LoadAny("Assets/Base.txt", {}, {anyone, [&](std::string, AssetBundleLoadError, std::string reason, BriskletStatus) {
      reasons.push_back(reason);
    }});
  ASSERT_TRUE(Frames([&] { return reasons.size() == 2; }));
  // Both loads wait for the same download, so both get its reason, and the server has seen one
  // request.
  EXPECT_EQ(reasons[0], reasons[1]);
  EXPECT_EQ(Asked("base"), 1);
}

TEST_F(Delivery, AMissingDependencyFailsTheLoadUntilItCanBeHad) {
  FetchList();
  Lose("base");
  const std::string expected =
      "FailedToLoadDependentBundles: failed to load/download dependent bundle:bundleName:base error:DownloadFailed "
      "reason:failed to download AssetBundle. "
      "code:404 reason:"
      "failed to load assetBundle. downloaded bundle:base was not downloaded. briskletStatus:  inMaintenance:False  "
      "isAuthFailed:False";
  EXPECT_EQ(Load("Assets/Hero.txt"), expected);
  EXPECT_EQ(Load("Assets/Hero.txt"), expected);  // also when the bundle itself is in memory by now
  // Park does not name base itself; the failure reaches it through hero.
  EXPECT_EQ(Load("Assets/Park.txt").substr(0, 28), "FailedToLoadDependentBundles");
  // The same contents give the same checksum, so the list fetched before still fits and need not
  // be published again.
  Put("base", {{"Assets/Base.txt", "base"}});
  EXPECT_EQ(Load("Assets/Hero.txt"), "hero");
  // Of all these attempts only the first asked for hero, because a failed dependency does not
  // throw away the bundle that came.
  EXPECT_EQ(Asked("hero"), 1);
}

TEST_F(Delivery, ATableIsReadThoughSomethingThatItNamesCannotBeHad) {
  // The table depends on the bundle of the asset it names. For a data asset the lost dependency is
  // no reason to fail, unlike the text assets of the test before; the error comes when the named
  // asset is loaded.
  Put("table", {{"Assets/Table.asset", "<FigureTable figure=\"Assets/Base.txt\"/>"}}, {"base"});
  Publish();
  FetchList();
  Lose("base");
  Ref<DataAsset> table;
  AssetBundle_LoadAsset<DataAsset>("Assets/Table.asset",
                                   {anyone, [&](std::string, Ref<DataAsset> asset) { table = asset; }}, {});
  ASSERT_TRUE(Frames([&] { return bool(table); }));
  EXPECT_EQ(table->As<FigureTable>()->figure, "Assets/Base.txt");
  EXPECT_EQ(Load("Assets/Base.txt").substr(0, 14), "DownloadFailed");
}

TEST_F(Delivery, DamagedRefusedAndSilentDownloadsAreToldApart) {
  FetchList();
  {
    // The lock ends with the block, before Load: the handler needs it to answer the request.
    std::lock_guard lock(mutex);
    // One byte more than the list was made for, so the download succeeds and the checksum does not
    // fit.
    files["/as//main_assets/Android/1.0.0/base"] += "x";
  }
  EXPECT_EQ(Load("Assets/Base.txt"),
            "CrcMismatched: failed to load assetBundle. downloaded bundle:base, requested crc was not matched.");
  Lose("base");
  // This status, unlike the usual 404, also sets the maintenance flag. That base is asked for
  // again shows that the damaged copy was not kept.
  status = 599;
  EXPECT_EQ(Load("Assets/Base.txt"),
            "DownloadFailed: failed to download AssetBundle. code:599 reason:failed to load assetBundle. downloaded "
            "bundle:base was not downloaded. (maintenance)");
}

TEST_F(Delivery, AFullDeviceAndASilentServerEndTheLoad) {
  FetchList();
  // Without this, writing past the file size limit would end the process with a signal; now the
  // write fails with an error, as on a full device.
  std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit is lowered to 20 bytes. The hard one stays open, or the limit could not be
  // raised again.
  rlimit full{20, RLIM_INFINITY}, free{RLIM_INFINITY, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &full);
  const std::string result = Load("Assets/Base.txt");
  // Lifted before the result is compared, because the limit holds for the whole process and a
  // report written to a file would be cut off too.
  setrlimit(RLIMIT_FSIZE, &free);
  EXPECT_EQ(result, "DownloadFailed: caching failed.");
  silent = true;
  Http::LetTimeRun guard;
  std::string late;
  // Requests held by the silence show in begun and not in asked, so the second one is recognised
  // by this count.
  const int before = begun;
  LoadAny("Assets/Hero.txt", {},
          {anyone, [&](std::string, AssetBundleLoadError, std::string reason, BriskletStatus) { late = reason; }});
  Pass(30);
  // What it depends on is lost with the line: that is no news, and the minute is one for both.
  breaksOff = true;
  ASSERT_TRUE(Until([&] { return begun == before + 2; }));
  // From the start of the load this makes 45 seconds, within the minute, and the 25 that follow
  // make 70. A clock started anew with the lost line would then stand at only 40, and no timeout
  // would come.
  Pass(15);
  EXPECT_EQ(late, "");
  Pass(25);
  EXPECT_EQ(late, "failed to download AssetBundle. code:408 reason:timeout to download bundle:hero");
  silent = false;
}

TEST_F(Delivery, ASlowLineIsNoSilentServer) {
  Http::LetTimeRun guard;
  // The request is answered, but its first piece is held back.
  mayCome = 0;
  std::string result;
  AssetBundle_DownloadAssetBundleListsIfNeed(
      {anyone, [&](ListDownloadResult) { result = "done"; }},
      {anyone, [&](ListDownloadError, std::string reason, BriskletStatus) { result = reason; }}, 60);
  ASSERT_TRUE(Until([&] { return Asked("main_assets.json") == 1; }));
  // The pieces come 40 seconds apart, 160 in all, against a limit of 60. The list must still
  // arrive, so the limit is for the time without news and not for the whole download.
  for (int piece = 1; piece <= 4; ++piece) {
    Pass(40);
    EXPECT_EQ(result, "") << piece;
    mayCome = piece;
    ASSERT_TRUE(Until([&] { return came == piece; }));
  }
  ASSERT_TRUE(Until([&] { return !result.empty(); }));
  EXPECT_EQ(result, "done");
  mayCome = -1;

  result = "";
  silent = true;
  LoadAny("Assets/Hero.txt", {anyone, [&](std::string, Ref<Asset>) { result = "done"; }},
          {anyone, [&](std::string, AssetBundleLoadError, std::string reason, BriskletStatus) { result = reason; }});
  // Each wait stays below a minute but both make 90 seconds. A dependency that arrives restarts
  // the clock, where the one that broke off in the test before did not.
  for (const char* bundle : {"base", "hero"}) {  // one needs the other: a minute and a half for both
    Pass(45);
    EXPECT_EQ(result, "") << bundle;
    silent = false;
    ASSERT_TRUE(Until([&] { return Asked(bundle) == 1; }));
    // Holds the next request again after base, and lets go for good after hero. The std::string
    // makes this a comparison of texts and not of pointers.
    silent = bundle == std::string("base");
    // The arrival in memory is the news that counts, so the next 45 seconds must not begin before
    // it.
    ASSERT_TRUE(Until([&] { return Instance()->assetBundleLoader->IsAssetBundleCachedOnMemory(bundle); }));
  }
  ASSERT_TRUE(Until([&] { return !result.empty(); }));
  EXPECT_EQ(result, "done");
}

TEST_F(Delivery, ASceneStartReleasesAllButWhatIsKept) {
  FetchList();
  Put("effects/fire", {{"Assets/Effects/Fire.txt", "fire"}}, {"base"});
  Publish();
  std::string again;
  // FetchList would be content with the list it already has; asking by address brings the one that
  // now contains the effect.
  AssetBundle_DownloadAssetBundleListFromUrlManually(OnAssetBundleListUrlsRequired()[0],
                                                     {anyone, [&](ListDownloadResult) { again = "done"; }}, {});
  ASSERT_TRUE(Frames([&] { return !again.empty(); }));
  Ref<Asset> hero, fire;
  LoadAny("Assets/Hero.txt", {anyone, [&](std::string, Ref<Asset> a) { hero = a; }}, {});
  LoadAny("Assets/Effects/Fire.txt", {anyone, [&](std::string, Ref<Asset> a) { fire = a; }}, {});
  ASSERT_TRUE(Frames([&] { return hero && fire; }));
  // The path ends in .prefab and is not an asset that the list names, yet the bundle effects/fire
  // is kept for it.
  AssetBundle_IgnoreUnloadOnMemeoryAssetBundle("Assets/Effects/Fire.prefab");
  EXPECT_TRUE(AssetBundle_UnloadOnMemoryAssetBundles());
  EXPECT_TRUE(fire);
  // Releasing a bundle destroys the assets loaded from it, so a Ref held elsewhere turns false.
  EXPECT_FALSE(hero);
  EXPECT_TRUE(AssetBundle_UnloadOnMemoryAssetBundles());  // kept once only
  EXPECT_FALSE(fire);
  EXPECT_EQ(Load("Assets/Hero.txt"), "hero");
  // Released from memory but not from storage: the load above needs no second request.
  EXPECT_EQ(Asked("hero"), 1);
}

TEST_F(Delivery, ANewListFetchesOnlyWhatHasChanged) {
  FetchList();
  Load("Assets/Hero.txt");
  // New contents mean a new hash for hero, while the entries of base and park stay as they were.
  Put("hero", {{"Assets/Hero.txt", "new hero"}}, {"base"});
  list.version = "1.0.1";
  Publish("/as/main_assets/1.0.1/main_assets.json");
  // The header names several lists with their versions, and the one for main_assets has to be
  // picked out.
  announce = {{"ResVersion", "other:3,main_assets:1.0.1"}, {"appversion", "2.0"}};
  std::string updated, store;
  // The hook is handed the continuation and has to call it; here it does so at once.
  Debug_SetOnOverridePoint_OnAssetBundleListUpdated(
      {anyone, [&](CurrentUsingBundleCondition condition, Callback<void()> ready) {
    updated = ToText(condition);
    ready();
  }});
  Debug_SetOverridePoint_OnNewAppRequested({anyone, [&](std::string version) { store = version; }});
  EXPECT_EQ(Load("Assets/Park.txt"), "park");  // its reply tells the news
  EXPECT_EQ(store, "2.0");
  ASSERT_TRUE(Frames([&] { return !updated.empty(); }));
  EXPECT_EQ(updated, "AlreadyUpdated");
  // Time for a repeated request for the list to show up, if there were one.
  for (int i = 0; i < 30; ++i) Loop::Step(1 / 60.0);
  EXPECT_EQ(asked["/as/main_assets/1.0.1/main_assets.json"], 1);  // though the list's own reply tells the news again
  EXPECT_EQ(Manifest_ResourceVersionDescription(), "main_assets:1.0.1");
  EXPECT_EQ(Load("Assets/Hero.txt"), "new hero");
  // Clears the memory, so that base has to come from storage. Its hash is the same in both lists,
  // and the stored copy serves.
  AssetBundle_UnloadOnMemoryAssetBundles();
  EXPECT_EQ(Load("Assets/Base.txt"), "base");
  EXPECT_EQ(Asked("base"), 1);
}

TEST_F(Delivery, APreloadAsksFirstAndReportsEachBundle) {
  FetchList();
  // Puts base into storage beforehand, so it must not appear among the missing bundles.
  Load("Assets/Base.txt");
  std::vector<std::string> missing, failures;
  std::vector<double> parts;
  Callback<void()> proceed;
  bool done = false;
  PreloadListeners listeners;
  // Keeps the answer for later instead of giving it. Until proceed is called nothing may be
  // downloaded, which the count of 0 for park checks.
  listeners.onBeforePreloading = {anyone, [&](BundleNames names, Callback<void()> yes, Callback<void()>) {
    missing = names;
    proceed = yes;
  }};
  listeners.progress = {anyone, [&](double part) { parts.push_back(part); }};
  listeners.done = {anyone, [&] { done = true; }};
  listeners.preloadListDownloadFailed = {
      anyone, [&](int code, std::string reason, BriskletStatus) { failures.push_back(std::to_string(code) + reason); }};
  listeners.bundleDownloadFailed = {
      anyone, [&](std::string name, AssetBundleLoadError, std::string, BriskletStatus) { failures.push_back(name); }};
  auto preload = [&](BundleNames bundles, int parallel) {
    done = false;
    AssetBundle_PreloadByList({"test", std::move(bundles)}, listeners, parallel);
  };
  // The doubled, the empty and the unknown name drop out, and hero joins as a dependency of park.
  preload({"park", "", "park", "nothing"}, 7);
  Frames([&] { return !missing.empty(); });
  EXPECT_EQ(missing, (std::vector<std::string>{"park", "hero"}));  // one level of dependencies
  EXPECT_GT(AssetBundle_GetAssetBundlesWeight(missing), 0);
  EXPECT_EQ(Asked("park"), 0);
  missing.clear();
  preload({"hero"}, 7);
  Frames([&] { return !missing.empty(); });
  EXPECT_EQ(missing, std::vector<std::string>{"hero"});  // its dependency "unknown" cannot be had anywhere
  missing.clear();
  preload({"park"}, 7);
  Frames([&] { return !missing.empty(); });
  Lose("park");
  proceed();
  EXPECT_TRUE(Frames([&] { return done; }));
  // Two bundles were wanted and one came: a single report of one half. The failed bundle goes to
  // its own listener, and done is still called.
  EXPECT_EQ(parts, std::vector<double>{0.5});
  EXPECT_EQ(failures, std::vector<std::string>{"park"});
  // Refused with code -1 before anything starts, so done stays away. The failure of park is
  // already in the vector, hence the wait for more than one.
  preload({"park"}, 0);
  Frames([&] { return failures.size() > 1; });
  EXPECT_EQ(failures.back(), "-1maxParallelCount is negative or 0. unable to start preload.");
  EXPECT_FALSE(done);
}

TEST_F(Delivery, FailedListsLeaveAWayToTryAgain) {
  const std::string path = "/as//main_assets/Android/1.0.0/main_assets.json", good = files[path];
  // No JSON, no content, and an identity with a path in it. The server answers 200 to all three,
  // so it is the client that refuses the contents.
  for (std::string bad : {"no list", "{}", "{\"identity\":\"../escape\"}"}) {
    files[path] = bad;
    EXPECT_EQ(FetchList(), "FailedToDownload: code:200 reason:failed to load assetBundle. assetBundleList:" + url +
                               path + " was not downloaded. url:" + url + path);
  }
  files[path] = good;
  std::string first;
  // Leaves a download under way. The second caller is turned away at once, and the first must
  // still get its answer.
  AssetBundle_DownloadAssetBundleListsIfNeed({anyone, [&](ListDownloadResult) { first = "done"; }}, {});
  EXPECT_EQ(FetchList(), "AlreadyDownloading: already downloading.");
  EXPECT_TRUE(Frames([&] { return first == "done"; }));
  EXPECT_EQ(FetchList(), "done");
  // Three bad replies and one good one: the last FetchList was answered from the list already
  // there.
  EXPECT_EQ(Asked("main_assets.json"), 4);
}

TEST_F(Delivery, AFactoryResetNeedsAListAndForgetsEverything) {
  std::string result;
  auto reset = [&] {
    AssetBundle_FactoryReset(
        {anyone, [&] { result = "done"; }},
        {anyone, [&](FactoryResetError error, std::string reason) { result = ToText(error) + (": " + reason); }});
  };
  reset();
  // Read without a frame in between, so the reset answers during the call. Without a list there is
  // nothing it can unload, and that counts as a failure.
  EXPECT_EQ(result, "UnloadAssetBundles_Failed: failed to unload AssetBundles on memory.");
  FetchList();
  Load("Assets/Base.txt");
  reset();
  EXPECT_EQ(result, "done");
  EXPECT_EQ(GetBriskletState(), AssetBundlesFeatureState::None);
  EXPECT_TRUE(AssetBundle_AssetBundleLists().empty());
  FetchList();
  Load("Assets/Base.txt");
  // Two requests, because the reset has emptied the storage as well as the memory.
  EXPECT_EQ(Asked("base"), 2);
}

TEST_F(Delivery, ASceneComesFromABundle) {
  Put("stage", {{"Assets/Scenes/Stage.scene", "<scene><object name='Curtain'/></scene>"}}, {"base"});
  Publish();
  FetchList();
  std::string loaded;
  AssetBundle_LoadScene("Assets/Scenes/Stage.scene", LoadMode::Single,
                        {anyone, [&](std::string name) { loaded = name; }}, {});
  ASSERT_TRUE(Frames([&] { return !loaded.empty(); }));
  // The scene goes by its file name without folder and ending.
  EXPECT_EQ(Scenes::Active(), "Stage");
  EXPECT_TRUE(FindObject("Curtain"));
  EXPECT_EQ(Asked("base"), 1);
}

TEST_F(Delivery, AReplacedJudgeOfRepliesDecidesWhatTheListSays) {
  auto rename = [](std::string id, Pairs, int, std::string data, std::string, Callback<void(std::string)> succeeded,
                   ReplyFailed) {
    // Changes the reply with the list and leaves others alone. The replacement has the same
    // length, and "Base.txt" must occur in the list, or find would give no position to replace at.
    if (id.starts_with("assetbundlelist_")) data.replace(data.find("Base.txt"), 4, "Else");
    // The download goes on from here: what is passed on is what the framework takes as the reply.
    succeeded(data);
  };
  GetHooks().httpResponseHandlingDelegate = {anyone, rename};
  ASSERT_EQ(FetchList(), "done");
  EXPECT_TRUE(AssetBundle_IsAssetExist("Assets/Else.txt"));
}

TEST_F(Delivery, ANewListStaysAwayWhileAHookDeclinesIt) {
  FetchList();
  list.version = "1.0.1";
  Publish("/elsewhere.json");
  int questions = 0;
  // Asked first, whether to fetch at all; the second hook is asked when the new list has come.
  // Version 9 is turned down here, so one question remains for 1.0.1.
  Debug_SetOverridePoint_ShouldRequestNewAssetBundleList({anyone, [&](std::string, std::string version) {
    return version == "1.0.1" ? ShouldRequestOrNot::Yes(url + "/elsewhere.json") : ShouldRequestOrNot::No();
  }});
  Debug_SetOverridePoint_ShouldUpdateToNewAssetBundleList(
      {anyone, [&](CurrentUsingBundleCondition, Callback<void()>, Callback<void()> cancel) {
    ++questions;
    cancel();
  }});
  for (std::string version : {"9", "1.0.1"}) {
    // Feeds a reply in by hand, without a request. The header is written in small letters here and
    // in mixed case elsewhere, and both are understood.
    HttpResponseHandling("test", {{"resversion", "main_assets:" + version}}, 200, "", "", {}, {});
    Frames([] { return false; }, 20);
  }
  EXPECT_EQ(questions, 1);
  EXPECT_EQ(Manifest_ResourceVersionDescription(), "main_assets:1.0.0");
}

TEST_F(Delivery, APreloadByNameFetchesItsListFirst) {
  FetchList();
  Config::Set("preload_lists", url + "/lists/");
  // The server's copy is made from the same list, so it names the three bundles that are counted
  // below.
  files["/lists/all"] = Json::Write(PreloadList::Of("all", list));
  std::string heard;
  PreloadListeners listeners;
  listeners.onBeforePreloading = [](BundleNames, Callback<void()> proceed, Callback<void()>) { proceed(); };
  listeners.done = {anyone, [&] { heard = "done"; }};
  listeners.preloadListDownloadFailed = {
      anyone, [&](int code, std::string reason, BriskletStatus) { heard = std::to_string(code) + reason; }};
  const auto outcome = [&] {
    Frames([&] { return !heard.empty(); });
    // Takes the answer and empties it, so that the next wait does not end on the old one.
    return std::exchange(heard, "");
  };
  AssetBundle_Preload("none", listeners, 2, 5);
  EXPECT_EQ(outcome(), "404failed to download preload list:" + url + "/lists/none was not downloaded.");
  AssetBundle_Preload("all", listeners, 2, 5);
  EXPECT_EQ(outcome(), "done");
  EXPECT_EQ(Asked("base") + Asked("hero") + Asked("park"), 3);
  // Even without a loader the failure comes through the listener, with the same code as a wrong
  // parallel count.
  Commit(AssetBundlePreloader::Preload(nullptr, PreloadList{}, listeners, 2));
  EXPECT_EQ(outcome(), "-1attached AssetBundleLoader is null. unable to start preload.");
}

// The url is copied into the coroutine, but downloader and reply are pointers and must live until
// the download has ended.
static Task DownloadInto(const AssetBundleListDownloader* downloader, std::string url,
                         std::optional<AssetBundleListDownloader::Reply>* reply) {
  *reply = co_await downloader->DownloadAssetBundleList(url, 5);
}

// A function and not a coroutine lambda: its parameter lives in the coroutine itself, while
// captures would go with the lambda object.
static Task Count(int* count) {
  ++*count;
  co_return;
}

TEST_F(Delivery, OnlyTheFacadesDownloadersTellOfMaintenance) {
  status = 599;
  int maintenances = 0;
  Maintenance_SetOnMaintenance({anyone, [&] { return Count(&maintenances); }});
  // The order matters, as the counter is not reset: 0 after the plain downloader, 1 after the
  // facade's. The flag in the reply differs in the same way, though both get status 599.
  for (int told : {0, 1}) {
    const AssetBundleListDownloader downloader(told ? Downloader::OfFacade() : Downloader());
    std::optional<AssetBundleListDownloader::Reply> reply;
    Commit(DownloadInto(&downloader, url + "/missing.json", &reply));
    Frames([] { return false; }, 10);
    ASSERT_TRUE(reply);
    EXPECT_FALSE(reply->good);
    EXPECT_EQ(reply->flags.inMaintenance, bool(told));
    EXPECT_EQ(maintenances, told);
  }
}
