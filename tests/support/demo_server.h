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
  explicit DemoServer(std::vector<std::string> options = {});                  // more words for its command line: "--seed", "1"
  ~DemoServer();
  DemoServer(const DemoServer&) = delete;
  static inline std::string program = "funfair-server";      // beside the test program

  const std::string& url() const { return server_->Url(); }            // "http://127.0.0.1:40123"
  void stop();                                               // nobody answers any more
  void restart();                                            // with the same players, at another address
  // A request by hand, unpacked: post("demo/fail", {{"path", "shop/purchase"}, {"status", "500"}, {"late", "1"}})
  std::string post(const std::string& path, const Form& form = {}) const;
  std::string get(const std::string& path) const;

 private:
  std::string folder_;
  std::vector<std::string> options_;
  std::unique_ptr<LocalServer> server_;
};
