#pragma once
#include "assetfw/facade.h"

namespace Brisklet {
struct HttpReply {
  int status = 0;      // 0: no answer
  std::string reason;  // why it has failed
  Pairs header;
  std::string body;

  bool Succeeded() const { return reason.empty() && status >= 200 && status <= 299; }
};

// Single requests with a time limit in seconds; 0: none.
namespace HTTPConnection {
TaskOf<HttpReply> Get(Pairs requestHeader, std::string url, double timeoutSec);
TaskOf<HttpReply> Post(Pairs requestHeader, std::string url, std::string body, double timeoutSec);
}  // namespace HTTPConnection

// What a response hook has made of a reply.
struct Verdict {
  bool good = false;
  int status = 0;
  std::string reason;
  BriskletStatus flags;
  std::string data;
};

// What all that download have in common: a hook that gives a request its header, and one that judges the reply.
class Downloader {
 public:
  // Without the first the header stays empty; without the second a status from 200 to 298 is good.
  explicit Downloader(RequestHeaderHook requestHeader = {}, ResponseHook responseHandling = {});

  // One that asks the facade's present hooks: that for its kind of request, and the one for all replies.
  static Downloader OfFacade(RequestHeaderHook Hooks::* requestHeader = nullptr);

  TaskOf<Verdict> Judge(std::string connectionId, HttpReply reply) const;

 protected:
  // The reasons that a fetch gives.
  struct Excuses {
    std::string timeout, refusal;
  };

  Pairs HeaderFor(const std::string& url) const { return requestHeader_(url, {}); }

  TaskOf<Verdict> FetchText(std::string url, const char* idPrefix, double timeoutSec, Excuses excuses) const;

 private:
  RequestHeaderHook requestHeader_;
  ResponseHook responseHandling_;
};
}  // namespace Brisklet
