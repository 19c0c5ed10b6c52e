#include "net/network_config.h"

REGISTER(VersionHost, void)

static std::string Base(const char* setting) {
  std::string base = Config::Text(setting);
  return *Network::NetworkConfig::isApplying ? Config::Text("staging", base) : base;
}

std::string Network::NetworkConfig::GetURL() { return Base("server"); }

std::string Network::NetworkConfig::GetAssetBundleURL() { return Base("assets"); }

void Network::NetworkConfig::SetURL(const std::string& url) { Prefs().Set("server_url", url); }

static std::string NotedOr(const char* setting) {
  const std::string noted = Prefs().Text("server_url");
  return noted.empty() ? Config::Text(setting) : noted;
}

std::string Network::NetworkConfig::apiUrl() { return NotedOr("server"); }

std::string Network::NetworkConfig::assetUrl() { return NotedOr("assets"); }

std::string VersionManager::GetAppVersionName() { return Phone::Version(); }

std::string VersionManager::GetAppVersion() { return Phone::Version(); }

namespace Utility::URLManager {
namespace {
struct Page {
  const char *address, *title;
};

// In the order of UrlType.
constexpr Page pages[] = {
    {"/webview/test", "問い合わせ"},
    {"/webview/newslist?tab_id=", "おしらせ"},
    {"/webview/news?id=", "おしらせ"},
    {"/webview/term", "利用規約"},
    {"/webview/fund", "資金決済法に基づく表示"},
    {"/webview/scc", "特定商取引法に基づく表示"},
    {"/webview/privacy_policy", "問い合わせ"},
    {"/webview/contact", "問い合わせ"},
    {"/webview/ratio", "提供割合"},
    {"/webview/scout", ""},
    {"/webview/box_content_detail", ""},
    {"/webview/helplist", "問い合わせ"},
    {"/webview/questions", "よくあるご質問"},
    {"/webview/maintenance", "メンテナンスのおしらせ"},
    {"/webview/helplist", "問い合わせ"},
    {"/webview/inquiry", "問い合わせの前に"},
    {"/webview/test", "利用規約"},
    {"/webview/right_notation", "重要表記について"},
    {"/webview/privacy_policy", "プライバシーポリシー"},
};

Page Find(UrlType type) {
  bool known = int(type) >= 0 && int(type) < int(std::size(pages));
  return known ? pages[int(type)] : Page{"", ""};
}

std::string OrLogged(std::string text) {
  if (text.empty()) Log::Error("WebView の URL が未定義");
  return text;
}
}  // namespace

std::string GetWebViewURL(UrlType type) {
  std::string address = OrLogged(Find(type).address);
  if (address.empty()) return {};
  if (type == UrlType::GetNews) address += std::to_string(std::exchange(*NewsListId, 0));
  if (type == UrlType::GetSpecifiedNews) address += std::to_string(std::exchange(*specifiedNewsId, 0));
  return Network::NetworkConfig::GetURL() + address;
}

std::string GetTitle(UrlType type) { return OrLogged(Find(type).title); }
}  // namespace Utility::URLManager
