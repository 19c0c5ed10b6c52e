#pragma once
// The rest of the framework's facade: hooks for who adapts it, states for who looks inside, and operations that the
// game's screens do not need. Screens include brisklet.h.
#include <any>
#include <map>

#include "assetfw/brisklet.h"
#include "assetfw/dispatcher.h"
#include "assetfw/persistence/file_persistence.h"

namespace Brisklet {
ENUM(AssetBundlesFeatureState, None, ListDownoading, Ready)
ENUM(AssetBundlesError, BriskletNotReady, NeedToDownloadAssetBundleList, ListLoading, FailedToDiscardList)
ENUM(NewListDownloaderState, Ready, Downloading)
ENUM(CurrentUsingBundleCondition, UsingAssetsAreChanged, NoUsingAssetsChanged, AlreadyUpdated)
ENUM(FactoryResetError, UnloadAssetBundles_Failed, DeleteAllStorageCache_Failed, DiscardAssetBundleList_Failed)

struct ShouldRequestOrNot {
  bool doOrNot = false;
  std::string url;

  static ShouldRequestOrNot Yes(std::string url) { return {true, std::move(url)}; }

  static ShouldRequestOrNot No() { return {}; }
};

using RequestHeaderHook = Callback<Pairs(std::string url, Pairs requestHeader)>;
using ReplyFailed = Callback<void(int status, std::string reason, BriskletStatus)>;

// Judges a reply: calls exactly one of the two. The connection id begins with the kind of request. What it gives to
// `succeeded` counts as the reply's body; that of a bundle is not shown to it.
using ResponseHook =
    Callback<void(std::string connectionId, Pairs responseHeader, int status, std::string data, std::string errorReason,
                  Callback<void(std::string data)> succeeded, ReplyFailed failed)>;
using AuthFailed = Callback<void(int code, std::string reason)>;

// The two steps of a request for a token: what is sent (an empty body goes as a GET), and what becomes of the reply.
using AuthRequestHook = Callback<Task(Callback<void(Pairs header, std::string data)> setHeaderAndData)>;
using AuthResponseHook = Callback<Task(Pairs responseHeader, std::string data, AuthFailed failed)>;

// Everything that can be replaced. The game leaves all of it as it is.
struct Hooks {
  RequestHeaderHook assetBundleListGetRequestHeaderDelegate, assetBundlePreloadListGetRequestHeaderDelegate,
      assetBundleGetRequestHeaderDelegate;
  ResponseHook httpResponseHandlingDelegate;
  Callback<Pairs(std::string method, std::string url, Pairs requestHeader, std::string data)> httpRequestHeaderDelegate;
  Callback<bool(std::string method, std::string url, Pairs header, std::string data, std::string& reason)>
      OnValidateHttpResponse;
  Callback<std::string()> OnLoadRuntimeManifest;
  Callback<bool(std::string text)> OnOverwriteRuntimeManifest;
  AuthRequestHook OnBootAuthRequest, OnTokenRefreshRequest;
  AuthResponseHook OnBootAuthResponse, OnTokenRefreshResponse;
  Callback<Task(Callback<void()> succeeded, Callback<void(std::string reason)> failed)> OnLogout;
  Callback<void()> onAuthenticated;
  AuthFailed onBootAuthFailed, onRefreshAuthFailed;
  Callback<Task()> OnBootApplication;    // before everything else
  Callback<Task()> onMaintenanceAction;  // a reply has told of maintenance
  Callback<ShouldRequestOrNot(std::string identity, std::string version)> OnRequestNewAssetBundleList;
  Callback<void(CurrentUsingBundleCondition, Callback<void()> proceed, Callback<void()> cancel)>
      ShouldUpdateToNewAssetBundleList;
  Callback<void(CurrentUsingBundleCondition, Callback<void()> ready)> OnAssetBundleListUpdated;
  Callback<Task(std::string reason)> OnNewAssetBundleListStoreFailed;
  Callback<void(std::string newAppVersion)> OnNewAppRequested;
  static Hooks Defaults();
};

Hooks& GetHooks();

// Each replaces one hook.
void Maintenance_SetOnMaintenance(decltype(Hooks::onMaintenanceAction) hook);
void Debug_SetOverridePoint_ShouldRequestNewAssetBundleList(decltype(Hooks::OnRequestNewAssetBundleList) hook);
void Debug_SetOverridePoint_ShouldUpdateToNewAssetBundleList(decltype(Hooks::ShouldUpdateToNewAssetBundleList) hook);
void Debug_SetOnOverridePoint_OnAssetBundleListUpdated(decltype(Hooks::OnAssetBundleListUpdated) hook);
void Debug_SetOverridePoint_OnNewAppRequested(decltype(Hooks::OnNewAppRequested) hook);

// EntryPoint with the framework's files in another folder.
void TestEntryPoint(const std::string& basePath);

// What is committed from now on never runs.
void Shutdown();

void Commit(Task routine);

// ---- manifests ------------------------------------------------------------------------------------------------------
// resources/text/BuildManifest.txt, where whoever publishes the program has put one.
struct BuildManifestObject {
  FIELDS(appVersion, buildNo, buildMessage, buildDate, scmCommitId, scmBranch, buildNumber, buildStartTime, projectId,
         bundleId, unityVersion, xcodeVersion, cloudBuildTargetName)
  std::string appVersion = "1.0.0", buildNo, buildMessage, buildDate, scmCommitId, scmBranch, buildNumber,
              buildStartTime, projectId, bundleId, unityVersion, xcodeVersion, cloudBuildTargetName;
};

BuildManifestObject& Manifest_GetBuildManifest();

// The fields of both manifests as texts.
std::map<std::string, std::string> Manifest_GetAppManifest();

// "main_assets:1.0.0,other:2".
std::string Manifest_ResourceVersionDescription();

// The text form of a runtime manifest.
std::string Describe(const RuntimeManifestObject& manifest);

namespace AppManifestStoreSettings {
// JSON with line breaks and tabs, for display.
std::string Prettify(std::string json);
}  // namespace AppManifestStoreSettings

bool Debug_Manifest_RenewRuntimeManifest();

// Where a list lies, and where its bundles lie, with "/" at the end. None: it is not in the manifest.
std::optional<std::string> OnAssetBundleListDownloadUrlRequired(const std::string& identity);
std::optional<std::string> OnAssetBundleDownloadUrlRequired(const std::string& identity);

std::string NotInManifest(const std::string& identity);

// ---- files ----------------------------------------------------------------------------------------------------------
// The framework's FilePersistence: see there.
bool Persist_IsExist(const std::string& domain, const std::string& fileName);
bool Persist_Update(const std::string& domain, const std::string& fileName, std::string_view text);
bool Persist_Append(const std::string& domain, const std::string& fileName, std::string_view text);
std::string Persist_Load(const std::string& domain, const std::string& fileName);
bool Persist_Delete(const std::string& domain, const std::string& fileName);
std::vector<std::string> Persist_FileNamesInDomain(const std::string& domain);
bool Persist_DeleteByDomain(const std::string& domain);

// The same with an answer in one of the next frames.
void Persist_Update(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
                    FilePersistence::Failed onFailed);
void Persist_Append(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
                    FilePersistence::Failed onFailed);
void Persist_Load(std::string domain, std::string fileName, Callback<void(std::string bytes)> onSucceeded,
                  FilePersistence::Failed onFailed);
void Persist_Delete(std::string domain, std::string fileName, Callback<void()> onSucceeded,
                    FilePersistence::Failed onFailed);
void Persist_DeleteByDomain(std::string domain, Callback<void()> onSucceeded, FilePersistence::Failed onFailed);

// Fetched once, then from the file or from memory.
void Persist_URLCaching_Load(std::string domain, std::string url, Callback<std::any(std::string bytes)> converter,
                             Callback<void(std::any)> onLoaded,
                             Callback<void(int code, std::string reason)> onLoadFailed, Pairs requestHeader = {});

void Persist_URLCaching_Purge(std::string domain, std::string url);
void Persist_URLCaching_PurgeByDomain(std::string domain);

// ---- replies --------------------------------------------------------------------------------------------------------
void HttpResponseHandling(std::string connectionId, Pairs responseHeader, int status, std::string data,
                          std::string errorReason, Callback<void(std::string)> succeeded, ReplyFailed failed);
bool IsUnderMaintenance(int status);
bool IsUnauthorized(int status);

// The same, or the developers' switch says so.
bool IsMaintenance(int status);
bool IsAuthFailed(int status);

// The default of httpRequestHeaderDelegate: the header with the stored token as its "Authorization".
Pairs OnHttpRequest(std::string method, std::string url, Pairs requestHeader, std::string data);

// Shows a web page where the scroll view stands, below its child "Content". Throws when it has none.
void Info_Show(Ref<Object> scrollView, std::string url, std::string viewName);

std::vector<std::pair<std::string, std::string>> GetListIdentityAndNewVersionDescriptions(std::string_view headerValue);

// ---- authentication -------------------------------------------------------------------------------------------------
ENUM(AuthState, None, Booting, BootFailed, Logon, Logout, Refreshing, RefreshFailed)

// None before the boot has come so far.
AuthState Auth_State();

bool Auth_IsAuthenticated();

// At once when it has happened already.
void Auth_SetOnAuthenticated(Callback<void()>);

void Auth_SetOnBootAuthFailed(AuthFailed);
void Auth_SetOnRefreshAuthFailed(AuthFailed);
bool Auth_AttemptAuthenticationIfNeed();
void Auth_Logout(Callback<void()> succeeded, Callback<void(std::string reason)> failed);

// ---- asset bundles --------------------------------------------------------------------------------------------------
using AssetBundlesFailed = Callback<void(AssetBundlesError, std::string reason)>;
using BundleNames = std::vector<std::string>;
AssetBundlesFeatureState GetBriskletState();

inline int Debug_AssetBundle_FeatureState() { return int(GetBriskletState()); }

// False: not ready, and `failed` says why.
bool CheckAssetBundlesFeatureCondition(AssetBundlesFailed failed = {});

void AssetBundle_DiscardAssetBundleList(Callback<void()> onDiscarded, AssetBundlesFailed onDiscardFailed);

// Also notes its version in the runtime manifest: the next start asks for the list under that.
bool StoreAssetBundleListToStorage(const AssetBundleList&);

void OnUpdateToNewAssetBundleList(const std::string& identity, const std::string& newVersion);

// Those that are damaged are logged and left out.
std::vector<AssetBundleList> LoadAssetBundleListsFromStorage();

bool DeleteAssetBundleListsFromStorage();

// Of the runtime manifest, in its order.
std::vector<std::string> LoadAppUsingAssetBundleListIdentities();

bool AssetBundle_IsAssetExist(const std::string& assetName);
bool AssetBundle_IsAssetBundleExist(const std::string& bundleName);
void AssetBundle_CachedBundleNames(Callback<void(BundleNames)> onBundleNamesReady, AssetBundlesFailed onError);
void AssetBundle_NotCachedBundleNames(Callback<void(BundleNames)> onBundleNamesReady, AssetBundlesFailed onError);
void AssetBundle_FactoryReset(Callback<void()> succeeded, Callback<void(FactoryResetError, std::string reason)> failed);

// Loads a scene whose markup lies in a bundle.
void AssetBundle_LoadScene(std::string assetName, LoadMode mode, Callback<void(std::string)> loadSucceeded,
                           LoadFailed loadFailed, bool async = true);

// A picture or a template that ships with the program, as an asset; it comes in the next frame.
void Resources_LoadAsset(std::string path, Callback<void(std::string, Ref<Asset>)> succeeded, LoadFailed failed,
                         AssetType type);

// Whoever got it from Resources_LoadAsset gives it back.
void Resources_Unload(Ref<Asset> asset);

// Lists whose server has told of a newer version.
void DownloadNewAssetBundleList(std::vector<std::string> urls);

struct PreloadList {
  FIELDS(name, bundleNames)
  std::string name;
  std::vector<std::string> bundleNames;

  // With all bundles of a list.
  static PreloadList Of(std::string name, const AssetBundleList& list);
};

// Whoever starts a preload hears of it.
struct PreloadListeners {
  // Once, before anything is fetched. Must call one of the two.
  Callback<void(BundleNames missing, Callback<void()> proceed, Callback<void()> cancel)> onBeforePreloading = {};

  Callback<void(double)> progress = {};          // after each bundle that has come
  Callback<void()> done = {};                    // also after a cancel, and after bundles have failed
  PreloadFailed preloadListDownloadFailed = {};  // it has not begun
  LoadFailed bundleDownloadFailed = {};
};

// Fetches the bundles and what they need into the cache.
void AssetBundle_PreloadByList(PreloadList preloadList, PreloadListeners listeners, int maxParallelCount = 7);

// The same with the list of that name below the setting `preload_lists`.
void AssetBundle_Preload(std::string listName, PreloadListeners listeners, int maxParallelCount, double timeoutSec);

CurrentUsingBundleCondition GetCurrentAssetBundleUsingCondition(const AssetBundleList& newList);

// Switches for developers and tests.
inline Lasting<bool> forceFailFirstBoot, forceFailTokenRefresh, forceFailAuthentication, forceFailHttp,
    forceSetHttpCodeAsUnauthorized, forceMaintenance;
void ResetAllForceSetting();
}  // namespace Brisklet
