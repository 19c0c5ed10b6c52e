#include "net/www_manager.h"
#include "assets/loading_manager.h"
#include "engine/data/addresses.h"
#include "net/network_config.h"

namespace {
constexpr double Patience = 60;  // seconds until a silent server counts as none

Task Fetch(std::string url, Pairs form, WWWManager::Done done, Callback<void()> failed) {
  LoadingManager::AddProgressMaxCount();
  Log::Debug(Http::Shortened(url));
  Transfer transfer = Http::Send({.url = url, .post = true, .form = std::move(form), .timeout = Patience});
  while (!transfer.Done()) co_await NextFrame();
  if (transfer.Good())
    done(transfer.Status(), std::move(transfer.Body()));
  else {
    Log::Debug(Http::Shortened(url) + ": " + std::to_string(transfer.Status()));
    if (transfer.Status() == 0) Log::Error("no answer from " + Http::Shortened(url) + ": " + transfer.Error());
    failed();
  }
  LoadingManager::AddProgressCurrentCount();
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
