#include "assets/asset_bundle_manager.h"

#include <map>

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/game_const.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "assetfw/facade.h"
#include "assetfw/settings.h"
#include "assets/loading_manager.h"
#include "assets/loads_watch.h"
#include "assets/popup_cache.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(AssetBundleManager, Component)

namespace {
constexpr int kSlots = 11;  // loads under way at a time
constexpr int kTries = 3;
constexpr double kPatience = Brisklet::AssetBundlesSettings::PRELOAD_TIMEOUT_SEC;

struct Loads {
  int running = 0;
  int cacheUsers = 0;  // screens that want what they load to stay
  std::map<std::string, Ref<Asset>> kept;
};

Lasting<Loads> loads;

std::string Failure(std::string_view code, const std::string& reason, BriskletStatus status) {
  auto flag = [](bool on) { return on ? "True" : "False"; };
  return fmt::format("{}\n\n{}\n\ninMaintenance:{} isAuthFailed:{}", code, reason, flag(status.inMaintenance),
                     flag(status.isAuthFailed));
}

Brisklet::ListFailed Report(Callback<void()> failed) {
  return {anyone, [failed](Brisklet::ListDownloadError error, std::string reason, BriskletStatus status) {
    Log::Debug("リストのダウンロード 失敗\n\n" + Failure(ToText(error), reason, status));
    failed();
  }};
}

// Somebody else may be fetching the list already.
Task WaitListDownload() {
  co_await Until([] { return Brisklet::GetBriskletState() != Brisklet::AssetBundlesFeatureState::ListDownoading; });
}

constexpr const char* kNoSpace = "caching failed.";  // how the framework says that the device is full

// Whatever a screen lacks for it, the player can do something about a full device.
void TellIfFull(const std::string& reason) {
  constexpr double kSecondsBetween = 60;
  static Lasting<double> next;
  if (!Contains(reason, kNoSpace) || Clock::realTime < *next) return;
  *next = Clock::realTime + kSecondsBetween;
  Phone::Toast("空き容量がないため、データを読み込めません");
}

// A list with wrong sums would be kept for good: to the next title it is another than the server's.
void DoubtList(Brisklet::AssetBundleLoadError error) {
  if (error != Brisklet::AssetBundleLoadError::CrcMismatched) return;
  Prefs().Set(GameConst::Game::ASSETBUNDLE_HASH_KEY, "doubted");
  Prefs().Save();
}

// The server has been silent for a minute. All loads that wait share one question.
TaskOf<bool> PlayerWantsRetry() {
  static Lasting<bool> again;
  if (!ErrorPopUpManager::IsOpenPopup()) {
    *again = false;
    ErrorPopUpManager::OpenPopUp(
        ErrorPopUpManager::PopUpType::Error, "通信エラー", "通信に失敗しました\n電波の良いところで再度お試しください",
        ErrorPopUpManager::Button{"リトライする", {anyone, [] { *again = true; }}},
        ErrorPopUpManager::Button{"タイトルへ", {anyone, [] { AppSceneManager::ChangeScene<TitleScene>(true); }}});
  }
  co_await Until([] { return !ErrorPopUpManager::IsOpenPopup(); });
  co_return *again;
}

TaskOf<bool> HaveList() {
  for (int tries = 0; tries < kTries; ++tries) {
    co_await WaitListDownload();
    Answer<bool> listed;
    Callback<void(bool)> give = listed;
    Brisklet::AssetBundle_DownloadAssetBundleListsIfNeed(
        {anyone, [give](Brisklet::ListDownloadResult) { give(true); }},
        {anyone,
         [give](Brisklet::ListDownloadError error, std::string reason, BriskletStatus status) {
      Log::Debug("リストのダウンロード 失敗\n\n" + Failure(ToText(error), reason, status));
      give(false);
    }},
        kPatience);
    if (co_await listed) co_return true;
  }
  co_return false;
}
}  // namespace

bool LoadsWatch::IsBusy() { return loads->running > 0; }

// ---- one load -------------------------------------------------------------------------------------------------------
TaskHandle AssetBundleManager::GetAny(std::string path, Callback<void(Ref<Asset>)> done, Callback<void()> failed) {
  return TaskManager::StartCoroutine(DownloadManager(std::move(path), std::move(done), std::move(failed)));
}

// Whoever still waits for a slot when the scene changes is forgotten; a load that has begun ends whatever happens.
Task AssetBundleManager::DownloadManager(std::string path, Callback<void(Ref<Asset>)> done, Callback<void()> failed) {
  while (loads->running >= kSlots) co_await NextFrame();
  ++loads->running;
  instance()->StartTask(DownloadAsset(std::move(path), std::move(done), std::move(failed)));
}

Task AssetBundleManager::DownloadAsset(std::string path, Callback<void(Ref<Asset>)> done, Callback<void()> failed) {
  Finally leave([] { --loads->running; });
  co_await WaitListDownload();
  if (loads->cacheUsers > 0) {
    // None when its bundle was released.
    if (auto kept = loads->kept.find(path); kept != loads->kept.end() && kept->second) {
      Log::Debug("Object キャッシュ から取得 " + path);
      done(kept->second);
      co_return;
    }
  }
  Log::Debug("AssetBundle ダウンロード 開始 : " + path);
  if (!co_await HaveList()) {
    // Leads to the title: whoever waits ends with the scene, without a callback.
    ErrorManager::Occur(GameConst::ErrorCode::ASSET_DOWNLOAD_ERROR);
    co_return;
  }
  for (int tries = 1; tries <= kTries; ++tries) {
    const double began = Clock::realTime;
    Answer<Ref<Asset>> found;
    Callback<void(Ref<Asset>)> give = found;
    Brisklet::LoadAny(path, {anyone, [give](std::string, Ref<Asset> asset) { give(asset); }},
                      {anyone, [give, tries](std::string, Brisklet::AssetBundleLoadError error, std::string reason,
                                             BriskletStatus status) {
      const std::string why = Failure(ToText(error), reason, status);
      Log::Debug(tries < kTries ? fmt::format("アセットの読み込み リトライ\n\n{}\n\nリトライ回数:{}", why, tries)
                                : "アセットの読み込み 失敗\n\n" + why);
      if (tries == kTries) {
        DoubtList(error);
        TellIfFull(reason);
      }
      give(Ref<Asset>());
    }});
    if (Ref<Asset> asset = co_await found) {
      Log::Debug("アセットの読み込み 成功 " + path);
      if (loads->cacheUsers > 0) {
        if (Ref<Asset>& kept = loads->kept[path]; !kept) kept = asset;
      }
      done(asset);
      co_return;
    }
    if (Clock::realTime - began < kPatience - 1) continue;
    if (!co_await PlayerWantsRetry()) break;
    tries = 0;
  }
  failed();
}

// Waits for its slot in the caller's own task, so that it answers whatever happens to the scene.
TaskOf<Ref<Asset>> AssetBundleManager::LoadAny(std::string path) {
  while (loads->running >= kSlots) co_await NextFrame();
  ++loads->running;
  Answer<Ref<Asset>> found;
  co_await instance()->StartTask(DownloadAsset(std::move(path), found, {}));
  if (!found.Given()) co_return Ref<Asset>();
  co_return co_await found;
}

TaskOf<Ref<Object>> AssetBundleManager::LoadObject(std::string path, Ref<Object> parent) {
  const bool below = bool(parent);
  auto* asset = dynamic_cast<TemplateAsset*>((co_await LoadAny(std::move(path))).Get());
  if (!asset || (below && !parent)) co_return Ref<Object>();
  co_return Copy(asset->root, parent);
}

TaskOf<Shared<Picture>> AssetBundleManager::LoadPicture(std::string path) {
  auto* asset = dynamic_cast<PictureAsset*>((co_await LoadAny(std::move(path))).Get());
  co_return asset ? asset->picture : Shared<Picture>();
}

void AssetBundleManager::LoadScene(std::string assetName, LoadMode mode, Callback<void()> loaded) {
  Log::Debug("AssetBundle ダウンロード 開始 : " + assetName);
  auto sceneFailed = [](std::string, Brisklet::AssetBundleLoadError error, std::string reason, BriskletStatus status) {
    Log::Error("シーンの読み込み 失敗\n\n" + Failure(ToText(error), reason, status));
  };
  auto load = [=](Brisklet::ListDownloadResult) {
    Brisklet::AssetBundle_LoadScene(assetName, mode, {anyone, [loaded](std::string) { loaded(); }},
                                    {anyone, sceneFailed});
  };
  Brisklet::AssetBundle_DownloadAssetBundleListsIfNeed({anyone, load}, Report({}), kPatience);
}

static void LogCacheUsers(const char* call) {
  Log::Debug(fmt::format("$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$ AssetBundleManager {}() _cashRefCount = {}", call,
                         loads->cacheUsers));
}

void AssetBundleManager::SetEnebaleObjectCash() {
  ++loads->cacheUsers;
  LogCacheUsers("SetEnebaleObjectCash");
}

void AssetBundleManager::SetDisableObjectCash() {
  --loads->cacheUsers;
  LogCacheUsers("SetDisableObjectCash");
  if (loads->cacheUsers > 0) return;
  loads->cacheUsers = 0;
  loads->kept.clear();
}

// ---- the title ------------------------------------------------------------------------------------------------------
namespace {
Brisklet::ListDone Welcome(Callback<void()> done) {
  return {anyone, [done](Brisklet::ListDownloadResult) {
    Log::Debug("リストのダウンロード 成功");
    done();
  }};
}

// The title asks only when the server's list is another one: then the list that is in use counts for nothing.
Task FetchList(Callback<void()> done, Callback<void()> failed) {
  co_await WaitListDownload();
  const auto urls = Brisklet::OnAssetBundleListUrlsRequired();
  if (Brisklet::AssetBundle_IsAssetBundleFeatureReady() && !urls.empty())
    Brisklet::AssetBundle_DownloadAssetBundleListFromUrlManually(urls[0], Welcome(done), Report(failed), kPatience);
  else
    Brisklet::AssetBundle_DownloadAssetBundleListsIfNeed(Welcome(done), Report(failed), kPatience);
}

constexpr std::int64_t kMegabyte = 1024 * 1024;
constexpr std::int64_t kAskFrom = 10 * kMegabyte, kTrackFrom = 300 * kMegabyte;

struct Milestone {
  std::int64_t bytes;
  const char *name, *token;
};

constexpr Milestone kMilestones[] = {{100 * kMegabyte, "event_preload_100", "pu4wbe"},
                                     {200 * kMegabyte, "event_preload_200", "gv7rhk"},
                                     {300 * kMegabyte, "event_preload_300", "3xtaq9"}};

// One run.
struct Preload : Entity {
  std::int64_t size = 0;
  Callback<void(double)> progress;
  Callback<void()> done, failed, started;

  void Track(const char* name, const char* token) const {
    if (size >= kTrackFrom) Phone::Track(Config::Text(name, token));
  }

  void Before(std::vector<std::string> missing, Callback<void()> proceed, Callback<void()> cancel) {
    LoadingManager::Hide();
    Log::Debug("プリロード予定サイズ計算");
    size = Brisklet::AssetBundle_GetAssetBundlesWeight(missing);
    Log::Debug(fmt::format("プリロード予定サイズ：{}MB", size / kMegabyte));
    if (size < 1) return cancel();
    Callback<void()> begin{this, [this, proceed] {
      proceed();
      LoadingManager::Show(LoadingManager::LoadingType::PRE_LOADING);
      LoadingManager::UpdatePreloadProgress(size, 0);
    }};
    if (size <= kAskFrom) return begin();
    auto popup = PopUpManager::OpenPopUp<PopupDownloadConfirmation>(PopUpManager::PopUpType::DownloadConfirmation);
    const auto accepted = [this, begin] {
      PopUpManager::ClosePopUp(0);
      started();
      begin();
      Track("event_preload_start", "w5cvhr");
    };
    popup->Initialize(size, {this, accepted}, {this, [this] {
      AppSceneManager::ReloadScene();
      Destroy(*this);
    }});
  }

  void Progress(double part) {
    static Lasting<std::int64_t> before;  // a milestone is reported once in a run of the program
    const std::int64_t bytes = std::int64_t(double(size) * part);
    for (auto& m : kMilestones)
      if (*before <= m.bytes && m.bytes < bytes) Track(m.name, m.token);
    progress(part);
    LoadingManager::UpdatePreloadProgress(size, bytes);
    *before = bytes;
  }

  void Done() {
    Log::Debug("プリロード完了");
    Track("event_preload_end", "yk2nfo");
    if (*LoadingManager::inLoading)
      LoadingManager::Hide(done);
    else
      done();
    Destroy(*this);
  }

  void NotBegun(int code, std::string reason, BriskletStatus) {
    Log::Debug(fmt::format("プリロード失敗 code:{} reason:{}", code, reason));
    failed();
    Destroy(*this);
  }

  void BundleFailed(std::string bundle, Brisklet::AssetBundleLoadError error, std::string reason, BriskletStatus) {
    Log::Error(fmt::format("プリロード失敗 assetBundle:{}. code:{} reason:{}", bundle, ToText(error), reason));
    DoubtList(error);
    if (error == Brisklet::AssetBundleLoadError::DownloadFailed && reason == kNoSpace)
      ErrorPopUpManager::ReturnTitleAndOpenPopUp(
          ErrorPopUpManager::PopUpType::Error, "ダウンロードエラー",
          "空き容量がないためダウンロードできません\nアプリを終了して容量を確認してください",
          ErrorPopUpManager::Button{"OK", {anyone, [] { AppSceneManager::ChangeScene<TitleScene>(true); }}});
    failed();
  }
};
}  // namespace

void AssetBundleManager::LoadAssetBundleList(Callback<void()> done, Callback<void()> failed) {
  instance()->StartTask(FetchList(std::move(done), std::move(failed)));
}

void AssetBundleManager::SetAssetBundleList(AssetBundleList list, Callback<void()> done, Callback<void()> failed) {
  Brisklet::SetAssetBundleNewList(std::move(list), Welcome(done), Report(failed));
}

Task AssetBundleManager::PreLoadByList(std::vector<std::string> bundles, Callback<void(double)> progress,
                                       Callback<void()> done, Callback<void()> failed, Callback<void()> started) {
  Log::Debug("AssetBundleリスト取得待ち");
  if (!co_await HaveList()) {
    failed();
    co_return;
  }
  Log::Debug("AssetBundleリスト取得済");
  Log::Debug("プリロードリスト生成");
  Ref<Preload> run = new Preload;
  run->progress = progress;
  run->done = done;
  run->failed = failed;
  run->started = started;
  Brisklet::AssetBundle_PreloadByList({"PreloadList", std::move(bundles)},
                                      {.onBeforePreloading = {run, &Preload::Before},
                                       .progress = {run, &Preload::Progress},
                                       .done = {run, &Preload::Done},
                                       .preloadListDownloadFailed = {run, &Preload::NotBegun},
                                       .bundleDownloadFailed = {run, &Preload::BundleFailed}});
}
