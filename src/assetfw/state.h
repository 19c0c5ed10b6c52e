#pragma once
// What the parts of the framework share. For src/assetfw only.
#include <memory>
#include <set>

#include "assetfw/auth/auth_router.h"
#include "assetfw/bundles/bundle_loader.h"
#include "assetfw/bundles/list_downloader.h"
#include "assetfw/bundles/preloader.h"
#include "assetfw/facade.h"
#include "assetfw/manifest/manifest_store.h"
#include "assetfw/persistence/url_cache.h"

namespace Brisklet {
struct State {
  explicit State(const std::string& basePath);
  Ref<BriskletMainthreadDispatcher> mainthreadDispatcher;
  FilePersistence filePersistence;
  Hooks hooks = Hooks::Defaults();
  std::unique_ptr<AppManifestStore> appManifestStore;  // made by the boot, or by the first who needs it
  std::unique_ptr<AuthRouter> authRouter;
  URLCache urlCache{filePersistence};
  AssetBundlesFeatureState assetBundleFeatState = AssetBundlesFeatureState::None;
  NewListDownloaderState newListDownloaderState = NewListDownloaderState::Ready;
  std::unique_ptr<AssetBundleListDownloader> assetBundleListDownloader;
  std::unique_ptr<AssetBundleLoader> assetBundleLoader;        // from the first accepted list on
  std::unique_ptr<AssetBundlePreloader> assetBundlePreloader;  // likewise
  std::set<std::string> igoreUnloadList;                       // bundles that the next release of all spares
};

// Null before EntryPoint.
State* Instance();

// Starts the framework if nobody has.
State& Started();

AppManifestStore& GetAppManifestStore();

// Why an asset of that name cannot be had.
std::string NotContainedText(const std::string& assetName);

void InitializeAssetBundleFeature();

// Gives the loader a list; returns what is wrong with it.
std::string ReadyLoaderAndPreloader(const AssetBundleList& list);

void Authenticate(bool isFirstBoot);
}  // namespace Brisklet
