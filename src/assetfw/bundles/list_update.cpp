// A reply of the asset server can tell that a list has a newer version. The new list then replaces the old one while
// the game goes on; bundles that have changed are fetched at their next load.
#include <algorithm>

#include "assetfw/state.h"

namespace Brisklet {
CurrentUsingBundleCondition GetCurrentAssetBundleUsingCondition(const AssetBundleList& newList) {
  const AssetBundleLoader& loader = *Instance()->assetBundleLoader;
  const AssetBundleList* current = loader.GetAssetBundleListByIdentity(newList.identity);
  if (!current) return CurrentUsingBundleCondition::NoUsingAssetsChanged;
  if (current->version == newList.version) return CurrentUsingBundleCondition::AlreadyUpdated;
  std::map<std::string_view, std::uint32_t> sums;
  for (const AssetBundleInfo& info : current->assetBundles) sums[info.bundleName] = info.crc;
  for (const AssetBundleInfo& info : newList.assetBundles) {
    auto old = sums.find(info.bundleName);
    if (old != sums.end() && old->second != info.crc && loader.IsAssetBundleCachedOnMemory(info.bundleName))
      return CurrentUsingBundleCondition::UsingAssetsAreChanged;
  }
  return CurrentUsingBundleCondition::NoUsingAssetsChanged;
}

static Task OnUpdatingListReceived(AssetBundleList newList) {
  auto proceed = std::make_shared<std::optional<bool>>();
  GetHooks().ShouldUpdateToNewAssetBundleList(GetCurrentAssetBundleUsingCondition(newList),
                                              {anyone, [proceed] { *proceed = true; }},
                                              {anyone, [proceed] { *proceed = false; }});
  while (!*proceed) co_await NextFrame();
  if (!**proceed) co_return;
  if (!StoreAssetBundleListToStorage(newList)) {
    co_await GetHooks().OnNewAssetBundleListStoreFailed(
        "failed to store assetBundleList info to device. downloaded list identity:" + newList.identity);
    co_return;
  }
  if (std::string wrong = ReadyLoaderAndPreloader(newList); !wrong.empty()) {
    Log::Error(wrong);
    co_return;
  }
  Answer<> ready;
  GetHooks().OnAssetBundleListUpdated(GetCurrentAssetBundleUsingCondition(newList), ready);
  co_await ready;
}

static Task CustomEndCor(std::string url) {
  auto reply = co_await Instance()->assetBundleListDownloader->DownloadAssetBundleList(
      url, AssetBundlesSettings::PRELOAD_TIMEOUT_SEC);
  if (reply.good) co_await OnUpdatingListReceived(std::move(reply.list));
}

static Task RunAllUpdateCoroutine(std::vector<std::string> urls) {
  auto& state = Instance()->newListDownloaderState;
  if (state == NewListDownloaderState::Downloading) co_return;  // one at a time; the next reply tells it again
  state = NewListDownloaderState::Downloading;
  Finally ended([&state] { state = NewListDownloaderState::Ready; });
  std::vector<Stepper> updates;
  for (std::string& url : urls) updates.emplace_back(CustomEndCor(std::move(url)));
  while (!updates.empty()) {
    std::erase_if(updates, [](Stepper& one) { return !one.Step(); });
    if (!updates.empty()) co_await NextFrame();
  }
}

void DownloadNewAssetBundleList(std::vector<std::string> urls) {
  // The reply that brings the new list may tell of it once more: without this test it would be fetched again and again.
  if (Instance()->newListDownloaderState == NewListDownloaderState::Downloading) return;
  if (!urls.empty()) Commit(RunAllUpdateCoroutine(std::move(urls)));
}
}  // namespace Brisklet
