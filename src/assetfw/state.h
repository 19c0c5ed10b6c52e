#pragma once
// What the parts of the framework share. For src/assetfw only.
#include <memory>
#include <set>

#include "assetfw/auth/auth_router.h"
#include "assetfw/bundles/bundle_loader.h"
#include "assetfw/facade.h"
#include "assetfw/manifest/manifest_store.h"
#include "assetfw/persistence/url_cache.h"
#include "assetfw/settings.h"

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
  std::unique_ptr<AssetBundleLoader> assetBundleLoader;  // from the first accepted list on
  std::set<std::string> igoreUnloadList;                 // bundles that the next release of all spares
};

// Null before EntryPoint.
State* Instance();

AppManifestStore& GetAppManifestStore();

// Why an asset of that name cannot be had.
std::string NotContainedText(const std::string& assetName);

// Lists.
struct ListReply {
  bool good = false;
  AssetBundleList list;
  int code = 0;
  std::string reason;
  BriskletStatus flags;
};

TaskOf<ListReply> DownloadAssetBundleList(std::string url, double timeoutSec);

// Gives the loader a list; returns what is wrong with it.
std::string ReadyLoader(const AssetBundleList& list);

// One request with a time limit; 0: none. Status 0: no answer.
struct HttpReply {
  int status = 0;
  std::string reason;  // why there was no answer
  Pairs header;
  std::string body;
};

TaskOf<HttpReply> Request(HttpRequest request, double timeoutSec, std::string timeoutText);

struct TextReply : Verdict {
  std::string text;
};

TaskOf<TextReply> FetchText(std::string url, Pairs requestHeader, std::string connectionId, double timeoutSec,
                            std::string timeoutText, std::string failureText);

void Authenticate(bool isFirstBoot);
}  // namespace Brisklet
