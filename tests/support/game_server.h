#pragma once
// A game server whose answers a test writes itself, and which remembers what it was asked. For a whole world:
// demo_server.h.
#include <map>
#include <mutex>
#include "engine/data.h"
#include "support/http_server.h"

class GameServer {
 public:
  GameServer() {
    server_.http.Post(
        ".*", [this](const httplib::Request& request, httplib::Response& response) { Answer(request, response); });
    url = server_.Start();
    engine::Config::Set("server", url);
    engine::Config::Set("assets", url);
  }

  ~GameServer() { silent = false; }

  // The next answer to that path, packed as the game's server does; the last one is given until there is a new one.
  // Without any: {}.
  void Reply(const std::string& path, const std::string& json, int status = 200) {
    Raw(path, engine::Gzip(json).substr(8), status);
  }

  void Raw(const std::string& path, std::string body, int status = 200) {
    std::lock_guard lock(mutex_);
    answers_[path].push_back({std::move(body), status, false});
  }

  // Since the last time: "deck/get user_id=3".
  std::vector<std::string> Calls() {
    std::lock_guard lock(mutex_);
    return std::exchange(calls_, {});
  }

  std::string url, cookie;
  std::atomic<bool> silent = false;  // takes requests and does not answer
 private:
  struct Given {
    std::string body;
    int status;
    bool used;
  };

  void Answer(const httplib::Request& request, httplib::Response& response) {
    while (silent) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    std::lock_guard lock(mutex_);
    std::string path = request.path.substr(1);
    calls_.push_back(request.body.empty() ? path : path + " " + request.body);
    auto& waiting = answers_[path];
    if (waiting.size() > 1 && waiting.front().used) waiting.erase(waiting.begin());
    if (waiting.empty()) waiting.push_back({engine::Gzip("{}").substr(8), 200, false});
    Given& given = waiting.front();
    given.used = true;
    response.status = given.status;
    response.set_content(given.body, "application/octet-stream");
    if (!cookie.empty()) response.set_header("Set-Cookie", cookie);
  }

  std::mutex mutex_;
  std::map<std::string, std::vector<Given>> answers_;
  std::vector<std::string> calls_;
  TestServer server_;  // the last member: it stops before what its answers need goes
};
