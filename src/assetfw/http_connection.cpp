#include "assetfw/http_connection.h"

#include <fmt/format.h>

namespace Brisklet {
static TaskOf<HttpReply> Request(HttpRequest request, double timeoutSec, std::string timeoutText) {
  double heard = Clock::realTime;
  std::size_t arrived = 0;
  Transfer transfer = Http::Send(std::move(request));
  while (!transfer.Done()) {
    // A slow line is no silent server: whatever arrives gives it the whole time again.
    const std::size_t now = transfer.Headers().size() + transfer.Body().size();
    if (std::exchange(arrived, now) != now) heard = Clock::realTime;
    if (timeoutSec > 0 && Clock::realTime > heard + timeoutSec)
      co_return HttpReply{BackyardSettings::HTTP_TIMEOUT_CODE, timeoutText, {}, {}};
    co_await NextFrame();
  }
  co_return HttpReply{transfer.Status(), transfer.Error(), transfer.Headers(), std::move(transfer.Body())};
}

static TaskOf<HttpReply> Connect(HttpRequest request, double timeoutSec) {
  using namespace BackyardSettings;
  HttpReply reply =
      co_await Request(std::move(request), timeoutSec, fmt::format("{}{}", HTTP_TIMEOUT_MESSAGE, timeoutSec));
  if (!reply.Succeeded() && reply.reason.empty()) reply.reason = HTTP_CODE_ERROR_SUFFIX + reply.body;
  co_return reply;
}

TaskOf<HttpReply> HTTPConnection::Get(Pairs requestHeader, std::string url, double timeoutSec) {
  return Connect({.url = std::move(url), .headers = std::move(requestHeader)}, timeoutSec);
}

TaskOf<HttpReply> HTTPConnection::Post(Pairs requestHeader, std::string url, std::string body, double timeoutSec) {
  return Connect({.url = std::move(url), .post = true, .body = std::move(body), .headers = std::move(requestHeader)},
                 timeoutSec);
}

// ---- downloaders ----------------------------------------------------------------------------------------------------
static Pairs BasicRequestHeaderDelegate(std::string, Pairs header) { return header; }

static void BasicResponseHandlingDelegate(std::string, Pairs, int status, std::string data, std::string errorReason,
                                          Callback<void(std::string)> succeeded, ReplyFailed failed) {
  if (status >= 200 && status < 299) return succeeded(std::move(data));
  failed(status, std::move(errorReason), {});
}

Downloader::Downloader(RequestHeaderHook requestHeader, ResponseHook responseHandling)
    : requestHeader_(std::move(requestHeader)), responseHandling_(std::move(responseHandling)) {
  if (!requestHeader_) requestHeader_ = {anyone, &BasicRequestHeaderDelegate};
  if (!responseHandling_) responseHandling_ = {anyone, &BasicResponseHandlingDelegate};
}

Downloader Downloader::OfFacade(RequestHeaderHook Hooks::* requestHeader) {
  const auto ask = [requestHeader](std::string url, Pairs header) {
    return requestHeader ? (GetHooks().*requestHeader)(std::move(url), std::move(header)) : header;
  };
  const auto judge = [](std::string connectionId, Pairs header, int status, std::string data, std::string errorReason,
                        Callback<void(std::string)> succeeded, ReplyFailed failed) {
    GetHooks().httpResponseHandlingDelegate(connectionId, header, status, std::move(data), errorReason, succeeded,
                                            failed);
  };
  return Downloader({anyone, ask}, {anyone, judge});
}

TaskOf<Verdict> Downloader::Judge(std::string connectionId, HttpReply reply) const {
  Answer<Verdict> answer;
  const Callback<void(Verdict)> give = answer;
  const auto succeeded = [give, status = reply.status](std::string body) {
    give({true, status, {}, {}, std::move(body)});
  };
  const auto failed = [give](int code, std::string reason, BriskletStatus flags) {
    give({false, code, reason, flags, {}});
  };
  responseHandling_(connectionId, reply.header, reply.status, std::move(reply.body), reply.reason, {anyone, succeeded},
                    {anyone, failed});
  co_return co_await answer;
}

TaskOf<Verdict> Downloader::FetchText(std::string url, const char* idPrefix, double timeoutSec, Excuses excuses) const {
  HttpReply reply = co_await Request({.url = url, .headers = HeaderFor(url)}, timeoutSec, excuses.timeout);
  if (!reply.Succeeded() && reply.reason.empty()) reply.reason = excuses.refusal;
  co_return co_await Judge(idPrefix + NewId(), std::move(reply));
}
}  // namespace Brisklet
