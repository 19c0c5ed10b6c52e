#include "assetfw/facade.h"

#include "assetfw/state.h"

namespace Brisklet {
static Lasting<std::unique_ptr<State>> brisklet;

State* Instance() { return brisklet->get(); }

State& Started() {
  if (!Instance()) EntryPoint();
  return *Instance();
}

Hooks& GetHooks() { return Started().hooks; }

// The asset server wants to know nothing of who asks, and its maintenance is told by the failures of the loads.
static Pairs OnAssetBundleListGetRequest(std::string, Pairs header) { return header; }

static Pairs OnAssetBundlePreloadListGetRequest(std::string, Pairs header) { return header; }

static Pairs OnAssetBundleGetRequest(std::string, Pairs header) { return header; }

static Task DefaultOnMaintenance() { co_return; }

Hooks Hooks::Defaults() {
  Hooks hooks;
  hooks.assetBundleListGetRequestHeaderDelegate = {anyone, &OnAssetBundleListGetRequest};
  hooks.assetBundlePreloadListGetRequestHeaderDelegate = {anyone, &OnAssetBundlePreloadListGetRequest};
  hooks.assetBundleGetRequestHeaderDelegate = {anyone, &OnAssetBundleGetRequest};
  hooks.onMaintenanceAction = {anyone, &DefaultOnMaintenance};
  hooks.httpResponseHandlingDelegate = {anyone, &HttpResponseHandling};
  hooks.httpRequestHeaderDelegate = {anyone, &OnHttpRequest};
  hooks.OnValidateHttpResponse = [](std::string, std::string, Pairs, std::string, std::string& reason) {
    reason.clear();
    return true;
  };
  using namespace AppSettings;
  hooks.OnLoadRuntimeManifest = [] {
    return Persist_Load(APP_STORED_RUNTIME_MANIFEST_DOMAIN, APP_STORED_RUNTIME_MANIFEST_FILENAME);
  };
  hooks.OnOverwriteRuntimeManifest = [](std::string text) {
    return Persist_Update(APP_STORED_RUNTIME_MANIFEST_DOMAIN, APP_STORED_RUNTIME_MANIFEST_FILENAME, text);
  };
  AuthRouter::SetDefaults(hooks);
  // No platform folder here, and no "/" behind the address: the server keeps updated lists in another place than the
  // first ones.
  hooks.OnRequestNewAssetBundleList = [](std::string identity, std::string version) {
    for (const AssetBundleListInfo& list : Manifest_LoadRuntimeManifest().resourceInfos)
      if (list.listIdentity == identity)
        return ShouldRequestOrNot::Yes(list.listDownloadUrl + identity + "/" + version + "/" + identity + ".json");
    Log::Error(NotInManifest(identity));
    return ShouldRequestOrNot::No();
  };
  hooks.ShouldUpdateToNewAssetBundleList = [](CurrentUsingBundleCondition, Callback<void()> proceed, Callback<void()>) {
    proceed();
  };
  hooks.OnAssetBundleListUpdated = [](CurrentUsingBundleCondition, Callback<void()> ready) { ready(); };
  hooks.OnNewAppRequested = [](std::string version) {
    Log::Debug("new app version:" + version + " is ready on store!");
  };
  return hooks;
}

void Maintenance_SetOnMaintenance(decltype(Hooks::onMaintenanceAction) hook) {
  GetHooks().onMaintenanceAction = std::move(hook);
}

void Debug_SetOverridePoint_ShouldRequestNewAssetBundleList(decltype(Hooks::OnRequestNewAssetBundleList) hook) {
  GetHooks().OnRequestNewAssetBundleList = std::move(hook);
}

void Debug_SetOverridePoint_ShouldUpdateToNewAssetBundleList(decltype(Hooks::ShouldUpdateToNewAssetBundleList) hook) {
  GetHooks().ShouldUpdateToNewAssetBundleList = std::move(hook);
}

void Debug_SetOnOverridePoint_OnAssetBundleListUpdated(decltype(Hooks::OnAssetBundleListUpdated) hook) {
  GetHooks().OnAssetBundleListUpdated = std::move(hook);
}

void Debug_SetOverridePoint_OnNewAppRequested(decltype(Hooks::OnNewAppRequested) hook) {
  GetHooks().OnNewAppRequested = std::move(hook);
}

State::State(const std::string& basePath)
    : mainthreadDispatcher(BriskletMainthreadDispatcher::FindOrCreate()), filePersistence(basePath) {}

static Task BootApplication() { co_await GetHooks().OnBootApplication(); }

static Task FinishBoot() {
  const bool isFirstBoot = Persist_FileNamesInDomain(AuthSettings::AUTH_STORED_FRAMEWORK_DOMAIN).empty();
  GetAppManifestStore();
  Authenticate(isFirstBoot);
  co_return;
}

void EntryPoint() { TestEntryPoint(Paths::Data()); }

void TestEntryPoint(const std::string& basePath) {
  if (Instance() && Instance()->mainthreadDispatcher) Instance()->mainthreadDispatcher->StopTasks();
  *brisklet = std::make_unique<State>(basePath);
  InitializeAssetBundleFeature();
  std::vector<Task> boot;
  boot.push_back(BootApplication());
  boot.push_back(FinishBoot());
  Instance()->mainthreadDispatcher->Commit(std::move(boot));
}

void Shutdown() {
  if (Instance() && Instance()->mainthreadDispatcher) Instance()->mainthreadDispatcher->Destroy();
}

void Commit(Task routine) {
  if (auto& dispatcher = Started().mainthreadDispatcher) dispatcher->Commit(std::move(routine));
}

void ResetAllForceSetting() {
  for (auto* force : {&forceFailFirstBoot, &forceFailTokenRefresh, &forceFailAuthentication, &forceFailHttp,
                      &forceSetHttpCodeAsUnauthorized, &forceMaintenance})
    **force = false;
}
}  // namespace Brisklet
