#include "assetfw/bundles/bundle_loader.h"

#include <fmt/format.h>
#include <algorithm>
#include <filesystem>

#include "app/texts.h"
#include "assetfw/state.h"
#include "assets/loading_manager.h"
#include "engine/core/offered_scenes.h"

namespace Brisklet {
using Error = AssetBundleLoadError;

// ---- lists ----------------------------------------------------------------------------------------------------------
static bool IsEmpty(const AssetBundleInfo& info) {
  return info.size == 0 || info.assetNames.empty() || info.bundleName.empty();
}

bool AssetBundleLoader::AssetBundleListStorage::Update(AssetBundleList newList) {
  if (!OnBundleDownloadUrlRequired(newList.identity)) return false;
  const auto old = std::ranges::find(lists, newList.identity, &AssetBundleList::identity);
  if (old == lists.end())
    lists.push_back(std::move(newList));
  else
    *old = std::move(newList);

  auto oldSources = std::exchange(sources, {});
  for (const AssetBundleList& list : lists) {
    const auto base = OnBundleDownloadUrlRequired(list.identity);  // none: the manifest has dropped that list
    for (const AssetBundleInfo& info : list.assetBundles)
      sources[info.bundleName] = base ? Source{*base, list.identity} : oldSources[info.bundleName];
  }
  return true;
}

std::string AssetBundleLoader::UpdateAssetBundleList(AssetBundleList newList) {
  const std::string identity = newList.identity;
  if (!bundleListStorage_.Update(std::move(newList))) return NotInManifest(identity);
  entries_.clear();
  assetNamesAndAssetBundleNames_.clear();
  for (std::size_t l = 0; l < bundleListStorage_.lists.size(); ++l) {
    const AssetBundleList& list = bundleListStorage_.lists[l];
    for (std::size_t i = 0; i < list.assetBundles.size(); ++i) {
      const AssetBundleInfo& info = list.assetBundles[i];
      if (!IsEmpty(info)) entries_.try_emplace(info.bundleName, l, i);
      for (const std::string& asset : info.assetNames) assetNamesAndAssetBundleNames_[asset] = info.bundleName;
    }
  }
  bundlesWithAssets_.clear();
  for (const auto& [asset, bundle] : assetNamesAndAssetBundleNames_) bundlesWithAssets_.insert(bundle);
  return {};
}

const AssetBundleList* AssetBundleLoader::GetAssetBundleListByIdentity(const std::string& identity) const {
  for (const AssetBundleList& list : bundleListStorage_.lists)
    if (list.identity == identity) return &list;
  return nullptr;
}

std::string AssetBundleLoader::GetContainedAssetBundleName(const std::string& assetName) const {
  auto found = assetNamesAndAssetBundleNames_.find(assetName);
  return found == assetNamesAndAssetBundleNames_.end() ? "" : found->second;
}

std::string AssetBundleLoader::BundleNameOf(const std::string& assetName) {
  return LowerCase(assetName.substr(0, assetName.rfind('.')));
}

std::string AssetBundleLoader::GetBundleOfAssetNamed(const std::string& key) const {
  for (const auto& [asset, bundle] : assetNamesAndAssetBundleNames_)
    if (asset.size() >= key.size() && BundleNameOf(asset) == key) return bundle;
  return {};
}

const AssetBundleInfo& AssetBundleLoader::AssetBundleInfoFromBundleName(const std::string& bundleName) const {
  static const AssetBundleInfo empty;
  auto found = entries_.find(bundleName);
  return found == entries_.end() ? empty
                                 : bundleListStorage_.lists[found->second.first].assetBundles[found->second.second];
}

const AssetBundleInfo& AssetBundleLoader::AssetBundleInfoOfAsset(const std::string& assetName) const {
  return AssetBundleInfoFromBundleName(GetContainedAssetBundleName(assetName));
}

std::string AssetBundleLoader::AssetBundleListStorage::CurrentAssetBundleListInfos() const {
  std::string text;
  for (const AssetBundleList& list : lists)
    text += fmt::format("{}list:{} ver:{}", text.empty() ? "" : ", ", list.identity, list.version);
  return text;
}

std::vector<std::string> AssetBundleLoader::OnMemoryBundleNames() const {
  std::vector<std::string> names;
  for (const auto& held : onMemoryCache_) names.push_back(held.first);
  return names;
}

std::vector<std::string> AssetBundleLoader::OnMemoryAssetNames() const {
  std::vector<std::string> names;
  for (const auto& [asset, bundle] : assetNamesAndAssetBundleNames_)
    if (IsAssetBundleCachedOnMemory(bundle)) names.push_back(asset);
  std::ranges::sort(names);
  return names;
}

std::vector<std::string> AssetBundleLoader::GetWholeBundleNames() const {
  std::vector<std::string> names;
  for (const AssetBundleList& list : bundleListStorage_.lists)
    for (const AssetBundleInfo& info : list.assetBundles) names.push_back(info.bundleName);
  return names;
}

std::int64_t AssetBundleLoader::GetAssetBundlesWeight(const std::vector<std::string>& bundleNames) const {
  const std::set<std::string> wanted(bundleNames.begin(), bundleNames.end());
  constexpr std::int64_t kLargest = std::int64_t(1) << 40;  // a list may name any size
  std::int64_t weight = 0;
  for (const AssetBundleList& list : bundleListStorage_.lists)
    for (const AssetBundleInfo& info : list.assetBundles)
      if (wanted.contains(info.bundleName)) weight += std::clamp<std::int64_t>(info.size, 0, kLargest);
  return weight;
}

std::string AssetBundleLoader::GetAssetBundleDownloadUrl(const std::string& bundleName) const {
  auto found = bundleListStorage_.sources.find(bundleName);
  return found == bundleListStorage_.sources.end() ? "" : found->second.baseUrl + bundleName;
}

// Without the version of the list, which stands in the URL: a new list fetches again only the bundles that have
// changed.
std::string AssetBundleLoader::CacheAddress(const std::string& bundleName) const {
  auto found = bundleListStorage_.sources.find(bundleName);
  return (found == bundleListStorage_.sources.end() ? "" : found->second.identity) + "/" + bundleName;
}

bool AssetBundleLoader::IsAssetBundleCachedOnStorage(const std::string& bundleName) const {
  const AssetBundleInfo& info = AssetBundleInfoFromBundleName(bundleName);
  return !IsEmpty(info) && cache_.Holds(CacheAddress(bundleName), info.hash);
}

bool AssetBundleLoader::IsUpToDate(const std::string& bundleName, const std::string& hash) const {
  auto held = hashCache_.find(bundleName);
  return held != hashCache_.end() && held->second == hash && cache_.Holds(CacheAddress(bundleName), hash);
}

// ---- one bundle -----------------------------------------------------------------------------------------------------
TaskOf<AssetBundleLoader::Download> AssetBundleLoader::DownloadAssetBundle(std::string bundleName, double timeoutSec,
                                                                           double began) {
  const AssetBundleInfo& info = AssetBundleInfoFromBundleName(bundleName);
  const std::string url = GetAssetBundleDownloadUrl(bundleName);
  Download result{{}, {}, info.hash};
  LoadingManager::AddDownloadSize(info.size);
  LoadingManager::AddProgressMaxCount();
  BundleRequest request(cache_, url, CacheAddress(bundleName), info.hash, info.crc, HeaderFor(url));
  float arrived = 0;
  bool late = false;
  while (!request.Poll() && !late) {
    co_await NextFrame();
    const float now = request.Progress();
    if (std::exchange(arrived, now) != now && request.Error().empty()) heard_ = Clock::realTime;
    // A slow download goes on, and those that wait for their turn behind it; a silent server does not hold a screen.
    late = timeoutSec > 0 && !request.Answered() && Clock::realTime > std::max(began, heard_) + timeoutSec;
  }
  LoadingManager::AddProgressCurrentCount();

  if (request.NoSpace()) {
    result.failure = Failure{Error::DownloadFailed, "caching failed.", {}};
    co_return result;
  }
  constexpr int CODE_CRC_MISMATCHED = 399;
  int code = request.Status();
  std::string reason;
  Pairs header = request.Headers();
  if (late) {
    code = BackyardSettings::HTTP_TIMEOUT_CODE;
    reason = "timeout to download bundle:" + bundleName;
    header.clear();
  } else if (code == 0) {
    reason = request.Error();
  } else if (code < 200 || code > 299) {
    reason = "failed to load assetBundle. downloaded bundle:" + bundleName + " was not downloaded.";
  } else if (!(result.bundle = request.Take())) {
    code = CODE_CRC_MISMATCHED;
    reason = "failed to load assetBundle. downloaded bundle:" + bundleName + ", requested crc was not matched.";
  }
  const Verdict verdict = co_await Judge(AssetBundlesSettings::ASSETBUNDLES_DOWNLOAD_PREFIX + NewId(),
                                         {code, std::move(reason), std::move(header), {}});
  if (verdict.good) co_return result;
  result.bundle = {};
  if (verdict.status == CODE_CRC_MISMATCHED)
    result.failure = Failure{Error::CrcMismatched, verdict.reason, verdict.flags};
  else
    result.failure =
        Failure{Error::DownloadFailed,
                fmt::format("failed to download AssetBundle. code:{} reason:{}", verdict.status, verdict.reason),
                verdict.flags};
  co_return result;
}

TaskOf<AssetBundleLoader::Outcome> AssetBundleLoader::WaitForOthers(std::string bundleName, std::string hash) {
  std::shared_ptr<Outcome> other;
  for (auto loading = loadingAssetBundleNames_.find(bundleName); loading != loadingAssetBundleNames_.end();
       loading = loadingAssetBundleNames_.find(bundleName)) {
    other = loading->second;
    co_await NextFrame();
  }
  if (!other) co_return Outcome();
  if (*other) co_return *other;  // not "caching failed.": the player would be told that the device is full
  if (!cache_.Holds(CacheAddress(bundleName), hash)) co_return Failure{Error::DownloadFailed, "caching failed.", {}};
  co_return Outcome();
}

static AssetBundleLoader::Failure NotInList(const std::string& bundleName) {
  return {Error::NoAssetBundleFoundInList, "no assetBundle found:" + bundleName + " in list.", {}};
}

TaskOf<AssetBundleLoader::Outcome> AssetBundleLoader::LoadAssetBundleOnMemory(std::string bundleName,
                                                                              std::shared_ptr<Tree> tree,
                                                                              bool isDependency) {
  const AssetBundleInfo& info = AssetBundleInfoFromBundleName(bundleName);
  if (IsEmpty(info)) co_return NotInList(bundleName);
  const std::string hash = info.hash;  // the list may be another one after the first wait

  auto errors = std::make_shared<std::vector<DependentBundleError>>();
  std::vector<Stepper> dependencies;
  for (const std::string& name : info.dependsBundleNames) {
    if (std::find(tree->started.begin(), tree->started.end(), name) != tree->started.end() ||
        IsEmpty(AssetBundleInfoFromBundleName(name)))
      continue;
    dependencies.emplace_back(HoldDependency(name, tree, errors));
    tree->started.push_back(name);
  }
  while (!dependencies.empty()) {  // all at once, in the steps of this load
    std::erase_if(dependencies, [](Stepper& one) { return !one.Step(); });
    if (!dependencies.empty()) co_await NextFrame();
  }

  if (Outcome failure = co_await WaitForOthers(bundleName, hash)) co_return failure;
  // A dependency in memory is in use already: it stays, even when there is a newer one.
  if (IsAssetBundleCachedOnMemory(bundleName) && !isDependency && !IsUpToDate(bundleName, hash))
    UnloadOnMemoryAssetBundle(bundleName);
  if (!IsAssetBundleCachedOnMemory(bundleName))
    if (Outcome failure = co_await DownloadAssetThenCacheAndLoadToMemory(bundleName, tree)) co_return failure;
  tree->used.push_back(onMemoryCache_[bundleName]);
  if (!errors->empty()) co_return Failure{Error::FailedToLoadDependentBundles, DependencyText(*errors), {}};
  co_return Outcome();
}

TaskOf<AssetBundleLoader::Outcome> AssetBundleLoader::DownloadAssetThenCacheAndLoadToMemory(
    std::string bundleName, std::shared_ptr<Tree> tree) {
  const auto outcome = loadingAssetBundleNames_[bundleName] = std::make_shared<Outcome>();
  Finally loaded([this, &bundleName] { loadingAssetBundleNames_.erase(bundleName); });
  const Download download = co_await DownloadAssetBundle(bundleName, tree->timeoutSec, tree->began);
  *outcome = download.failure;
  if (download.failure) co_return download.failure;
  onMemoryCache_[bundleName] = download.bundle;
  hashCache_[bundleName] = download.hash;  // a new list may have come while this one waited
  co_return Outcome();
}

Task AssetBundleLoader::HoldDependency(std::string bundleName, std::shared_ptr<Tree> tree,
                                       std::shared_ptr<std::vector<DependentBundleError>> errors) {
  if (Outcome failure = co_await LoadAssetBundleOnMemory(bundleName, tree, true))
    errors->push_back({bundleName, *failure});
}

std::string AssetBundleLoader::DependencyText(const std::vector<DependentBundleError>& errors) {
  std::string text = "failed to load/download dependent bundle:";
  auto flag = [](bool on) { return on ? "True" : "False"; };
  for (const auto& [bundleName, failure] : errors)
    text += fmt::format("bundleName:{} error:{} reason:{} briskletStatus:  inMaintenance:{}  isAuthFailed:{}",
                        bundleName, ToText(failure.error), failure.reason, flag(failure.status.inMaintenance),
                        flag(failure.status.isAuthFailed));
  return text;
}

TaskOf<AssetBundleLoader::Outcome> AssetBundleLoader::LoadAssetBundleThenNotUse(std::string bundleName,
                                                                                bool considerDependencies) {
  if (considerDependencies) return CacheWithDependencies(std::move(bundleName), std::make_shared<Tree>());
  return CacheBundle(std::move(bundleName));
}

TaskOf<AssetBundleLoader::Outcome> AssetBundleLoader::CacheWithDependencies(std::string bundleName,
                                                                            std::shared_ptr<Tree> tree) {
  tree->started.push_back(bundleName);
  std::vector<DependentBundleError> errors;
  const auto dependencies = AssetBundleInfoFromBundleName(bundleName).dependsBundleNames;
  for (const std::string& name : dependencies) {
    if (std::ranges::count(tree->started, name) > 0 || IsEmpty(AssetBundleInfoFromBundleName(name))) continue;
    if (Outcome failure = co_await CacheWithDependencies(name, tree)) errors.push_back({name, *failure});
  }
  if (Outcome failure = co_await CacheBundle(bundleName)) co_return failure;
  if (!errors.empty()) co_return Failure{Error::FailedToLoadDependentBundles, DependencyText(errors), {}};
  co_return Outcome();
}

TaskOf<AssetBundleLoader::Outcome> AssetBundleLoader::CacheBundle(std::string bundleName) {
  if (IsEmpty(AssetBundleInfoFromBundleName(bundleName))) co_return NotInList(bundleName);
  const std::string hash = AssetBundleInfoFromBundleName(bundleName).hash;
  if (Outcome failure = co_await WaitForOthers(bundleName, hash)) co_return failure;
  if (IsAssetBundleCachedOnMemory(bundleName)) {
    if (IsUpToDate(bundleName, hash)) co_return Outcome();
    UnloadOnMemoryAssetBundle(bundleName);
  }
  const auto outcome = loadingAssetBundleNames_[bundleName] = std::make_shared<Outcome>();
  Finally loaded([this, &bundleName] { loadingAssetBundleNames_.erase(bundleName); });
  *outcome = (co_await DownloadAssetBundle(bundleName, AssetBundlesSettings::PRELOAD_TIMEOUT_SEC)).failure;
  co_return *outcome;
}

// ---- assets ---------------------------------------------------------------------------------------------------------
TaskOf<AssetBundleLoader::Outcome> AssetBundleLoader::HoldBundleOf(std::string assetName, std::shared_ptr<Tree> tree,
                                                                   double timeoutSec) {
  if (!IsAssetExists(assetName)) co_return Failure{Error::NotContained, NotContainedText(assetName), {}};
  tree->timeoutSec = timeoutSec;
  co_return co_await LoadAssetBundleOnMemory(GetContainedAssetBundleName(assetName), tree, false);
}

Task AssetBundleLoader::LoadScene(std::string assetName, LoadMode mode, Callback<void(std::string)> loadSucceeded,
                                  LoadFailed loadFailed, bool async, double timeoutSec) {
  const std::string bundleName = GetContainedAssetBundleName(assetName);
  const auto tree = std::make_shared<Tree>();
  if (Outcome failure = co_await HoldBundleOf(assetName, tree, timeoutSec)) {
    loadFailed(assetName, failure->error, failure->reason, failure->status);
    co_return;
  }
  auto markup = onMemoryCache_[bundleName]->Bytes(assetName);
  if (!markup) {
    loadFailed(assetName, Error::NullAssetFound, "scene:" + assetName + " is not in bundleName:" + bundleName, {});
    co_return;
  }
  const std::string scene = std::filesystem::path(assetName).stem();
  Scenes::Offer(scene, std::move(*markup));
  const TaskHandle loading = Scenes::Load(scene, mode);
  while (async && loading.Running()) co_await NextFrame();
  loadSucceeded(assetName);
}

Task AssetBundleLoader::LoadAsset(std::string assetName, AssetType type,
                                  Callback<void(std::string, Ref<Asset>)> loadSucceeded, LoadFailed loadFailed,
                                  double timeoutSec) {
  const std::string bundleName = GetContainedAssetBundleName(assetName);
  const auto tree = std::make_shared<Tree>();
  Outcome failure = co_await HoldBundleOf(assetName, tree, timeoutSec);
  // A record only names its parts: whoever uses a missing one learns of it then, and nobody else has to do without.
  if (failure && failure->error == Error::FailedToLoadDependentBundles && assetName.ends_with(".asset")) {
    Log::Error(assetName + ": " + failure->reason);
    failure.reset();
  }
  if (failure) {
    loadFailed(assetName, failure->error, failure->reason, failure->status);
    co_return;
  }
  const Ref<Asset> asset = onMemoryCache_[bundleName]->LoadAny(assetName);
  if (asset && type.fits(*asset)) {
    loadSucceeded(assetName, asset);
    co_return;
  }
  loadFailed(assetName, Error::NullAssetFound,
             "loaded assetName:" + assetName + " type:" + type.name +
                 " is null. maybe type does not matched. from bundleName:" + bundleName +
                 ". please check asset type and that bundle contains this asset.",
             {});
}

// ---- release --------------------------------------------------------------------------------------------------------
void AssetBundleLoader::UnloadOnMemoryAssetBundles(const std::set<std::string>& ignoreList) {
  std::erase_if(onMemoryCache_, [&](const auto& held) { return !ignoreList.contains(held.first); });
}

bool AssetBundleLoader::CleanCachedAssetBundles() {
  onMemoryCache_.clear();
  return cache_.Clear();
}
}  // namespace Brisklet
