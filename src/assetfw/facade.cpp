#include "assetfw/facade.h"

#include "assetfw/state.h"

namespace Brisklet {
static Lasting<std::unique_ptr<State>> brisklet;

State* Instance() { return brisklet->get(); }

Hooks& GetHooks() {
  if (!Instance()) EntryPoint();
  return Instance()->hooks;
}

FilePersistence& Persist() {
  if (!Instance()) EntryPoint();
  return Instance()->filePersistence;
}

Hooks Hooks::Defaults() {
  Hooks hooks;
  const RequestHeaderHook unchanged = [](std::string, Pairs header) { return header; };
  hooks.assetBundleListGetRequestHeaderDelegate = hooks.assetBundlePreloadListGetRequestHeaderDelegate =
      hooks.assetBundleGetRequestHeaderDelegate = unchanged;
  hooks.httpResponseHandlingDelegate = {anyone, &HttpResponseHandling};
  hooks.httpRequestHeaderDelegate = {anyone, &OnHttpRequest};
  hooks.OnValidateHttpResponse = [](std::string, std::string, Pairs, std::string, std::string& reason) {
    reason.clear();
    return true;
  };
  using namespace AppSettings;
  hooks.OnLoadRuntimeManifest = [] {
    return Persist().Load(APP_STORED_RUNTIME_MANIFEST_DOMAIN, APP_STORED_RUNTIME_MANIFEST_FILENAME);
  };
  hooks.OnOverwriteRuntimeManifest = [](std::string text) {
    return Persist().Update(APP_STORED_RUNTIME_MANIFEST_DOMAIN, APP_STORED_RUNTIME_MANIFEST_FILENAME, text);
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

State::State(const std::string& basePath)
    : mainthreadDispatcher(BriskletMainthreadDispatcher::FindOrCreate()), filePersistence(basePath) {}

static Task BootApplication() { co_await GetHooks().OnBootApplication(); }

static Task FinishBoot() {
  const bool isFirstBoot = Persist().FileNamesInDomain(AuthSettings::AUTH_STORED_FRAMEWORK_DOMAIN).empty();
  GetAppManifestStore();
  Authenticate(isFirstBoot);
  co_return;
}

void EntryPoint() { TestEntryPoint(Paths::Data()); }

void TestEntryPoint(const std::string& basePath) {
  if (Instance() && Instance()->mainthreadDispatcher) Instance()->mainthreadDispatcher->StopTasks();
  *brisklet = std::make_unique<State>(basePath);
  std::vector<Task> boot;
  boot.push_back(BootApplication());
  boot.push_back(FinishBoot());
  Instance()->mainthreadDispatcher->Commit(std::move(boot));
}

void Shutdown() {
  if (Instance() && Instance()->mainthreadDispatcher) Instance()->mainthreadDispatcher->Destroy();
}

void Commit(Task routine) {
  if (!Instance()) EntryPoint();
  if (auto& dispatcher = Instance()->mainthreadDispatcher) dispatcher->Commit(std::move(routine));
}

std::string Unpadded(std::string text) {
  text.erase(text.find_last_not_of('=') + 1);
  return text;
}

void ResetAllForceSetting() {
  for (auto* force : {&forceFailFirstBoot, &forceFailTokenRefresh, &forceFailAuthentication, &forceFailHttp,
                      &forceSetHttpCodeAsUnauthorized, &forceMaintenance})
    **force = false;
}
}  // namespace Brisklet
