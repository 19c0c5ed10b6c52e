// Fetches bundles into the cache before they are needed, several at a time.
#include <algorithm>

#include "assetfw/state.h"

namespace Brisklet {
REGISTER(PreloadList, void)

PreloadList PreloadList::Of(std::string name, const AssetBundleList& list) {
  PreloadList all{std::move(name), {}};
  for (const AssetBundleInfo& info : list.assetBundles) all.bundleNames.push_back(info.bundleName);
  return all;
}

namespace {
struct Choice {
  bool proceed = false, cancel = false;
};

// Of one run.
struct Progress {
  double total = 0, successes = 0;
  Callback<void(double)> progress;
  LoadFailed bundleFailed;
};
}  // namespace

static Task PreloadBundle(std::string name, std::shared_ptr<Progress> run) {
  if (auto failure = co_await Instance()->assetBundleLoader->LoadAssetBundleThenNotUse(name)) {
    run->bundleFailed(name, failure->error, failure->reason, failure->status);
    co_return;
  }
  run->successes += 1;
  run->progress(run->successes / run->total);
}

// The named bundles and what they need, each once, without those that are there already and those that no list has.
static BundleNames Missing(const BundleNames& wanted) {
  const AssetBundleLoader& loader = *Instance()->assetBundleLoader;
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

using AskFirst = Callback<void(BundleNames missing, Callback<void()> proceed, Callback<void()> cancel)>;

static Task Preload(BundleNames bundles, AskFirst before, std::shared_ptr<Progress> run, Callback<void()> done,
                    PreloadFailed failed, int parallel) {
  if (parallel <= 0) {
    co_await NextFrame();
    failed(-1, "maxParallelCount is negative or 0. unable to start preload.", {});
    co_return;
  }
  BundleNames missing = Missing(bundles);
  auto choice = std::make_shared<Choice>();
  before(missing, {anyone, [choice] { choice->proceed = true; }}, {anyone, [choice] { choice->cancel = true; }});
  while (!choice->proceed && !choice->cancel) {
    if (choice.use_count() == 1) co_return;  // whoever was asked has gone and cannot answer any more
    co_await NextFrame();
  }
  if (!choice->cancel) {
    run->total = double(missing.size());
    std::vector<Stepper> running;
    for (std::size_t next = 0; next < missing.size() || !running.empty();) {
      while (next < missing.size() && running.size() < std::size_t(parallel))
        running.emplace_back(PreloadBundle(missing[next++], run));
      std::erase_if(running, [](Stepper& one) { return !one.Step(); });
      if (!running.empty()) co_await NextFrame();
    }
  }
  done();
}

void AssetBundle_PreloadByList(BundleNames bundles, AskFirst before, Callback<void(double)> progress,
                               Callback<void()> done, PreloadFailed failed, LoadFailed bundleFailed, int parallel) {
  if (!CheckAssetBundlesFeatureCondition(
          {anyone, [failed](AssetBundlesError error, std::string reason) { failed(int(error), reason, {}); }}))
    return;
  auto run = std::make_shared<Progress>(0, 0, std::move(progress), std::move(bundleFailed));
  Commit(Preload(std::move(bundles), std::move(before), run, std::move(done), std::move(failed), parallel));
}

static Task PreloadNamed(std::string listName, AskFirst before, std::shared_ptr<Progress> run, Callback<void()> done,
                         PreloadFailed failed, int parallel, double timeoutSec) {
  if (parallel <= 0) {  // fails before anything is fetched
    co_await Preload({}, std::move(before), run, std::move(done), std::move(failed), parallel);
    co_return;
  }
  const std::string url = Config::Text("preload_lists") + listName,
                    failure = "failed to download preload list:" + url + " was not downloaded.";
  TextReply reply = co_await FetchText(url, GetHooks().assetBundlePreloadListGetRequestHeaderDelegate(url, {}),
                                       AssetBundlesSettings::ASSETBUNDLES_PRELOADLIST_PREFIX + NewId(), timeoutSec,
                                       "timeout to download preload list:" + url, failure);
  auto list = Json::Read<PreloadList>(reply.text);
  if (!reply.good || !list)
    failed(reply.status, reply.good ? failure : reply.reason, reply.flags);
  else
    co_await Preload(std::move(list->bundleNames), std::move(before), run, std::move(done), std::move(failed),
                     parallel);
}

void AssetBundle_Preload(std::string listName, AskFirst before, Callback<void(double)> progress, Callback<void()> done,
                         PreloadFailed failed, LoadFailed bundleFailed, int parallel, double timeoutSec) {
  if (!CheckAssetBundlesFeatureCondition(
          {anyone, [failed](AssetBundlesError error, std::string reason) { failed(-int(error), reason, {}); }}))
    return;
  auto run = std::make_shared<Progress>(0, 0, std::move(progress), std::move(bundleFailed));
  Commit(PreloadNamed(std::move(listName), std::move(before), run, std::move(done), std::move(failed), parallel,
                      timeoutSec));
}
}  // namespace Brisklet
