/*
 * Runs a local server on a player file in a temporary folder and sends it requests through curl.
 * The file outlives stop() and restart() and goes with the object. Between those two calls there
 * is no server, so url(), post() and get() must not be used.
 */
#include "support/demo_server.h"
#include <curl/curl.h>
#include <filesystem>
#include <stdexcept>

#include "support/temporary_folder.h"

namespace fs = std::filesystem;

DemoServer::DemoServer(std::vector<std::string> options) : options_(std::move(options)) {
  options_.insert(options_.end(), {"--test", "--no-tutorial"});
  folder_ = NewTemporaryFolder();
  restart();
}

DemoServer::~DemoServer() {
  // The server has to be gone before its folder is removed.
  stop();
  std::error_code ignored;
  fs::remove_all(folder_, ignored);
}

void DemoServer::restart() {
  stop();
  server_ = std::make_unique<LocalServer>(folder_ + "/state.db", options_, program);
  if (url().empty()) throw std::runtime_error("funfair-server does not start");
}

void DemoServer::stop() { server_.reset(); }

static std::string Fetch(const std::string& url, const std::string* body) {
  CURL* curl = curl_easy_init();
  std::string answer;
  curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
  curl_easy_setopt(curl, CURLOPT_NOPROXY, "*");
  curl_easy_setopt(curl, CURLOPT_PATH_AS_IS, 1L);
  // curl does not copy the body, so it must live until the transfer is done. Without one the
  // request is a GET.
  if (body) curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body->c_str());
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, &answer);
  curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, +[](char* bytes, std::size_t one, std::size_t count, void* to) {
    static_cast<std::string*>(to)->append(bytes, one * count);
    return one * count;
  });
  curl_easy_perform(curl);
  curl_easy_cleanup(curl);
  return answer;
}

std::string DemoServer::post(const std::string& path, const Form& form) const {
  std::string body;
  for (auto& [name, value] : form) {
    char* text = curl_easy_escape(nullptr, value.data(), int(value.size()));
    // Only values are escaped: shop/purchase becomes shop%2Fpurchase, while names go out as they
    // are.
    body += (body.empty() ? "" : "&") + name + "=" + text;
    curl_free(text);
  }
  return Fetch(url() + "/" + path, &body);
}

std::string DemoServer::get(const std::string& path) const { return Fetch(url() + "/" + path, nullptr); }
