// The runtime manifest is the file "app/app.runtimemanifest" below the data folder:
// {"resourceInfos":[{"listIdentity":"main_assets","listDownloadUrl":"<asset server>/as/","listVersion":"1.0.0"}]}
#include "assetfw/manifest/manifest_store.h"

#include "app/texts.h"
#include "assetfw/state.h"
#include "net/network_config.h"

REGISTER(AssetBundleListInfo, void)
REGISTER(RuntimeManifestObject, void)

namespace Brisklet {
REGISTER(BuildManifestObject, void)

AppManifestStore::AppManifestStore() {
  const std::string text = ReadFile(Paths::Resources() + "/text/BuildManifest.txt").value_or("");
  if (!text.empty() && Json::Into(buildManifest, text))
    for (const Field& field : TypeOf<BuildManifestObject>().Fields())
      buildParamDict_[std::string(field.name)] =
          PrintValue(*field.value, reinterpret_cast<const char*>(&buildManifest) + field.offset);
  buildParamDict_["unityVersion"] = VersionManager::GetAppVersion();  // engine and program are one
  ReloadFromStorage();
}

void AppManifestStore::ReloadFromStorage() {
  const std::string text = GetHooks().OnLoadRuntimeManifest();
  if (auto stored = Json::Read<RuntimeManifestObject>(text); stored && !stored->resourceInfos.empty()) {
    runtimeManifest = std::move(*stored);
    return;
  }
  if (!text.empty()) Log::Error("the runtime manifest is damaged and begins anew");
  runtimeManifest = DefaultRuntimeManifest();
  Update(runtimeManifest);
}

bool AppManifestStore::Update(const RuntimeManifestObject& updated) {
  if (!GetHooks().OnOverwriteRuntimeManifest(Json::Write(updated))) return false;
  if (&updated != &runtimeManifest) runtimeManifest = updated;
  return true;
}

void AppManifestStore::RestoreDefault() {
  Persist_Delete(AppSettings::APP_STORED_RUNTIME_MANIFEST_DOMAIN, AppSettings::APP_STORED_RUNTIME_MANIFEST_FILENAME);
  ReloadFromStorage();
}

std::map<std::string, std::string> AppManifestStore::Parameters() const {
  auto all = buildParamDict_;
  all["resourceInfos"] = "AssetBundleListInfo[]";  // a list has no text form of its own
  return all;
}

AppManifestStore& GetAppManifestStore() {
  auto& store = Started().appManifestStore;
  if (!store) store = std::make_unique<AppManifestStore>();
  return *store;
}

RuntimeManifestObject DefaultRuntimeManifest() {
  AssetBundleListInfo list;
  list.listDownloadUrl = Network::NetworkConfig::GetAssetBundleURL() + "/as/";
  return {{list}};
}

RuntimeManifestObject& Manifest_LoadRuntimeManifest() { return GetAppManifestStore().runtimeManifest; }

bool Manifest_UpdateRuntimeManifest(const RuntimeManifestObject& updated) {
  return GetAppManifestStore().Update(updated);
}

BuildManifestObject& Manifest_GetBuildManifest() { return GetAppManifestStore().buildManifest; }

std::map<std::string, std::string> Manifest_GetAppManifest() { return GetAppManifestStore().Parameters(); }

std::string Describe(const RuntimeManifestObject& manifest) {
  std::string text = "AssetBundleListInfos:";
  const char* between = "";
  for (const AssetBundleListInfo& list : manifest.resourceInfos) {
    text += std::exchange(between, ",\n");
    text += "listIdentity:" + list.listIdentity + " listDownloadUrl:" + list.listDownloadUrl +
            " listVersion:" + list.listVersion;
  }
  return text;
}

std::string AppManifestStoreSettings::Prettify(std::string json) {
  constexpr std::pair<std::string_view, std::string_view> steps[] = {
      {"\",", "\",\n\t"}, {"{\"", "{\t\n\t\""}, {"\"}", "\"\n}"}};
  for (auto [from, to] : steps) json = ReplaceAll(json, from, to);
  return json;
}

bool Debug_Manifest_RenewRuntimeManifest() { return Manifest_UpdateRuntimeManifest(DefaultRuntimeManifest()); }

std::string Manifest_ResourceVersionDescription() {
  std::string text;
  for (const AssetBundleListInfo& list : Manifest_LoadRuntimeManifest().resourceInfos)
    text += (text.empty() ? "" : ",") + list.listIdentity + ":" + list.listVersion;
  return text;
}

// The address as it stands: the default manifest's ends with "/" already, and the server knows the two in a row.
std::optional<std::string> OnAssetBundleListDownloadUrlRequired(const std::string& identity) {
  for (const AssetBundleListInfo& list : Manifest_LoadRuntimeManifest().resourceInfos)
    if (list.listIdentity == identity)
      return list.listDownloadUrl + "/" + identity + "/" + AssetBundlesSettings::PLATFORM_STR + "/" + list.listVersion +
             "/";
  return {};
}

std::optional<std::string> OnAssetBundleDownloadUrlRequired(const std::string& identity) {
  return OnAssetBundleListDownloadUrlRequired(identity);
}

std::string NotInManifest(const std::string& identity) {
  return "failed to detect bundle info from runtime manifest. requested listIdentity:" + identity +
         " is not contained in runtime manifest.";
}
}  // namespace Brisklet
