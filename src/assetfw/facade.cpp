#include "assetfw/facade.h"

#include "assetfw/state.h"

namespace Brisklet {
static Lasting<std::unique_ptr<State>> brisklet;

State* Instance() { return brisklet->get(); }

bool IsStarted() { return Instance(); }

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
  hooks.httpResponseHandlingDelegate = [](std::string id, Pairs header, int status, std::string reason,
                                          Callback<void()> succeeded, ReplyFailed failed) {
    HttpResponseHandling(std::move(id), std::move(header), status, std::move(reason), std::move(succeeded),
                         std::move(failed));
  };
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

void EntryPoint() {
  if (Instance() && Instance()->mainthreadDispatcher) Instance()->mainthreadDispatcher->StopTasks();
  *brisklet = std::make_unique<State>(Paths::Data());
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

void ResetAllForceSetting() {
  for (auto* force : {&forceFailFirstBoot, &forceFailTokenRefresh, &forceFailAuthentication, &forceFailHttp,
                      &forceSetHttpCodeAsUnauthorized, &forceMaintenance})
    **force = false;
}
}  // namespace Brisklet
