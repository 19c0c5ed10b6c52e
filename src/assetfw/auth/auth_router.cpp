#include "assetfw/auth/auth_router.h"

#include <fmt/format.h>

#include "app/time_info.h"
#include "assetfw/state.h"

namespace Brisklet {
using namespace AuthSettings;

static std::string StoredToken() { return Persist().Load(AUTH_STORED_FRAMEWORK_DOMAIN, AUTH_STORED_TOKEN_FILENAME); }

Pairs OnHttpRequest(std::string, std::string, Pairs requestHeader, std::string) {
  std::erase_if(requestHeader, [](auto& entry) { return entry.first == "Authorization"; });
  requestHeader.emplace_back("Authorization", Base64(StoredToken()));
  return requestHeader;
}

static Task AskWithKey(Callback<void(Pairs, std::string)> setHeaderAndData) {
  co_return setHeaderAndData({{"Authorization", Base64(Config::Text("auth_key"))}}, "some boot data");
}

static Task AskWithToken(Callback<void(Pairs, std::string)> setHeaderAndData) {
  co_return setHeaderAndData({{"Authorization", Base64(StoredToken())}}, "some refresh data");
}

// The reply is the token.
static Task KeepToken(Pairs, std::string data, AuthFailed) {
  Persist().Update(AUTH_STORED_FRAMEWORK_DOMAIN, AUTH_STORED_TOKEN_FILENAME, data);
  co_return;
}

static Task DeleteToken(Callback<void()> succeeded, Callback<void(std::string)> failed) {
  if (Persist().Delete(AUTH_STORED_FRAMEWORK_DOMAIN, AUTH_STORED_TOKEN_FILENAME)) co_return succeeded();
  failed("failed to delete token.");
}

void AuthRouter::SetDefaults(Hooks& hooks) {
  hooks.OnBootAuthRequest = {anyone, &AskWithKey};
  hooks.OnTokenRefreshRequest = {anyone, &AskWithToken};
  hooks.OnBootAuthResponse = {anyone, &KeepToken};
  hooks.OnTokenRefreshResponse = {anyone, &KeepToken};
  hooks.OnLogout = {anyone, &DeleteToken};
}

struct AuthRouter::Round {
  AuthState asking, failed;
  const char* idPrefix;
  AuthRequestHook Hooks::* request;
  AuthResponseHook Hooks::* response;
  int AuthRouter::* retries;
  int mostRetries;
  const Lasting<bool>& forceFail;
  int forcedCode;
  const char* forcedReason;
  AuthFailed Hooks::* onFailed;
};

const AuthRouter::Round AuthRouter::boot{AuthState::Booting,
                                         AuthState::BootFailed,
                                         AUTH_CONNECTIONID_BOOT_PREFIX,
                                         &Hooks::OnBootAuthRequest,
                                         &Hooks::OnBootAuthResponse,
                                         &AuthRouter::bootRetryCount,
                                         AUTH_FIRSTBOOT_MAX_RETRY_COUNT,
                                         forceFailFirstBoot,
                                         FORCE_FAIL_FIRSTBOOT_CODE,
                                         "failed by forceFailFirstBoot = true.",
                                         &Hooks::onBootAuthFailed};
const AuthRouter::Round AuthRouter::refresh{AuthState::Refreshing,
                                            AuthState::RefreshFailed,
                                            AUTH_CONNECTIONID_REFRESH_TOKEN_PREFIX,
                                            &Hooks::OnTokenRefreshRequest,
                                            &Hooks::OnTokenRefreshResponse,
                                            &AuthRouter::tokenRefreshRetryCount,
                                            AUTH_TOKENREFRESH_MAX_RETRY_COUNT,
                                            forceFailTokenRefresh,
                                            500,
                                            "failed by forceFailTokenRefresh = true.",
                                            &Hooks::onRefreshAuthFailed};

AuthRouter::AuthRouter(bool isFirstBoot) {
  if (isFirstBoot && !Config::Text("auth_url").empty()) {
    authState = AuthState::Booting;
    Commit(Run(&boot));
  } else {
    authState = AuthState::Logon;
    GetHooks().onAuthenticated();
  }
}

Task AuthRouter::Run(const Round* round) {
  const std::string url = Config::Text("auth_url");
  int& retries = this->*round->retries;
  std::optional<std::pair<int, std::string>> refusal;  // of the hook that reads the reply
  for (;;) {
    HttpRequest request{.url = url};
    auto fill = [&request](Pairs header, std::string data) {
      request.headers = std::move(header);
      request.body = std::move(data);
    };
    co_await (GetHooks().*round->request)({anyone, fill});
    HttpReply reply = co_await Request(
        request, BackyardSettings::HTTP_TIMEOUT_SEC,
        fmt::format("{}{}", BackyardSettings::HTTP_TIMEOUT_MESSAGE, BackyardSettings::HTTP_TIMEOUT_SEC));
    if (reply.reason.empty() && (reply.status < 200 || reply.status > 299))
      reply.reason = BackyardSettings::HTTP_CODE_ERROR_SUFFIX + reply.body;
    const bool forced = *round->forceFail;
    const Verdict verdict =
        co_await Judge(round->idPrefix + NewId(), reply.header, forced ? round->forcedCode : reply.status,
                       forced ? round->forcedReason : reply.reason, reply.body);
    if (verdict.good) {
      auto refuse = [&refusal](int code, std::string reason) { refusal.emplace(code, std::move(reason)); };
      co_await (GetHooks().*round->response)(reply.header, verdict.data, {anyone, refuse});
      break;
    }
    if (verdict.flags.inMaintenance) {  // the boot waits for the next start
      if (round == &refresh) authState = round->failed;
      co_return;
    }
    if (retries == round->mostRetries) {
      authState = round->failed;
      (GetHooks().*round->onFailed)(verdict.status, verdict.reason);
      co_return;
    }
    ++retries;
    const DateTime next = TimeInfo::NowData() + TimeSpan::OfSeconds(*round->forceFail ? 0 : 1 << retries);
    while (TimeInfo::NowData() < next) co_await NextFrame();
  }
  retries = 0;
  if (refusal) {
    authState = round->failed;
    (GetHooks().*round->onFailed)(refusal->first, refusal->second);
    co_return;
  }
  authState = AuthState::Logon;
  GetHooks().onAuthenticated();
}

void AuthRouter::Expired() {
  if ((authState != AuthState::Logon && authState != AuthState::RefreshFailed) || Config::Text("auth_url").empty())
    return;
  authState = AuthState::Refreshing;
  Commit(Run(&refresh));
}

bool AuthRouter::RetryAuthentication() {
  if (Config::Text("auth_url").empty()) return false;
  const bool first = authState == AuthState::BootFailed || authState == AuthState::Logout;
  if (!first && authState != AuthState::RefreshFailed) return false;
  authState = first ? AuthState::Booting : AuthState::Refreshing;
  Commit(Run(first ? &boot : &refresh));
  return true;
}

void AuthRouter::Logout(Callback<void()> succeeded, Callback<void(std::string)> failed) {
  auto loggedOut = [this, succeeded] {
    authState = AuthState::Logout;
    succeeded();
  };
  Commit(GetHooks().OnLogout({anyone, loggedOut}, std::move(failed)));
}

void Authenticate(bool isFirstBoot) { Instance()->authRouter = std::make_unique<AuthRouter>(isFirstBoot); }

static AuthRouter* Router() { return Instance() ? Instance()->authRouter.get() : nullptr; }

AuthState Auth_State() { return Router() ? Router()->authState : AuthState::None; }

bool Auth_IsAuthenticated() { return Auth_State() == AuthState::Logon; }

void Auth_SetOnAuthenticated(Callback<void()> action) {
  if (Auth_IsAuthenticated()) action();
  if (action) GetHooks().onAuthenticated = std::move(action);
}

static void SetOnFailed(AuthState state, AuthFailed Hooks::* hook, AuthFailed action, const char* reason) {
  if (!Router()) return;
  if (Auth_State() == state) action(0, reason);
  if (action) GetHooks().*hook = std::move(action);
}

void Auth_SetOnBootAuthFailed(AuthFailed action) {
  SetOnFailed(AuthState::BootFailed, &Hooks::onBootAuthFailed, std::move(action),
              "already failed. let's show interface.");
}

void Auth_SetOnRefreshAuthFailed(AuthFailed action) {
  SetOnFailed(AuthState::RefreshFailed, &Hooks::onRefreshAuthFailed, std::move(action),
              "already failed to refresh token. let's show interface.");
}

bool Auth_AttemptAuthenticationIfNeed() { return Router() && Router()->RetryAuthentication(); }

void Auth_Logout(Callback<void()> succeeded, Callback<void(std::string)> failed) {
  if (!Router())
    return failed(
        "Brisklet is not ready. maybe OverrideoPoints/OnBootApplication, IsFirstBoot, OnBootAuthRequest or "
        "OnBootAuthResponse is not finished yet.");
  if (Auth_State() != AuthState::Logon && Auth_State() != AuthState::RefreshFailed) return failed("not logged in yet.");
  Router()->Logout(std::move(succeeded), std::move(failed));
}
}  // namespace Brisklet
