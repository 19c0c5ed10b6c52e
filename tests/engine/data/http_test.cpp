#include <gtest/gtest.h>
#include <sys/resource.h>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include "engine/data.h"
#include "engine/data/addresses.h"
#include "support/folder_test.h"
#include "support/http_server.h"
using namespace engine;

// A server that tells what it got.
class HttpTest : public FolderTest {
 protected:
  HttpTest() {
    server.http.Post("/echo", [](const httplib::Request& r, httplib::Response& w) {
      w.set_content(r.get_header_value("Content-Type") + "|" + r.get_header_value("own") + "|" + r.body, "text/plain");
      w.set_header("Set-Cookie", "a=1");
      w.headers.emplace("Set-Cookie", "b=2");
    });
    server.http.Get("/target.*",
                    [](const httplib::Request& r, httplib::Response& w) { w.set_content(r.target, "text/plain"); });
    server.http.Get("/data", [](const httplib::Request&, httplib::Response& w) {
      w.set_content(std::string(300000, 'd') + "end", "text/plain");
    });
    server.http.Get("/fail", [](const httplib::Request&, httplib::Response& w) {
      w.status = 500;
      w.set_content("reason", "text/plain");
    });
    server.http.Get("/moved", [](const httplib::Request&, httplib::Response& w) { w.set_redirect("/data"); });
    server.http.Get("/slow", [this](const httplib::Request&, httplib::Response&) {
      while (!enough) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    base = server.Start();
  }

  ~HttpTest() override {
    enough = true;
    Loop::Reset();
  }

  Transfer Answer(HttpRequest r) {
    auto t = Http::Send(std::move(r));
    EXPECT_FALSE(t.Done());
    Loop::Step(1 / 60.0);
    EXPECT_TRUE(t.Done());
    return t;
  }  // exactly one frame later

  std::string base;
  std::atomic<bool> enough = false;
  TestServer server;
};

TEST_F(HttpTest, AFormArrivesInItsOrder) {
  auto t = Answer(
      {.url = base + "/echo", .form = {{"b", "1 2"}, {"a", "桜&="}, {"b", ""}}, .headers = {{"own", "x\r\ny: z"}}});
  EXPECT_EQ(t.Body(), "application/x-www-form-urlencoded|xy: z|b=1%202&a=%E6%A1%9C%26%3D&b=");
  EXPECT_EQ(t.Header("content-TYPE"), "text/plain");
  EXPECT_EQ(std::count_if(t.Headers().begin(), t.Headers().end(), [](auto& h) { return h.first == "Set-Cookie"; }), 2);
  EXPECT_EQ(Answer({.url = base + "/echo", .body = std::string("\0\x01", 2)}).Body().substr(35),
            std::string("\0\x01", 2));
  EXPECT_EQ(Answer({.url = base + "/echo", .post = true}).Status(), 200);
}

TEST_F(HttpTest, TheAddressGoesOutAsWritten) {
  for (std::string path : {"/target//a/../b?", "/target?x=%20&y=a+b", "/target/%E6%A1%9C"})
    EXPECT_EQ(Answer({.url = base + path}).Body(), path);
  auto url = Http::Split("https://a.example:8443/p%20q/?x=1%262&y");
  ASSERT_TRUE(url);
  EXPECT_EQ(url->scheme + "|" + url->host + "|" + std::to_string(url->port) + "|" + url->path + "|" +
                url->query[0].second + "|" + url->query[1].first,
            "https|a.example|8443|/p q/|1&2|y");
  EXPECT_FALSE(Http::Split("no address"));
}

TEST_F(HttpTest, TheServerOfAnAddressIsTheOneThatGetsTheRequest) {
  for (auto [address, server] :
       std::vector<std::pair<std::string, std::string>>{{"https://home/a?b", "https://home"},
                                                        {"https://HOME:8443", "https://home:8443"},
                                                        {"https://home\\@stranger/x.png", "https://stranger"},
                                                        {"https://home:443@stranger:80/", "https://stranger:80"},
                                                        {"app:close", ""}})
    EXPECT_EQ(Http::Origin(address), server) << address;
}

TEST_F(HttpTest, AnAnswerWithoutEndIsGivenUp) {
  server.http.Get("/endless", [](const httplib::Request&, httplib::Response& reply) {
    reply.set_chunked_content_provider("text/plain", [](std::size_t, httplib::DataSink& to) {
      static const std::string piece(1 << 20, 'x');
      return to.write(piece.data(), piece.size());
    });
  });
  EXPECT_EQ(Answer({.url = base + "/endless"}).Error(), "the answer is too large");
}

TEST_F(HttpTest, AnErrorStatusIsAnAnswer) {
  auto t = Answer({.url = base + "/fail", .file = folder + "/fail"});
  EXPECT_EQ(std::to_string(t.Status()) + t.Error() + t.Body(), "500reason");
  EXPECT_EQ(Answer({.url = base + "/moved"}).Status(), 302);
  EXPECT_EQ(Answer({.url = base + "/data", .range = "300000-"}).Body(), "end");
  EXPECT_TRUE(ListFiles(folder).empty());
}

TEST_F(HttpTest, NothingLeavesTheMachineInTheClear) {
  for (std::string url :
       {"http://example.com/", "http://127.0.0.1:80@example.com/", "http://127.0.0.1.example.com:80/",
        "http://localhost/", "ftp://127.0.0.1:21/", "file:///etc/passwd", "", "http://127.0.0.1:1/"}) {
    auto t = Answer({.url = url});
    EXPECT_EQ(t.Status(), 0) << url;
    EXPECT_FALSE(t.Error().empty()) << url;
  }
}

TEST_F(HttpTest, AFileAppearsOnlyWhenItIsComplete) {
  WriteFile(folder + "/.file.1.part", "left by a run that was killed");
  auto t = Answer({.url = base + "/data", .file = folder + "/new/file"});
  EXPECT_EQ(ReadFile(folder + "/new/file")->size(), 300003u);
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit full{100000, RLIM_INFINITY}, free{RLIM_INFINITY, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &full);
  t = Answer({.url = base + "/data", .file = folder + "/full"});
  setrlimit(RLIMIT_FSIZE, &free);
  EXPECT_TRUE(t.NoSpace());
  EXPECT_EQ(t.Status(), 0);
  { auto dropped = Http::Send({.url = base + "/data", .file = folder + "/dropped"}); }
  int files = 0;
  for (auto& f : std::filesystem::recursive_directory_iterator(folder)) files += f.is_regular_file();
  EXPECT_EQ(files, 1);
}

TEST_F(HttpTest, ASilentServerEndsAtTheTimeLimit) {
  Http::LetTimeRun guard;
  auto t = Http::Send({.url = base + "/slow", .timeout = 2});
  for (int i = 0; i < 119; ++i) Loop::Step(1 / 60.0);
  EXPECT_FALSE(t.Done());
  EXPECT_FALSE(t.Answered());
  for (int i = 0; i < 3; ++i) Loop::Step(1 / 60.0);
  EXPECT_TRUE(t.Done());
  EXPECT_EQ(t.Status(), 0);
}

TEST_F(HttpTest, APostIsNotSentAgainWhenItsKeptConnectionClosesWithoutAReply) {
  const int listener = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
  socklen_t length = sizeof address;
  ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), length), 0);
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
  listen(listener, 4);

  // Answers the first request of each connection, and hangs up after the second.
  std::atomic<int> requests = 0;
  std::thread peer([&] {
    constexpr std::string_view reply = "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
    char bytes[1024];
    for (int link; (link = accept(listener, nullptr, nullptr)) >= 0; close(link)) {
      if (recv(link, bytes, sizeof bytes, 0) <= 0) continue;
      ++requests;
      send(link, reply.data(), reply.size(), MSG_NOSIGNAL);
      const timeval moment{2, 0};
      setsockopt(link, SOL_SOCKET, SO_RCVTIMEO, &moment, sizeof moment);
      if (recv(link, bytes, sizeof bytes, 0) > 0) ++requests;
    }
  });
  const HttpRequest draw{.url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/draw", .post = true};
  EXPECT_EQ(Answer(draw).Status(), 200);
  EXPECT_EQ(Answer(draw).Status(), 0);
  shutdown(listener, SHUT_RDWR);
  peer.join();
  close(listener);
  EXPECT_EQ(requests, 2);
}
