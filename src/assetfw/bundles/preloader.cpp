#include "assetfw/bundles/preloader.h"

#include <algorithm>

#include "assetfw/state.h"

namespace Brisklet {
REGISTER(PreloadList, void)

PreloadList PreloadList::Of(std::string name, const AssetBundleList& list) {
  PreloadList all{std::move(name), {}};
  for (const AssetBundleInfo& info : list.assetBundles) all.bundleNames.push_back(info.bundleName);
  return all;
}

// The named bundles and what they need, each once, without those that are there already and those that no list has.
static BundleNames Missing(const AssetBundleLoader& loader, const BundleNames& wanted) {
  BundleNames missing;
  std::set<std::string> seen;
  auto add = [&](const std::string& name) {
    if (!seen.insert(name).second || loader.AssetBundleInfoFromBundleName(name).bundleName.empty()) return;
    if (!loader.IsAssetBundleCachedOnStorage(name) && !loader.IsAssetBundleCachedOnMemory(name))
      missing.push_back(name);
  };
  for (const std::string& name : wanted) {
    if (!loader.IsBundleExists(name)) continue;
    add(name);
    for (const std::string& other : loader.AssetBundleInfoFromBundleName(name).dependsBundleNames) add(other);
  }
  return missing;
}

static TaskOf<bool> MayStart(AssetBundleLoader* loader, int maxParallelCount, PreloadFailed failed) {
  if (maxParallelCount > 0 && loader) co_return true;
  co_await NextFrame();
  const std::string why =
      maxParallelCount <= 0 ? "maxParallelCount is negative or 0." : "attached AssetBundleLoader is null.";
  failed(-1, why + " unable to start preload.", {});
  co_return false;
}

static Task PreloadBundle(AssetBundleLoader* loader, std::string name, Callback<void()> arrived, LoadFailed failed) {
  if (auto failure = co_await loader->LoadAssetBundleThenNotUse(name))
    failed(name, failure->error, failure->reason, failure->status);
  else
    arrived();
}

Task AssetBundlePreloader::Preload(AssetBundleLoader* loader, PreloadList preloadList, PreloadListeners listeners,
                                   int maxParallelCount) {
  if (!co_await MayStart(loader, maxParallelCount, listeners.preloadListDownloadFailed)) co_return;
  const BundleNames missing = Missing(*loader, preloadList.bundleNames);
  const auto proceed = std::make_shared<std::optional<bool>>();
  listeners.onBeforePreloading(missing, {anyone, [proceed] { *proceed = true; }},
                               {anyone, [proceed] { *proceed = false; }});
  while (!*proceed) {
    if (proceed.use_count() == 1) co_return;  // whoever was asked has gone and cannot answer any more
    co_await NextFrame();
  }
  if (!**proceed) co_return listeners.done();

  double successes = 0;
  const Callback<void()> arrived{anyone, [&] { listeners.progress(++successes / double(missing.size())); }};
  std::vector<Stepper> running;
  for (std::size_t next = 0; next < missing.size() || !running.empty();) {
    while (next < missing.size() && std::ssize(running) < maxParallelCount)
      running.emplace_back(PreloadBundle(loader, missing[next++], arrived, listeners.bundleDownloadFailed));
    std::erase_if(running, [](Stepper& one) { return !one.Step(); });
    if (!running.empty()) co_await NextFrame();
  }
  listeners.done();
}

Task AssetBundlePreloader::Preload(AssetBundleLoader* loader, std::string listUrl, PreloadListeners listeners,
                                   int maxParallelCount, double timeoutSec) const {
  const PreloadFailed failed = listeners.preloadListDownloadFailed;
  if (!co_await MayStart(loader, maxParallelCount, failed)) co_return;
  const Excuses excuses{"timeout to download preload list:" + listUrl,
                        "failed to download preload list:" + listUrl + " was not downloaded."};
  const Verdict reply =
      co_await FetchText(listUrl, AssetBundlesSettings::ASSETBUNDLES_PRELOADLIST_PREFIX, timeoutSec, excuses);
  if (!reply.good) co_return failed(reply.status, reply.reason, reply.flags);
  auto list = Json::Read<PreloadList>(reply.data);
  if (!list) co_return failed(reply.status, excuses.refusal, reply.flags);
  co_await Preload(loader, std::move(*list), std::move(listeners), maxParallelCount);
}

// ---- the facade -----------------------------------------------------------------------------------------------------
// The two ways in give the gate's error with opposite signs.
static bool PassesGate(PreloadFailed failed, int sign) {
  const auto refuse = [failed, sign](AssetBundlesError error, std::string reason) {
    failed(sign * int(error), reason, {});
  };
  return CheckAssetBundlesFeatureCondition({anyone, refuse});
}

void AssetBundle_PreloadByList(PreloadList preloadList, PreloadListeners listeners, int maxParallelCount) {
  if (!PassesGate(listeners.preloadListDownloadFailed, 1)) return;
  Commit(AssetBundlePreloader::Preload(Instance()->assetBundleLoader.get(), std::move(preloadList),
                                       std::move(listeners), maxParallelCount));
}

void AssetBundle_Preload(std::string listName, PreloadListeners listeners, int maxParallelCount, double timeoutSec) {
  if (!PassesGate(listeners.preloadListDownloadFailed, -1)) return;
  const std::string url = AssetBundlesSettings::ASSETBUNDLES_URL_DOWNLOAD_PRELOADLIST() + listName;
  Commit(Instance()->assetBundlePreloader->Preload(Instance()->assetBundleLoader.get(), url, std::move(listeners),
                                                   maxParallelCount, timeoutSec));
}
}  // namespace Brisklet
