#pragma once
// Requests that the frame loop polls.
#include <optional>

#include "engine/core.h"

namespace engine {
using Pairs = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
  std::string url = {};
  bool post = false;      // needed only for a POST without fields and body
  Pairs form = {};        // POST fields in this order; a name may come twice
  std::string body = {};  // POST bytes, when there is no form
  Pairs headers = {};
  std::string range = {};  // "0-499", "500-"
  std::string file = {};   // the body goes here instead of into memory
  double timeout = 0;      // seconds of Clock::realTime; 0 = none
};

// move-only; dropping it aborts the request.
class Transfer {
 public:
  Transfer() = default;

  Transfer(Transfer&& o) noexcept : state_(std::exchange(o.state_, nullptr)) {}

  Transfer& operator=(Transfer&& o) noexcept {
    std::swap(state_, o.state_);
    return *this;
  }

  ~Transfer();
  bool Done() const;

  // The first header is here.
  bool Answered() const;

  // 0..1 of the body.
  float Progress() const;

  // 0: no answer.
  int Status() const;

  bool Good() const { return Status() >= 200 && Status() < 300; }

  // Why there was none; empty for every HTTP status.
  const std::string& Error() const;

  // The file could not be written.
  bool NoSpace() const;

  // Any letter case; "" when absent.
  std::string Header(std::string_view name) const;

  // All, in order: Set-Cookie may come several times.
  const Pairs& Headers() const;

  std::string& Body();

 private:
  friend struct HttpTransfer;
  struct HttpTransfer* state_ = nullptr;
};

// Decoded.
struct Url {
  std::string scheme, host;
  int port = 0;
  std::string path;
  Pairs query;
};

namespace Http {
Transfer Send(HttpRequest);

// Once a frame, by the frame loop.
void Poll(double spare);

// Once a frame in tests.
void Settle(double seconds = 30);

std::optional<Url> Split(std::string_view);

// While it lives, Loop::Step polls without waiting.
struct LetTimeRun {
  LetTimeRun();
  ~LetTimeRun();
};
}  // namespace Http
}  // namespace engine
