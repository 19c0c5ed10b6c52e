#include "assets/rebind_atlas.h"

#include <algorithm>
#include <cctype>
#include <filesystem>

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "net/error_pop_up_manager.h"
#include "net/network_config.h"

REGISTER(RebindAtlas, Component)

namespace {
constexpr const char* kAtlases[] = {"ResourceAtlas", "ProductsAtlas"};
constexpr int kCount = int(std::size(kAtlases));
constexpr double kPatience = 60;  // seconds until a silent server counts as none
Ref<RebindAtlas> self;
Lasting<bool> noSpace;  // the last download could not be written

// "2.0.2" → "202".
std::string CacheVersion() {
  std::string digits;
  for (char c : VersionManager::GetAppVersion())
    if (std::isdigit(static_cast<unsigned char>(c))) digits += c;
  return digits;
}

BundleCache Cache() { return BundleCache("atlas"); }
}  // namespace

bool RebindAtlas::ClearCache() { return Cache().Clear(); }

Ref<RebindAtlas> RebindAtlas::Instance() {
  if (!self && Scenes::Active() == "SplashScene") {
    Ref<Object> object = Object::Create("RebindAtlas");
    object->Persist();
    self = object->Add<RebindAtlas>();
  }
  return self;
}

void RebindAtlas::StartLoadAtlas(Ref<PreloadingProgressBar> bar, Callback<void()> done) {
  bar->GetObject().SetActive(true);
  bar->UpdateByteNum(kCount, 0, "");
  TaskManager::StartCoroutine(Load(bar, done));
}

void RebindAtlas::AtlasRequested(const std::string& tag, Callback<void(Ref<Asset>)> atlasAction) {
  const auto held = bundles_.find(tag);
  if (held == bundles_.end() || !held->second) return Log::Debug("Atlas not found " + tag);
  for (const std::string& path : held->second->Names())
    if (std::filesystem::path(path).stem() == tag) return atlasAction(held->second->LoadAny(path));
  atlasAction({});
}

Task RebindAtlas::Load(Ref<PreloadingProgressBar> bar, Callback<void()> done) {
  for (int i = 0; i < kCount; ++i) {
    while (!(bundles_[kAtlases[i]] = co_await Download(kAtlases[i], i, bar))) {
      Answer<> again;  // without them no screen is whole: the player tries again
      ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Error, *noSpace ? "ダウンロードエラー" : "通信エラー",
                                   *noSpace ? "空き容量がないためダウンロードできません\n容量を確認してください"
                                            : "通信に失敗しました\n電波の良いところで再度お試しください",
                                   ErrorPopUpManager::Button{"リトライする", again});
      co_await again;
    }
  }
  if (bar) bar->UpdatePercentNum(1);
  co_await Seconds(.5f);
  if (bar) bar->GetObject().SetActive(false);
  done();
  After(1, {this, [] { AppSceneManager::ChangeScene<TitleScene>(); }});
}

TaskOf<Shared<Bundle>> RebindAtlas::Download(std::string atlas, int place, Ref<PreloadingProgressBar> bar) {
  const std::string file = LowerCase(atlas);
  const std::string url = Network::NetworkConfig::GetAssetBundleURL() + "/as/atlas_assets/Android/master/2.0.2/" + file;
  BundleCache cache = Cache();
  // Kept under its name: the address of the local server changes with each start.
  BundleRequest request(cache, url, file, CacheVersion(), 0);
  for (const double end = Clock::realTime + kPatience; !request.Poll();) {
    if (!request.Answered() && Clock::realTime > end) break;
    if (bar && request.Progress() > 0) bar->UpdatePercentNum((float(place) + request.Progress()) / float(kCount));
    co_await NextFrame();
  }
  *noSpace = request.NoSpace();
  Shared<Bundle> bundle = request.Take();
  if (!bundle)
    Log::Debug(fmt::format("{}: status {} {}", atlas, request.Status(), request.Error()));
  else if (bar)
    bar->UpdatePercentNum(float(place + 1) / float(kCount));
  co_return bundle;
}
