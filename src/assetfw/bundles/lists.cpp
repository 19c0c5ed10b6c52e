// Asset-bundle lists: where they are, how they are fetched, how they are kept. A stored list is the file
// "assetbundles/<identity>".
#include <algorithm>

#include "assetfw/state.h"

REGISTER(AssetBundleInfo, void)
REGISTER(AssetBundleList, void)

namespace Brisklet {
using AssetBundlesSettings::ASSETBUNDLES_LIST_STORED_DOMAIN;

std::vector<std::string> LoadAppUsingAssetBundleListIdentities() {
  std::vector<std::string> identities;
  for (const AssetBundleListInfo& list : Manifest_LoadRuntimeManifest().resourceInfos)
    identities.push_back(list.listIdentity);
  return identities;
}

std::vector<std::string> OnAssetBundleListUrlsRequired() {
  std::vector<std::string> urls;
  for (const std::string& identity : LoadAppUsingAssetBundleListIdentities())
    urls.push_back(*OnAssetBundleListDownloadUrlRequired(identity) + identity + ".json");
  return urls;
}

TaskOf<AssetBundleListDownloader::Reply> AssetBundleListDownloader::DownloadAssetBundleList(std::string url,
                                                                                            double timeoutSec) const {
  const Excuses excuses{"timeout to download assetBundleList:" + url,
                        "failed to load assetBundle. assetBundleList:" + url + " was not downloaded."};
  Reply reply{co_await FetchText(url, AssetBundlesSettings::ASSETBUNDLES_ASSETBUNDLELIST_PREFIX, timeoutSec, excuses),
              {}};
  if (!reply.good) co_return reply;
  auto list = Json::Read<AssetBundleList>(reply.data);
  if (list && PlainName(list->identity)) {  // the identity becomes a file name
    reply.list = std::move(*list);
  } else {
    reply.good = false;
    reply.reason = excuses.refusal;
  }
  co_return reply;
}

bool StoreAssetBundleListToStorage(const AssetBundleList& list) {
  if (!PlainName(list.identity) || !Persist_Update(ASSETBUNDLES_LIST_STORED_DOMAIN, list.identity, Json::Write(list)))
    return false;
  OnUpdateToNewAssetBundleList(list.identity, list.version);
  return true;
}

void OnUpdateToNewAssetBundleList(const std::string& identity, const std::string& newVersion) {
  RuntimeManifestObject manifest = Manifest_LoadRuntimeManifest();
  const auto used = std::ranges::find(manifest.resourceInfos, identity, &AssetBundleListInfo::listIdentity);
  if (used != manifest.resourceInfos.end()) used->listVersion = newVersion;
  Manifest_UpdateRuntimeManifest(manifest);
}

bool DeleteAssetBundleListsFromStorage() { return Persist_DeleteByDomain(ASSETBUNDLES_LIST_STORED_DOMAIN); }

std::vector<AssetBundleList> AssetBundle_AssetBundleLists() { return LoadAssetBundleListsFromStorage(); }

std::vector<AssetBundleList> LoadAssetBundleListsFromStorage() {
  std::vector<AssetBundleList> lists;
  for (const std::string& path : Persist_FileNamesInDomain(ASSETBUNDLES_LIST_STORED_DOMAIN)) {
    if (auto list = Json::Read<AssetBundleList>(ReadFile(path).value_or("")))
      lists.push_back(std::move(*list));
    else
      Log::Error("a stored list of bundles is damaged: " + path);
  }
  return lists;
}
}  // namespace Brisklet
