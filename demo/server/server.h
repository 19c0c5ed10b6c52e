#pragma once
// What is behind the HTTP server: requests, plain files, pages, the bundles of the asset server, and the controls of
// tests.
#include <fstream>
#include <memory>
#include <mutex>
#include <optional>
#include "server/call.h"

namespace demo {
struct Options {
  // Tables and pages; what the packer made; the state file.
  std::string demo = FUNFAIR_DEMO, world = FUNFAIR_WORLD, state;

  bool test = false, tutorial = true;
  bool developer = false;  // "debug/…" and "battle/update" are taken; also with `test`
  std::int64_t seed = 0;
  HeadStart headStart = HeadStart::None;
};

// The client's addresses have "//" in them and a "?" at their end.
std::string plainPath(std::string_view address);

// Answers requests, pages and files; HTTP itself is the business of main.cpp.
class Server {
 public:
  struct Reply {
    int status = 200;
    std::string body = {}, type = "application/json";
    Call::Form headers = {};
    std::shared_ptr<std::ifstream> file = {};  // what is in it takes the place of `body`
  };

  explicit Server(const Options& options);

  // A request that was carried out but reported as failed gets its true reply when it comes again at once.
  Reply post(const std::string& path, const Call::Form& form);

  // The session is sent for web pages.
  Reply get(const std::string& path, const Call::Form& query, const std::string& session = "");

  std::string scriptKey() const;

  // Lets the present request finish, puts everything into the state file itself, and ends the process.
  [[noreturn]] void end();

 private:
  struct Fault {
    int status = 0, times = 1, wait = 0;
    bool late = false;
    std::string reply = {}, header = {};
  };

  struct Answered {
    std::string path;
    Call::Form form;
    Reply reply;
  };

  bool control(const std::string& path, const Call::Form& form, Reply& reply);
  template <class Answer>
  Reply faulty(const std::string& path, const Call::Form& form, Answer answer);
  Reply run(const std::string& path, const Handler& handler, const Call::Form& form);
  std::int64_t player(const std::string& path, const Call::Form& form, std::string& secret);
  std::string masterData(const Call::Form& form);
  std::string hashes();
  std::string scripts();
  Reply file(const std::string& path);
  Reply page(const std::string& name, const Call::Form& query, const std::string& session);

  Options options_;
  World world_;
  Store store_;
  std::mutex lock_;
  std::map<std::string, Fault> faults_;
  // One is enough: a game sends nothing else until its request is through or given up.
  std::optional<Answered> undelivered_;
  std::mt19937_64 markedRandom_;
  std::map<std::string, std::int64_t> sessions_;                // players by the cookie of their login
  std::map<std::string, std::string, std::less<>> tableTexts_;  // master tables as they travel, made once
};
}  // namespace demo
