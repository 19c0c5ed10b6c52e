#pragma once
// A game server of a test's own: the real local server with a fresh player file, gone with the object.
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "app/local_server.h"

class DemoServer {
 public:
  using Form = std::vector<std::pair<std::string, std::string>>;

  // More words for its command line: "--seed", "1".
  explicit DemoServer(std::vector<std::string> options = {});

  ~DemoServer();
  DemoServer(const DemoServer&) = delete;
  static inline std::string program = "funfair-server";  // beside the test program

  // "http://127.0.0.1:40123".
  const std::string& url() const { return server_->Url(); }

  // Nobody answers any more.
  void stop();

  // With the same players, at another address.
  void restart();

  // A request by hand, unpacked: post("demo/fail", {{"path", "shop/purchase"}, {"status", "500"}, {"late", "1"}})
  std::string post(const std::string& path, const Form& form = {}) const;
  std::string get(const std::string& path) const;

 private:
  std::string folder_;
  std::vector<std::string> options_;
  std::unique_ptr<LocalServer> server_;
};
