#pragma once
// Requests that the frame loop polls.
#include <optional>

#include "engine/core.h"

namespace engine {
using Pairs = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string url = {};
  bool post = false;                                         // needed only for a POST without fields and body
  Pairs form = {};                                           // POST fields in this order; a name may come twice
  std::string body = {};                                     // POST bytes, when there is no form
  Pairs headers = {};
  std::string range = {};                                    // "0-499", "500-"
  std::string file = {};                                     // the body goes here instead of into memory
  double timeout = 0;                                        // seconds of Clock::realTime; 0 = none
};
class Transfer {                                             // move-only; dropping it aborts the request
 public:
  Transfer() = default;
  Transfer(Transfer&& o) noexcept : state_(std::exchange(o.state_, nullptr)) {}
  Transfer& operator=(Transfer&& o) noexcept { std::swap(state_, o.state_); return *this; }
  ~Transfer();
  bool Done() const;
  bool Answered() const;                                     // the first header is here
  float Progress() const;                                    // 0..1 of the body
  int Status() const;                                        // 0: no answer
  bool Good() const { return Status() >= 200 && Status() < 300; }
  const std::string& Error() const;                          // why there was none; empty for every HTTP status
  bool NoSpace() const;                                      // the file could not be written
  std::string Header(std::string_view name) const;           // any letter case; "" when absent
  const Pairs& Headers() const;                              // all, in order: Set-Cookie may come several times
  std::string& Body();
 private:
  friend struct HttpTransfer;
  struct HttpTransfer* state_ = nullptr;
};
struct Url { std::string scheme, host; int port = 0; std::string path; Pairs query; };     // decoded
namespace Http {
Transfer Send(HttpRequest);
void Poll(double spare);                                     // once a frame, by the frame loop
void Settle(double seconds = 30);                            // once a frame in tests
std::optional<Url> Split(std::string_view);
struct LetTimeRun { LetTimeRun(); ~LetTimeRun(); };          // while it lives, Loop::Step polls without waiting
}
}  // namespace engine
