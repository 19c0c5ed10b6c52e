#include "net/www_manager.h"
#include <fmt/format.h>
#include "assets/loading_manager.h"
#include "net/network_config.h"

namespace {
constexpr double Patience = 60;  // seconds until a silent server counts as none

// Server and file, for the log. What stands between them may be the local server's secret.
std::string Shortened(const std::string& url) {
  const auto parts = Http::Split(url);
  if (!parts) return "\"" + url + "\"";
  const std::string port = parts->port ? fmt::format(":{}", parts->port) : "";
  return fmt::format("{}://{}{} ({})", parts->scheme, parts->host, port, url.substr(url.rfind('/') + 1));
}

Task Fetch(std::string url, Pairs form, WWWManager::Done done, Callback<void()> failed) {
  LoadingManager::AddProgressCurrentCount();
  Log::Debug(Shortened(url));
  Transfer transfer = Http::Send({.url = url, .post = true, .form = std::move(form), .timeout = Patience});
  while (!transfer.Done()) co_await NextFrame();
  if (transfer.Good())
    done(transfer.Status(), std::move(transfer.Body()));
  else {
    Log::Debug(Shortened(url) + ": " + std::to_string(transfer.Status()));
    if (transfer.Status() == 0) Log::Error("no answer from " + Shortened(url) + ": " + transfer.Error());
    failed();
  }
  LoadingManager::AddProgressMaxCount();
}
}  // namespace

void WWWManager::Request(std::string path, Pairs form, Done done, Callback<void()> failed) {
  Instance().StartTask(
      Fetch(Network::NetworkConfig::GetURL() + "/" + path, std::move(form), std::move(done), std::move(failed)));
}

void WWWManager::RequestFromAssetBundle(std::string path, Pairs form, Done done, Callback<void()> failed) {
  Instance().StartTask(Fetch(Network::NetworkConfig::GetAssetBundleURL() + "/" + path, std::move(form), std::move(done),
                             std::move(failed)));
}
