// Asset-bundle lists: where they are, how they are fetched, how they are kept. A stored list is the file
// "assetbundles/<identity>".
#include "assetfw/state.h"

REGISTER(AssetBundleInfo, void)
REGISTER(AssetBundleList, void)

namespace Brisklet {
std::vector<std::string> OnAssetBundleListUrlsRequired() {
  std::vector<std::string> urls;
  for (const AssetBundleListInfo& list : Manifest_LoadRuntimeManifest().resourceInfos)
    urls.push_back(*OnAssetBundleListDownloadUrlRequired(list.listIdentity) + list.listIdentity + ".json");
  return urls;
}

TaskOf<ListReply> DownloadAssetBundleList(std::string url, double timeoutSec) {
  const std::string failure = "failed to load assetBundle. assetBundleList:" + url + " was not downloaded.";
  TextReply text = co_await FetchText(url, GetHooks().assetBundleListGetRequestHeaderDelegate(url, {}),
                                      AssetBundlesSettings::ASSETBUNDLES_ASSETBUNDLELIST_PREFIX + NewId(), timeoutSec,
                                      "timeout to download assetBundleList:" + url, failure);
  ListReply reply{text.good, {}, text.status, text.reason, text.flags};
  if (!reply.good) co_return reply;
  auto list = Json::Read<AssetBundleList>(text.text);
  if (list && PlainName(list->identity)) {  // the identity becomes a file name
    reply.list = std::move(*list);
  } else {
    reply.good = false;
    reply.reason = failure;
  }
  co_return reply;
}

bool StoreAssetBundleListToStorage(const AssetBundleList& list) {
  if (!PlainName(list.identity) ||
      !Persist().Update(AssetBundlesSettings::ASSETBUNDLES_LIST_STORED_DOMAIN, list.identity, Json::Write(list)))
    return false;
  // The next start asks for the list under this version.
  RuntimeManifestObject manifest = Manifest_LoadRuntimeManifest();
  for (AssetBundleListInfo& used : manifest.resourceInfos) {
    if (used.listIdentity != list.identity) continue;
    used.listVersion = list.version;
    break;
  }
  Manifest_UpdateRuntimeManifest(manifest);
  return true;
}

std::vector<AssetBundleList> AssetBundle_AssetBundleLists() {
  std::vector<AssetBundleList> lists;
  for (const std::string& path : Persist().FileNamesInDomain(AssetBundlesSettings::ASSETBUNDLES_LIST_STORED_DOMAIN)) {
    if (auto list = Json::Read<AssetBundleList>(ReadFile(path).value_or("")))
      lists.push_back(std::move(*list));
    else
      Log::Error("a stored list of bundles is damaged: " + path);
  }
  return lists;
}
}  // namespace Brisklet
