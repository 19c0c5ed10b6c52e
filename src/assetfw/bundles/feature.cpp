// The gate before every asset operation, the acceptance of lists, and the operations on what is cached or in memory.
#include <fmt/format.h>

#include "assetfw/state.h"

namespace Brisklet {
constexpr const char* notReady = "Brisklet not ready.";

// Lists that an earlier run has stored are not taken by themselves: the title decides whether they are still good.
void InitializeAssetBundleFeature() {
  Instance()->assetBundleListDownloader = std::make_unique<AssetBundleListDownloader>(
      Downloader::OfFacade(&Hooks::assetBundleListGetRequestHeaderDelegate));
  Instance()->assetBundleFeatState = AssetBundlesFeatureState::None;
}

AssetBundlesFeatureState GetBriskletState() {
  return Instance() ? Instance()->assetBundleFeatState : AssetBundlesFeatureState::None;
}

bool AssetBundle_IsAssetBundleFeatureReady() { return GetBriskletState() == AssetBundlesFeatureState::Ready; }

static Task FailEnumerationEmitter(Callback<void()> failAct) { co_return failAct(); }

bool CheckAssetBundlesFeatureCondition(AssetBundlesFailed failed) {
  if (!Instance()) {
    failed(AssetBundlesError::BriskletNotReady, notReady);
    return false;
  }
  if (GetBriskletState() == AssetBundlesFeatureState::Ready) return true;
  const auto refuse = [failed, loading = GetBriskletState() == AssetBundlesFeatureState::ListDownoading] {
    if (loading) return failed(AssetBundlesError::ListLoading, "AssetBundleList is loading. please wait end.");
    failed(AssetBundlesError::NeedToDownloadAssetBundleList,
           "need to download AssetBundleList first. use AssetBundle_DownloadAssetBundleListIfNeed().");
  };
  Commit(FailEnumerationEmitter({anyone, refuse}));
  return false;
}

// ---- accepting lists ------------------------------------------------------------------------------------------------
std::string ReadyLoaderAndPreloader(const AssetBundleList& list) {
  State& state = *Instance();
  if (!state.assetBundleLoader) {
    state.assetBundleLoader =
        std::make_unique<AssetBundleLoader>(AssetBundleLoader::UrlOfList{anyone, &OnAssetBundleDownloadUrlRequired},
                                            Downloader::OfFacade(&Hooks::assetBundleGetRequestHeaderDelegate));
    state.assetBundlePreloader = std::make_unique<AssetBundlePreloader>(
        Downloader::OfFacade(&Hooks::assetBundlePreloadListGetRequestHeaderDelegate));
  }
  return state.assetBundleLoader->UpdateAssetBundleList(list);
}

static std::string NotStored(const AssetBundleList& list) {
  return "failed to store assetBundleList info to device. downloaded list identity:" + list.identity;
}

namespace {
// Lists that are fetched together.
struct ListRun {
  std::size_t left;
  bool hasFailed = false;
  Callback<void()> done;
  ListFailed failed;

  void Fail(AssetBundlesFeatureState state, ListDownloadError error, std::string reason, BriskletStatus status) {
    if (std::exchange(hasFailed, true)) return;
    Instance()->assetBundleFeatState = state;
    failed(error, std::move(reason), status);
  }
};
}  // namespace

static Task FetchList(std::string url, double timeout, std::shared_ptr<ListRun> run) {
  auto reply = co_await Instance()->assetBundleListDownloader->DownloadAssetBundleList(url, timeout);
  if (!reply.good) {
    run->Fail(AssetBundlesFeatureState::None, ListDownloadError::FailedToDownload,
              fmt::format("code:{} reason:{} url:{}", reply.status, reply.reason, url), reply.flags);
    co_return;
  }
  if (!StoreAssetBundleListToStorage(reply.list)) {
    run->Fail(AssetBundlesFeatureState::None, ListDownloadError::FailedToStoreDownloadedAssetBundleList,
              NotStored(reply.list), {});
    co_return;
  }
  if (std::string wrong = ReadyLoaderAndPreloader(reply.list); !wrong.empty()) {
    run->Fail(AssetBundlesFeatureState::Ready, ListDownloadError::NotCointainedInRuntimeManifestOrOther, wrong, {});
    co_return;
  }
  if (--run->left > 0 || run->hasFailed) co_return;
  Instance()->assetBundleFeatState = AssetBundlesFeatureState::Ready;
  run->done();
}

static void FetchLists(std::vector<std::string> urls, Callback<void()> done, ListFailed failed, double timeout) {
  Instance()->assetBundleFeatState =
      urls.empty() ? AssetBundlesFeatureState::Ready : AssetBundlesFeatureState::ListDownoading;
  if (urls.empty()) return done();
  auto run = std::make_shared<ListRun>(urls.size(), false, std::move(done), std::move(failed));
  for (std::string& url : urls) Commit(FetchList(std::move(url), timeout, run));
}

static Callback<void()> Downloaded(ListDone done) {
  return {anyone, [done] { done(ListDownloadResult::ListDownloaded); }};
}

void AssetBundle_DownloadAssetBundleListsIfNeed(ListDone done, ListFailed failed, double timeout) {
  if (!Instance()) return failed(ListDownloadError::BriskletNotReady, notReady, {});
  switch (GetBriskletState()) {
    case AssetBundlesFeatureState::None:
      return FetchLists(OnAssetBundleListUrlsRequired(), Downloaded(done), std::move(failed), timeout);
    case AssetBundlesFeatureState::ListDownoading:
      return failed(ListDownloadError::AlreadyDownloading, "already downloading.", {});
    case AssetBundlesFeatureState::Ready: return done(ListDownloadResult::AlreadyDownloaded);
  }
}

void AssetBundle_DownloadAssetBundleListFromUrlManually(std::string url, ListDone done, ListFailed failed,
                                                        double timeout) {
  if (!Instance()) return failed(ListDownloadError::BriskletNotReady, notReady, {});
  if (GetBriskletState() == AssetBundlesFeatureState::ListDownoading)
    return failed(ListDownloadError::AlreadyDownloading,
                  "already downloading another AssetBundleList. please wait finish downloading.", {});
  FetchLists({std::move(url)}, Downloaded(done), std::move(failed), timeout);
}

void SetAssetBundleNewList(AssetBundleList newList, ListDone done, ListFailed failed) {
  if (!Instance()) return failed(ListDownloadError::BriskletNotReady, notReady, {});
  if (!StoreAssetBundleListToStorage(newList))
    return failed(ListDownloadError::FailedToStoreDownloadedAssetBundleList, NotStored(newList), {});
  const std::string wrong = ReadyLoaderAndPreloader(newList);
  Instance()->assetBundleFeatState = AssetBundlesFeatureState::Ready;
  if (wrong.empty())
    done(ListDownloadResult::ListDownloaded);
  else
    failed(ListDownloadError::NotCointainedInRuntimeManifestOrOther, wrong, {});
}

void AssetBundle_DiscardAssetBundleList(Callback<void()> onDiscarded, AssetBundlesFailed onDiscardFailed) {
  if (!CheckAssetBundlesFeatureCondition(onDiscardFailed)) return;
  if (!DeleteAssetBundleListsFromStorage())
    return onDiscardFailed(AssetBundlesError::FailedToDiscardList, "failed to discard list data.");
  GetAppManifestStore().RestoreDefault();
  Instance()->assetBundleFeatState = AssetBundlesFeatureState::None;
  onDiscarded();
}

// ---- loads ----------------------------------------------------------------------------------------------------------
static AssetBundleLoadError MeaningFor(AssetBundlesError error) {
  if (error == AssetBundlesError::BriskletNotReady) return AssetBundleLoadError::DownloadFailed;
  if (error == AssetBundlesError::FailedToDiscardList) return AssetBundleLoadError::Undefined;
  return AssetBundleLoadError::AssetBundleListIsNotReady;
}

// Whether a load may begin; else `failed` hears why not.
static bool MayLoad(const std::string& path, LoadFailed failed) {
  auto refuse = [path, failed](AssetBundlesError error, std::string reason) {
    failed(path, MeaningFor(error), fmt::format("code:{} reason:{}", ToText(error), reason), {});
  };
  return CheckAssetBundlesFeatureCondition({anyone, refuse});
}

std::string NotContainedText(const std::string& assetName) {
  return "searching asset name:" + assetName + " is not contained by any AssetBundles in all AssetBundleList.";
}

void LoadAny(std::string path, Callback<void(std::string, Ref<Asset>)> done, LoadFailed failed, AssetType type) {
  if (!MayLoad(path, failed)) return;
  Commit(Instance()->assetBundleLoader->LoadAsset(std::move(path), type, std::move(done), std::move(failed),
                                                  AssetBundlesSettings::PRELOAD_TIMEOUT_SEC));
}

void AssetBundle_LoadScene(std::string assetName, LoadMode mode, Callback<void(std::string)> loadSucceeded,
                           LoadFailed loadFailed, bool async) {
  if (!MayLoad(assetName, loadFailed)) return;
  Commit(Instance()->assetBundleLoader->LoadScene(std::move(assetName), mode, std::move(loadSucceeded),
                                                  std::move(loadFailed), async, 0));
}

// ---- questions ------------------------------------------------------------------------------------------------------
bool AssetBundle_IsAssetExist(const std::string& assetName) {
  return CheckAssetBundlesFeatureCondition() && Instance()->assetBundleLoader->IsAssetExists(assetName);
}

bool AssetBundle_IsAssetBundleExist(const std::string& bundleName) {
  return CheckAssetBundlesFeatureCondition() && Instance()->assetBundleLoader->IsBundleExists(bundleName);
}

std::int64_t AssetBundle_GetAssetBundlesWeight(const BundleNames& bundles) {
  return CheckAssetBundlesFeatureCondition() ? Instance()->assetBundleLoader->GetAssetBundlesWeight(bundles) : 0;
}

static Task TellBundleNames(bool cached, Callback<void(BundleNames)> onBundleNamesReady) {
  BundleNames names = Instance()->assetBundleLoader->GetWholeBundleNames();
  std::erase_if(names, [&](const std::string& name) {
    return Instance()->assetBundleLoader->IsAssetBundleCachedOnStorage(name) != cached;
  });
  onBundleNamesReady(std::move(names));
  co_return;
}

void AssetBundle_CachedBundleNames(Callback<void(BundleNames)> onBundleNamesReady, AssetBundlesFailed onError) {
  if (CheckAssetBundlesFeatureCondition(std::move(onError)))
    Commit(TellBundleNames(true, std::move(onBundleNamesReady)));
}

void AssetBundle_NotCachedBundleNames(Callback<void(BundleNames)> onBundleNamesReady, AssetBundlesFailed onError) {
  if (CheckAssetBundlesFeatureCondition(std::move(onError)))
    Commit(TellBundleNames(false, std::move(onBundleNamesReady)));
}

// ---- release --------------------------------------------------------------------------------------------------------
bool AssetBundle_UnloadOnMemoryAssetBundles() {
  if (!CheckAssetBundlesFeatureCondition()) return false;
  Instance()->assetBundleLoader->UnloadOnMemoryAssetBundles(Instance()->igoreUnloadList);
  ClearAllIgnoreUnloadAssetBundle();
  return true;
}

void AssetBundle_UnloadOnMemoryAssetBundle(const std::string& bundle) {
  if (CheckAssetBundlesFeatureCondition()) Instance()->assetBundleLoader->UnloadOnMemoryAssetBundle(bundle);
}

void AssetBundle_UnloadOnMemoryAsset(const std::string& path) {
  if (CheckAssetBundlesFeatureCondition()) Instance()->assetBundleLoader->UnloadOnMemoryAsset(path);
}

void AssetBundle_IgnoreUnloadOnMemeoryAssetBundle(const std::string& name) {
  if (!Instance() || !Instance()->assetBundleLoader) return;
  const AssetBundleLoader& loader = *Instance()->assetBundleLoader;
  const std::string key = AssetBundleLoader::BundleNameOf(name);
  const std::string bundleOfAsset = loader.GetContainedAssetBundleName(name);
  std::vector<std::string> toKeep{key, bundleOfAsset.empty() ? loader.GetBundleOfAssetNamed(key) : bundleOfAsset};
  while (!toKeep.empty()) {
    const std::string bundle = std::move(toKeep.back());
    toKeep.pop_back();
    if (bundle.empty() || !Instance()->igoreUnloadList.insert(bundle).second) continue;
    const auto& depends = loader.AssetBundleInfoFromBundleName(bundle).dependsBundleNames;
    toKeep.insert(toKeep.end(), depends.begin(), depends.end());
  }
}

void ClearAllIgnoreUnloadAssetBundle() {
  if (Instance()) Instance()->igoreUnloadList.clear();
}

bool AssetBundle_DeleteAllStorageCache() {
  return CheckAssetBundlesFeatureCondition() && Instance()->assetBundleLoader->CleanCachedAssetBundles();
}

void AssetBundle_FactoryReset(Callback<void()> succeeded, Callback<void(FactoryResetError, std::string)> failed) {
  if (!AssetBundle_UnloadOnMemoryAssetBundles())
    return failed(FactoryResetError::UnloadAssetBundles_Failed, "failed to unload AssetBundles on memory.");
  if (!AssetBundle_DeleteAllStorageCache())
    return failed(FactoryResetError::DeleteAllStorageCache_Failed, "failed to delete cached AssetBundles.");
  const AssetBundlesFailed kept{anyone, [failed](AssetBundlesError, std::string) {
    failed(FactoryResetError::DiscardAssetBundleList_Failed, "failed to delete AssetBundleList.");
  }};
  AssetBundle_DiscardAssetBundleList(std::move(succeeded), kept);
}
}  // namespace Brisklet
