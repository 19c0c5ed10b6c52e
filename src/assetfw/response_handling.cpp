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

bool IsMaintenance(int status) { return *forceMaintenance || IsUnderMaintenance(status); }

bool IsAuthFailed(int status) { return *forceFailAuthentication || IsUnauthorized(status); }

static bool CheckMaintenance(int status) {
  if (!IsMaintenance(status)) return false;
  Commit(GetHooks().onMaintenanceAction());
  return true;
}

static bool CheckAuthFailed(int status) {
  if (!IsAuthFailed(status)) return false;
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
    const auto used = LoadAppUsingAssetBundleListIdentities();
    for (const auto& [identity, version] :
         GetListIdentityAndNewVersionDescriptions(HeaderValue(header, AuthSettings::AUTH_RESPONSEHEADER_RESVERSION))) {
      if (std::ranges::count(used, identity) == 0) continue;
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
}  // namespace Brisklet
