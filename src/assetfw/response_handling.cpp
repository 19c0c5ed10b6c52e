// One judgement for every reply of the asset server and of the authentication.
#include <strings.h>

#include <algorithm>

#include "assetfw/state.h"

namespace Brisklet {
static std::string HeaderValue(const Pairs& header, std::string_view name) {
  for (const auto& [key, value] : header)
    if (key.size() == name.size() && !strncasecmp(key.data(), name.data(), name.size())) return value;
  return {};
}

bool IsUnderMaintenance(int status) { return status == BackyardSettings::MAINTENANCE_CODE; }

bool IsUnauthorized(int status) { return status == AuthSettings::AUTH_HTTP_CODE_UNAUTHORIZED; }

static bool CheckMaintenance(int status) {
  if (!*forceMaintenance && !IsUnderMaintenance(status)) return false;
  Commit(GetHooks().onMaintenanceAction());
  return true;
}

static bool CheckAuthFailed(int status) {
  if (!*forceFailAuthentication && !IsUnauthorized(status)) return false;
  if (auto& router = Instance()->authRouter) router->Expired();
  return true;
}

std::vector<std::pair<std::string, std::string>> GetListIdentityAndNewVersionDescriptions(std::string_view value) {
  std::vector<std::pair<std::string, std::string>> lists;
  for (const std::string& item : SplitText(value, ','))
    if (const auto parts = SplitText(item, ':'); parts.size() > 1) lists.emplace_back(parts[0], parts[1]);
  return lists;
}

static void FollowAnnouncements(const Pairs& header) {
  if (GetBriskletState() == AssetBundlesFeatureState::Ready) {
    std::vector<std::string> urls;
    const auto& used = Manifest_LoadRuntimeManifest().resourceInfos;
    for (const auto& [identity, version] :
         GetListIdentityAndNewVersionDescriptions(HeaderValue(header, AuthSettings::AUTH_RESPONSEHEADER_RESVERSION))) {
      if (std::none_of(used.begin(), used.end(),
                       [&](const AssetBundleListInfo& list) { return list.listIdentity == identity; }))
        continue;
      if (ShouldRequestOrNot answer = GetHooks().OnRequestNewAssetBundleList(identity, version); answer.doOrNot)
        urls.push_back(answer.url);
    }
    DownloadNewAssetBundleList(std::move(urls));
  }
  if (const std::string version = HeaderValue(header, AuthSettings::AUTH_RESPONSEHEADER_APPVERSION); !version.empty())
    GetHooks().OnNewAppRequested(version);
}

void HttpResponseHandling(std::string, Pairs responseHeader, int status, std::string data, std::string errorReason,
                          Callback<void(std::string)> succeeded, ReplyFailed failed) {
  if (*forceFailHttp) return failed(status, "intentional http failure.", {});
  if (*forceSetHttpCodeAsUnauthorized) status = AuthSettings::AUTH_HTTP_CODE_UNAUTHORIZED;
  if (status <= 0) return failed(status, errorReason, {});  // nobody answered
  BriskletStatus flags;
  flags.inMaintenance = CheckMaintenance(status);
  flags.isAuthFailed = CheckAuthFailed(status);
  if (status < 200 || status > 299) return failed(status, errorReason, flags);
  if (flags.inMaintenance || flags.isAuthFailed)
    return failed(status, "good status code but under maintenance or failed to auth or both.", flags);
  succeeded(std::move(data));
  FollowAnnouncements(responseHeader);
}

TaskOf<Verdict> Judge(std::string connectionId, Pairs responseHeader, int status, std::string errorReason,
                      std::string data) {
  Answer<Verdict> answer;
  const Callback<void(Verdict)> give = answer;
  GetHooks().httpResponseHandlingDelegate(
      std::move(connectionId), std::move(responseHeader), status, std::move(data), std::move(errorReason),
      {anyone, [give, status](std::string body) { give({true, status, {}, {}, std::move(body)}); }},
      {anyone, [give](int code, std::string reason, BriskletStatus flags) { give({false, code, reason, flags, {}}); }});
  co_return co_await answer;
}

TaskOf<HttpReply> Request(HttpRequest request, double timeoutSec, std::string timeoutText) {
  const DateTime deadline = Clock::Utc() + TimeSpan::OfSeconds(timeoutSec);
  Transfer transfer = Http::Send(std::move(request));
  while (!transfer.Done()) {
    if (timeoutSec > 0 && Clock::Utc() > deadline)
      co_return HttpReply{BackyardSettings::HTTP_TIMEOUT_CODE, timeoutText, {}, {}};
    co_await NextFrame();
  }
  co_return HttpReply{transfer.Status(), transfer.Error(), transfer.Headers(), std::move(transfer.Body())};
}

TaskOf<TextReply> FetchText(std::string url, Pairs requestHeader, std::string connectionId, double timeoutSec,
                            std::string timeoutText, std::string failureText) {
  HttpReply reply = co_await Request({.url = url, .headers = std::move(requestHeader)}, timeoutSec, timeoutText);
  if (reply.reason.empty() && (reply.status < 200 || reply.status > 299)) reply.reason = failureText;
  TextReply text;
  static_cast<Verdict&>(text) = co_await Judge(std::move(connectionId), std::move(reply.header), reply.status,
                                               std::move(reply.reason), std::move(reply.body));
  text.text = std::move(text.data);
  co_return text;
}
}  // namespace Brisklet
