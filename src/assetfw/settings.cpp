#include "assetfw/settings.h"

#include "app/engine.h"

namespace Brisklet {
std::string AuthSettings::AUTH_URL_BOOT() { return Config::Text("auth_url"); }

std::string AuthSettings::AUTH_URL_REFRESH_TOKEN() { return AUTH_URL_BOOT(); }

std::string AuthSettings::AUTH_BOOT() { return Config::Text("auth_key"); }

std::string AssetBundlesSettings::ASSETBUNDLES_URL_DOWNLOAD_PRELOADLIST() { return Config::Text("preload_lists"); }
}  // namespace Brisklet
