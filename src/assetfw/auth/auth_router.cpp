#include "assetfw/auth/auth_router.h"

#include "app/time_info.h"
#include "assetfw/persistence/base64.h"
#include "assetfw/state.h"

namespace Brisklet {
using namespace AuthSettings;

static std::string StoredToken() { return Persist_Load(AUTH_STORED_FRAMEWORK_DOMAIN, AUTH_STORED_TOKEN_FILENAME); }

Pairs OnHttpRequest(std::string, std::string, Pairs requestHeader, std::string) {
  std::erase_if(requestHeader, [](auto& entry) { return entry.first == "Authorization"; });
  requestHeader.emplace_back("Authorization", Base64::FromString(StoredToken()));
  return requestHeader;
}

static Task AskWithKey(Callback<void(Pairs, std::string)> setHeaderAndData) {
  co_return setHeaderAndData({{"Authorization", Base64::FromBytes(AUTH_BOOT())}}, "some boot data");
}

static Task AskWithToken(Callback<void(Pairs, std::string)> setHeaderAndData) {
  co_return setHeaderAndData({{"Authorization", Base64::FromString(StoredToken())}}, "some refresh data");
}

// The reply is the token.
static Task KeepToken(Pairs, std::string data, AuthFailed) {
  Persist_Update(AUTH_STORED_FRAMEWORK_DOMAIN, AUTH_STORED_TOKEN_FILENAME, data);
  co_return;
}

static Task DeleteToken(Callback<void()> succeeded, Callback<void(std::string)> failed) {
  if (Persist_Delete(AUTH_STORED_FRAMEWORK_DOMAIN, AUTH_STORED_TOKEN_FILENAME)) co_return succeeded();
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
  std::string (*url)();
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
                                         &AUTH_URL_BOOT,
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
                                            &AUTH_URL_REFRESH_TOKEN,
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
  if (isFirstBoot && !AUTH_URL_BOOT().empty()) {
    FirstBoot();
  } else {
    authState = AuthState::Logon;
    GetHooks().onAuthenticated();
  }
}

void AuthRouter::Begin(const Round& round) {
  authState = round.asking;
  Commit(Run(&round));
}

Task AuthRouter::Run(const Round* round) {
  const Downloader judge = Downloader::OfFacade();
  for (int& retries = this->*round->retries;;) {
    const HttpReply reply = co_await Ask(round);
    const Verdict verdict = co_await judge.Judge(round->idPrefix + NewId(), reply);
    if (verdict.good) co_return co_await Accept(round, reply.header, verdict.data);
    if (verdict.flags.inMaintenance) {  // the boot waits for the next start
      if (round == &refresh) authState = round->failed;
      co_return;
    }
    if (retries == round->mostRetries) co_return Fail(*round, verdict.status, verdict.reason);
    ++retries;
    const DateTime next = TimeInfo::NowData() + TimeSpan::OfSeconds(*round->forceFail ? 0 : 1 << retries);
    while (TimeInfo::NowData() < next) co_await NextFrame();
  }
}

TaskOf<HttpReply> AuthRouter::Ask(const Round* round) {
  Pairs header;
  std::string body;
  const auto fill = [&](Pairs hookHeader, std::string data) {
    header = std::move(hookHeader);
    body = std::move(data);
  };
  co_await (GetHooks().*round->request)({anyone, fill});
  using BackyardSettings::HTTP_TIMEOUT_SEC;
  auto request = body.empty() ? HTTPConnection::Get(header, round->url(), HTTP_TIMEOUT_SEC)
                              : HTTPConnection::Post(header, round->url(), body, HTTP_TIMEOUT_SEC);
  HttpReply reply = co_await std::move(request);
  if (*round->forceFail) {
    reply.status = round->forcedCode;
    reply.reason = round->forcedReason;
  }
  co_return reply;
}

Task AuthRouter::Accept(const Round* round, Pairs responseHeader, std::string token) {
  std::optional<std::pair<int, std::string>> refusal;
  const auto refuse = [&refusal](int code, std::string reason) { refusal.emplace(code, std::move(reason)); };
  co_await (GetHooks().*round->response)(responseHeader, token, {anyone, refuse});
  this->*round->retries = 0;
  if (refusal) co_return Fail(*round, refusal->first, refusal->second);
  authState = AuthState::Logon;
  GetHooks().onAuthenticated();
}

void AuthRouter::Fail(const Round& round, int code, std::string reason) {
  authState = round.failed;
  (GetHooks().*round.onFailed)(code, std::move(reason));
}

void AuthRouter::Expired() {
  if ((IsLogon() || IsTokenRefreshFailed()) && !AUTH_URL_REFRESH_TOKEN().empty()) RefreshToken();
}

bool AuthRouter::RetryAuthentication() {
  if (AUTH_URL_BOOT().empty()) return false;
  if (IsBootAuthFailed() || authState == AuthState::Logout)
    FirstBoot();
  else if (IsTokenRefreshFailed())
    RefreshToken();
  else
    return false;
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

bool Auth_IsAuthenticated() { return Router() && Router()->IsLogon(); }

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
  if (!Router()->IsLogon() && !Router()->IsTokenRefreshFailed()) return failed("not logged in yet.");
  Router()->Logout(std::move(succeeded), std::move(failed));
}
}  // namespace Brisklet
