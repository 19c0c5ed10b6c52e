#pragma once
#include <memory>
#include <set>
#include <unordered_map>

#include "assetfw/http_connection.h"

namespace Brisklet {
// Turns the names of bundles and assets into bundles in memory. It fetches what the cache lacks, checks it, loads first
// what a bundle depends on, and never loads the same bundle twice at once.
class AssetBundleLoader : public Downloader {
 public:
  // Where the bundles of the list of that identity lie; none: it is not in the manifest.
  using UrlOfList = Callback<std::optional<std::string>(const std::string& identity)>;

  explicit AssetBundleLoader(UrlOfList onBundleDownloadUrlRequired, Downloader hooks = Downloader())
      : Downloader(std::move(hooks)), bundleListStorage_{std::move(onBundleDownloadUrlRequired)} {}

  // The lists in use, and where each bundle comes from.
  struct AssetBundleListStorage {
    struct Source {
      std::string baseUrl, identity;
    };

    UrlOfList OnBundleDownloadUrlRequired;
    std::vector<AssetBundleList> lists = {};               // in the order in which their identities came first
    std::unordered_map<std::string, Source> sources = {};  // by bundle name

    // Adds it, or replaces the one of its identity. False, and nothing has changed: nobody knows where its bundles lie.
    bool Update(AssetBundleList newList);

    // For developers: "list:main_assets ver:1.0.0, …".
    std::string CurrentAssetBundleListInfos() const;
  };

  const AssetBundleListStorage& bundleListStorage() const { return bundleListStorage_; }

  struct Failure {
    AssetBundleLoadError error = AssetBundleLoadError::Undefined;
    std::string reason;
    BriskletStatus status;
  };

  // None: it went well.
  using Outcome = std::optional<Failure>;

  // What is wrong with it; "" when it is in use now.
  std::string UpdateAssetBundleList(AssetBundleList newList);

  const AssetBundleList* GetAssetBundleListByIdentity(const std::string& identity) const;

  bool IsAssetExists(const std::string& assetName) const { return assetNamesAndAssetBundleNames_.contains(assetName); }

  bool IsBundleExists(const std::string& bundleName) const { return bundlesWithAssets_.contains(bundleName); }

  std::string GetContainedAssetBundleName(const std::string& assetName) const;

  // A bundle of one asset is called like it: lower case, no extension.
  static std::string BundleNameOf(const std::string& assetName);

  // "assets/…/ef_transform_fire": also when its bundle has another name.
  std::string GetBundleOfAssetNamed(const std::string& key) const;

  // An empty one when no list has it.
  const AssetBundleInfo& AssetBundleInfoFromBundleName(const std::string& bundleName) const;

  // Of the bundle that holds the asset.
  const AssetBundleInfo& AssetBundleInfoOfAsset(const std::string& assetName) const;

  std::vector<std::string> OnMemoryBundleNames() const;
  std::vector<std::string> OnMemoryAssetNames() const;
  std::vector<std::string> GetWholeBundleNames() const;
  std::int64_t GetAssetBundlesWeight(const std::vector<std::string>& bundleNames) const;
  std::string GetAssetBundleDownloadUrl(const std::string& bundleName) const;

  bool IsAssetBundleCachedOnMemory(const std::string& bundleName) const { return onMemoryCache_.contains(bundleName); }

  bool IsAssetBundleCachedOnStorage(const std::string& bundleName) const;

  Task LoadAsset(std::string assetName, AssetType type, Callback<void(std::string, Ref<Asset>)> loadSucceeded,
                 LoadFailed loadFailed, double timeoutSec);

  // The asset is the markup of a scene, which is named like its file. async: `loadSucceeded` waits until it is loaded.
  Task LoadScene(std::string assetName, LoadMode mode, Callback<void(std::string)> loadSucceeded, LoadFailed loadFailed,
                 bool async, double timeoutSec);

  // Into the cache only; with considerDependencies also what it depends on.
  TaskOf<Outcome> LoadAssetBundleThenNotUse(std::string bundleName, bool considerDependencies = false);

  void UnloadOnMemoryAssetBundles(const std::set<std::string>& ignoreList);

  // And all that was loaded from it.
  void UnloadOnMemoryAssetBundle(const std::string& bundleName) { onMemoryCache_.erase(bundleName); }

  // The whole bundle that holds it.
  void UnloadOnMemoryAsset(const std::string& assetName) {
    UnloadOnMemoryAssetBundle(GetContainedAssetBundleName(assetName));
  }

  bool CleanCachedAssetBundles();

 private:
  // One load with all that it depends on.
  struct Tree {
    double began = Clock::realTime;
    double timeoutSec = 0;             // how long the server may be silent; 0: for ever
    std::vector<std::string> started;  // dependencies
    std::vector<Shared<Bundle>> used;  // stay until the asset is there, though a scene start releases them meanwhile
  };

  struct DependentBundleError {
    std::string bundleName;
    Failure failure;
  };

  struct Download {
    Outcome failure;
    Shared<Bundle> bundle;
    std::string hash;
  };

  static std::string DependencyText(const std::vector<DependentBundleError>&);
  std::string CacheAddress(const std::string& bundleName) const;

  // The one in memory.
  bool IsUpToDate(const std::string& bundleName, const std::string& hash) const;

  TaskOf<Outcome> LoadAssetBundleOnMemory(std::string bundleName, std::shared_ptr<Tree> tree, bool isDependency);
  Task HoldDependency(std::string bundleName, std::shared_ptr<Tree> tree,
                      std::shared_ptr<std::vector<DependentBundleError>> errors);
  TaskOf<Outcome> HoldBundleOf(std::string assetName, std::shared_ptr<Tree> tree, double timeoutSec);
  TaskOf<Outcome> DownloadAssetThenCacheAndLoadToMemory(std::string bundleName, std::shared_ptr<Tree> tree);
  TaskOf<Outcome> CacheBundle(std::string bundleName);
  TaskOf<Outcome> CacheWithDependencies(std::string bundleName, std::shared_ptr<Tree> tree);
  TaskOf<Outcome> WaitForOthers(std::string bundleName, std::string hash);

  // The server may be silent for that long since `began`, when the load began of which this is a part.
  TaskOf<Download> DownloadAssetBundle(std::string bundleName, double timeoutSec, double began = Clock::realTime);

  AssetBundleListStorage bundleListStorage_;
  std::unordered_map<std::string, std::string> assetNamesAndAssetBundleNames_;
  std::set<std::string> bundlesWithAssets_;

  // Bundle name: its first entry that is not empty.
  std::unordered_map<std::string, std::pair<std::size_t, std::size_t>> entries_;

  std::map<std::string, Shared<Bundle>> onMemoryCache_;
  std::unordered_map<std::string, std::string> hashCache_;  // with which hash each bundle came into memory

  // Who waits for one of them learns what became of it.
  std::map<std::string, std::shared_ptr<Outcome>> loadingAssetBundleNames_;

  double heard_ = 0;  // Clock::realTime when something of any bundle has come last

  BundleCache cache_{"bundles"};
};
}  // namespace Brisklet
