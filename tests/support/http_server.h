#pragma once
// A small HTTP server for tests, on its own thread: add handlers to `http`, then Start().
#include <httplib.h>
#include <atomic>
#include <string>
#include <thread>

class TestServer {
 public:
  ~TestServer() {
    if (thread_.joinable()) {
      http.stop();
      thread_.join();
    }
  }

  // Its address, without "/" at the end.
  std::string Start() {
    http.set_tcp_nodelay(true);
    http.set_keep_alive_max_count(1);  // or it waits for our open connections when it stops
    const int port = http.bind_to_any_port("127.0.0.1");
    thread_ = std::thread([this] { http.listen_after_bind(); });
    while (!http.is_running()) std::this_thread::yield();  // a stop before that would be lost
    return "http://127.0.0.1:" + std::to_string(port);
  }

  httplib::Server http;

 private:
  std::thread thread_;
};
