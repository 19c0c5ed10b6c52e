#pragma once
#include <string>

// Fixed names and numbers of the framework.

namespace Brisklet {
namespace BackyardSettings {
inline constexpr int MAINTENANCE_CODE = 599;
inline constexpr double HTTP_TIMEOUT_SEC = 5;
inline constexpr int HTTP_TIMEOUT_CODE = 408;
inline constexpr const char* HTTP_CODE_ERROR_SUFFIX = "httpResponseCodeError:";
inline constexpr const char* HTTP_TIMEOUT_MESSAGE = "timeout. sec:";
}  // namespace BackyardSettings

namespace AuthSettings {
// A new version of the program is in the store.
inline constexpr const char* AUTH_RESPONSEHEADER_APPVERSION = "appversion";

// Lists have newer versions: "main_assets:1.0.1,other:3".
inline constexpr const char* AUTH_RESPONSEHEADER_RESVERSION = "resversion";

inline constexpr const char* AUTH_CONNECTIONID_BOOT_PREFIX = "boot_";
inline constexpr const char* AUTH_CONNECTIONID_REFRESH_TOKEN_PREFIX = "ref_token_";
inline constexpr const char* AUTH_STORED_FRAMEWORK_DOMAIN = "framework";
inline constexpr const char* AUTH_STORED_TOKEN_FILENAME = "token.brisklet";
inline constexpr int AUTH_FIRSTBOOT_MAX_RETRY_COUNT = 3;
inline constexpr int AUTH_TOKENREFRESH_MAX_RETRY_COUNT = 3;
inline constexpr int AUTH_HTTP_CODE_UNAUTHORIZED = 401;
inline constexpr int BRISKLET_HTTP_CODE_INTERNAL_UNAUTHORIZED = 10401;
inline constexpr int FORCE_FAIL_FIRSTBOOT_CODE = 499;

// The setting `auth_url`: one service gives the first token and the next ones. "": there is none.
std::string AUTH_URL_BOOT();
std::string AUTH_URL_REFRESH_TOKEN();

// The setting `auth_key`, with which the first token is asked for.
std::string AUTH_BOOT();
}  // namespace AuthSettings

namespace AssetBundlesSettings {
inline constexpr const char* ASSETBUNDLES_LIST_STORED_DOMAIN = "assetbundles";
inline constexpr const char* PLATFORM_STR = "Android";
inline constexpr const char* ASSETBUNDLES_ASSETBUNDLELIST_PREFIX = "assetbundlelist_";
inline constexpr const char* ASSETBUNDLES_DOWNLOAD_PREFIX = "assetbundle_";
inline constexpr const char* ASSETBUNDLES_PRELOADLIST_PREFIX = "preloadlist_";
inline constexpr const char* ASSETBUNDLES_PRELOADBUNDLE_PREFIX = "preloadassetbundle_";

inline constexpr double TIMEOUT_SEC = 300;

// The setting `preload_lists`: where lists lie that are preloaded by name.
std::string ASSETBUNDLES_URL_DOWNLOAD_PRELOADLIST();

// How long the server may be silent about a bundle or a list; a run takes as long as it takes.
inline constexpr double PRELOAD_TIMEOUT_SEC = 60;
}  // namespace AssetBundlesSettings

namespace MaintenanceSettings {
inline constexpr const char* MAINTENANCE_URL = "/webview/maintenance";  // of the game server
inline constexpr const char* MAINTENANCE_PREFIX = "maintenance_";
}  // namespace MaintenanceSettings

namespace AppSettings {
inline constexpr const char* APP_STORED_RUNTIME_MANIFEST_DOMAIN = "app";
inline constexpr const char* APP_STORED_RUNTIME_MANIFEST_FILENAME = "app.runtimemanifest";
}  // namespace AppSettings
}  // namespace Brisklet
