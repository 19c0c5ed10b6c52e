// HTTP through libcurl, polled by the frame loop: no thread, no callback into the game.
#include <curl/curl.h>
#include <strings.h>
#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <set>
#include "engine/core/internal.h"
#include "engine/core/library.h"
#include "engine/data.h"
#include "engine/data/addresses.h"
#include "engine/data/slow_line.h"

namespace engine {
struct HttpTransfer {
  CURL* easy = nullptr;  // until it has ended
  curl_slist* headerList = nullptr;
  HttpRequest request;
  std::string form, body, error, part;
  Pairs headers;
  FILE* file = nullptr;
  int status = 0;
  std::size_t received = 0;  // bytes
  bool answered = false, done = false, noSpace = false, tooLarge = false;
  bool sent = false;
  double deadline = 0, heard = 0;
  double heldUntil = 0;  // by DelayReplies

  ~HttpTransfer() {
    if (!done) End(0, "given up");
  }

  void End(int newStatus, std::string why);
  bool OpenPart();

  static Transfer Hand(HttpTransfer* s) {
    Transfer t;
    t.state_ = s;
    return t;
  }
};

namespace {
void NeedCurl() { [[maybe_unused]] static const bool open = OpenLibraries({"curl"}); }

// Keeps its connections for the whole run.
CURLM* Multi() {
  NeedCurl();
  static CURLM* multi = [] {
    constexpr long kConnectionsToAHost = 8;  // further transfers wait for one: a burst must not flood the server
    CURLM* made = curl_multi_init();
    curl_multi_setopt(made, CURLMOPT_MAX_HOST_CONNECTIONS, kConnectionsToAHost);
    return made;
  }();
  return multi;
}

std::vector<HttpTransfer*>& UnderWay() {
  static std::vector<HttpTransfer*> all;
  return all;
}

int timeRuns = 0;
Lasting<double> delay;
constexpr double LongestPause = 60;  // seconds between two pieces of a file

// A server may send without end. The largest real reply has 2 MB, the largest file 12.
constexpr std::size_t kLargestReply = 64 << 20, kLargestFile = 256 << 20;

bool IsLoopback(const std::string& host) { return host == "127.0.0.1" || host == "localhost" || host == "[::1]"; }

std::size_t OnBody(char* bytes, std::size_t, std::size_t size, void* state) {
  auto& s = *static_cast<HttpTransfer*>(state);
  s.heard = Clock::realTime;
  long status = 0;
  curl_easy_getinfo(s.easy, CURLINFO_RESPONSE_CODE, &status);
  const bool toFile = !s.request.file.empty() && status / 100 == 2;
  s.received += size;
  s.tooLarge = s.received > (toFile ? kLargestFile : kLargestReply);
  if (s.tooLarge) return 0;
  if (toFile) {
    if (s.OpenPart() && std::fwrite(bytes, 1, size, s.file) == size) return size;
    s.noSpace = true;
    return 0;
  }
  if (s.body.empty()) {  // growing a large one holds up a frame
    curl_off_t all = 0;
    curl_easy_getinfo(s.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &all);
    s.body.reserve(std::size_t(std::clamp<curl_off_t>(all, 0, kLargestReply)) + 64);
  }
  s.body.append(bytes, size);
  return size;
}

std::size_t OnHeader(char* bytes, std::size_t, std::size_t size, void* state) {
  auto& s = *static_cast<HttpTransfer*>(state);
  std::string_view line(bytes, size);
  while (!line.empty() && (line.back() == '\r' || line.back() == '\n')) line.remove_suffix(1);
  // An interim answer's headers go.
  if (line.starts_with("HTTP/")) {
    s.headers.clear();
    return size;
  }
  const auto colon = line.find(':');
  if (colon == line.npos) return size;
  auto value = line.substr(colon + 1);
  while (!value.empty() && value[0] == ' ') value.remove_prefix(1);
  s.headers.emplace_back(line.substr(0, colon), value);
  s.answered = true;
  s.heard = Clock::realTime;
  return size;
}

// When a kept connection closes without a reply, libcurl would post again on a new one: a draw would be paid twice.
int SendOnce(void* state, char*, char*, int, int) {
  return std::exchange(static_cast<HttpTransfer*>(state)->sent, true) ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
}

// The frame loop gives its spare time, from the first request of a run on.
void Listen() {
  static Lasting<bool> listening;
  if (std::exchange(*listening, true)) return;
  Loop::Idle([](double spare) { Http::Poll(spare); }, [] { Http::Settle(); });
}
}  // namespace

constexpr const char* kPartEnding = ".part";

// Removes what runs that were killed have left half fetched. Before the first part of this one: no other program
// fetches into the folder.
static void RemoveOldParts(const std::filesystem::path& folder) {
  static std::set<std::filesystem::path> seen;
  if (!seen.insert(folder).second) return;
  std::error_code e;
  std::vector<std::filesystem::path> old;
  for (const auto& entry : std::filesystem::directory_iterator(folder, e))
    if (entry.path().filename().string().starts_with('.') && entry.path().extension() == kPartEnding)
      old.push_back(entry.path());
  for (const auto& part : old) std::filesystem::remove(part, e);
}

bool HttpTransfer::OpenPart() {
  if (file) return true;
  static int count = 0;
  const std::filesystem::path path(request.file);
  std::error_code e;
  std::filesystem::create_directories(path.parent_path(), e);
  RemoveOldParts(path.parent_path());
  part = (path.parent_path() / ("." + path.filename().string() + "." + std::to_string(++count) + kPartEnding)).string();
  return (file = std::fopen(part.c_str(), "wbe"));
}

void HttpTransfer::End(int newStatus, std::string why) {
  curl_multi_remove_handle(Multi(), easy);
  curl_easy_cleanup(easy);
  curl_slist_free_all(headerList);
  easy = nullptr;
  headerList = nullptr;
  std::erase(UnderWay(), this);
  const bool wanted = !request.file.empty() && newStatus / 100 == 2;
  if (wanted) OpenPart();  // an empty body makes an empty file
  bool written = file != nullptr;
  if (file) written = !std::fclose(std::exchange(file, nullptr));  // the last bytes may fail only here
  if (wanted) written = written && !std::rename(part.c_str(), request.file.c_str());
  if (wanted && !written) {
    noSpace = true;
    newStatus = 0;
  }
  if (!part.empty() && !(wanted && written)) unlink(part.c_str());
  status = newStatus;
  error = noSpace ? "the file could not be written" : tooLarge ? "the answer is too large" : std::move(why);
  done = true;
}

Transfer::~Transfer() { delete state_; }

bool Transfer::Done() const { return !state_ || (state_->done && Clock::realTime >= state_->heldUntil); }

bool Transfer::Answered() const { return !state_ || state_->done || state_->answered; }

float Transfer::Progress() const {
  if (!state_ || state_->done) return 1;
  curl_off_t now = 0, all = 0;
  curl_easy_getinfo(state_->easy, CURLINFO_SIZE_DOWNLOAD_T, &now);
  curl_easy_getinfo(state_->easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &all);
  return all > 0 ? std::min(float(now) / float(all), 1.f) : 0;
}

int Transfer::Status() const { return state_ ? state_->status : 0; }

const std::string& Transfer::Error() const {
  static const std::string none;
  return state_ ? state_->error : none;
}

bool Transfer::NoSpace() const { return state_ && state_->noSpace; }

const Pairs& Transfer::Headers() const {
  static const Pairs none;
  return state_ ? state_->headers : none;
}

std::string& Transfer::Body() {
  static std::string none;
  none.clear();
  return state_ ? state_->body : none;
}

std::string Transfer::Header(std::string_view name) const {
  for (auto& [key, value] : Headers())
    if (key.size() == name.size() && !strncasecmp(key.data(), name.data(), name.size())) return value;
  return {};
}

namespace Http {
std::optional<Url> Split(std::string_view text) {
  NeedCurl();
  CURLU* u = curl_url();
  Url url;
  const bool good = !curl_url_set(u, CURLUPART_URL, std::string(text).c_str(), CURLU_NON_SUPPORT_SCHEME);
  auto part = [u](CURLUPart which, unsigned flags = 0) {
    char* p = nullptr;
    std::string s;
    if (!curl_url_get(u, which, &p, flags)) s = p;
    curl_free(p);
    return s;
  };
  auto decoded = [](std::string_view s) {
    int n = 0;
    std::string all(s);
    std::replace(all.begin(), all.end(), '+', ' ');
    char* p = curl_easy_unescape(nullptr, all.c_str(), int(all.size()), &n);
    std::string r(p, std::size_t(n));
    curl_free(p);
    return r;
  };
  if (good) {
    url.scheme = part(CURLUPART_SCHEME);
    url.host = part(CURLUPART_HOST);
    url.path = part(CURLUPART_PATH, CURLU_URLDECODE);
    url.port = std::atoi(part(CURLUPART_PORT).c_str());
    for (const std::string& one : SplitText(part(CURLUPART_QUERY), '&')) {
      const auto equals = one.find('=');
      if (!one.empty())
        url.query.emplace_back(decoded(one.substr(0, equals)),
                               equals == one.npos ? "" : decoded(one.substr(equals + 1)));
    }
  }
  curl_url_cleanup(u);
  if (!good) return {};
  return url;
}

std::string Origin(std::string_view address) {
  const auto url = Split(address);
  if (!url) return {};
  return url->scheme + "://" + Lower(url->host) + (url->port ? ":" + std::to_string(url->port) : "");
}

std::string Shortened(const std::string& address) {
  const std::string server = Origin(address), path = address.substr(0, address.find_first_of("?#"));
  return server.empty() ? "\"" + address + "\"" : server + " (" + path.substr(path.rfind('/') + 1) + ")";
}

Transfer Send(HttpRequest request) {
  NeedCurl();
  Listen();
  auto* state = new HttpTransfer;
  Transfer t = HttpTransfer::Hand(state);
  auto& s = *state;
  s.request = std::move(request);
  auto& r = s.request;
  CURL* e = s.easy = curl_easy_init();
  const auto url = Split(r.url);
  const bool here = url && url->scheme == "http" && url->port && IsLoopback(url->host) && r.url.find('@') == r.url.npos;
  curl_easy_setopt(e, CURLOPT_URL, r.url.c_str());
  curl_easy_setopt(e, CURLOPT_PATH_AS_IS, 1L);
  // Newer versions of libcurl leave out a "?" with nothing behind it.
  if (const auto path = r.url.find('/', r.url.find("://") + 3); url && r.url.ends_with('?') && path != r.url.npos)
    curl_easy_setopt(e, CURLOPT_REQUEST_TARGET, r.url.c_str() + path);
  curl_easy_setopt(e, CURLOPT_PRIVATE, &s);
  curl_easy_setopt(e, CURLOPT_PROTOCOLS_STR, here ? "http" : "https");  // in the clear only on this machine
  if (here) curl_easy_setopt(e, CURLOPT_PROXY, "");
  curl_easy_setopt(e, CURLOPT_WRITEFUNCTION, OnBody);
  curl_easy_setopt(e, CURLOPT_WRITEDATA, &s);
  curl_easy_setopt(e, CURLOPT_HEADERFUNCTION, OnHeader);
  curl_easy_setopt(e, CURLOPT_HEADERDATA, &s);
  curl_easy_setopt(e, CURLOPT_TCP_KEEPALIVE, 1L);
  curl_easy_setopt(e, CURLOPT_NOSIGNAL, 1L);
  if (!r.range.empty()) curl_easy_setopt(e, CURLOPT_RANGE, r.range.c_str());
  if (r.post || !r.form.empty() || !r.body.empty()) {
    for (auto& [key, value] : r.form) {
      char *k = curl_easy_escape(e, key.data(), int(key.size())),
           *v = curl_easy_escape(e, value.data(), int(value.size()));  // 0 means "as far as the first zero"
      if (!s.form.empty()) s.form += '&';
      s.form.append(key.empty() ? "" : k).append("=").append(value.empty() ? "" : v);
      curl_free(k);
      curl_free(v);
    }
    const std::string& body = r.form.empty() ? r.body : s.form;
    curl_easy_setopt(e, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
    curl_easy_setopt(e, CURLOPT_POSTFIELDS, body.data());
    curl_easy_setopt(e, CURLOPT_PREREQFUNCTION, SendOnce);
    curl_easy_setopt(e, CURLOPT_PREREQDATA, &s);
    curl_easy_setopt(e, CURLOPT_MAXAGE_CONN, 2L);               // not on one that the server may be about to close
    s.headerList = curl_slist_append(s.headerList, "Expect:");  // or large forms wait a second for leave
  }
  for (auto [key, value] : r.headers) {
    for (auto* text : {&key, &value}) std::erase_if(*text, [](char c) { return c == '\r' || c == '\n'; });
    s.headerList = curl_slist_append(s.headerList, (value.empty() ? key + ";" : key + ": " + value).c_str());
  }
  curl_easy_setopt(e, CURLOPT_HTTPHEADER, s.headerList);
  if (r.timeout > 0) s.deadline = Clock::realTime + r.timeout;
  if (*delay > 0) s.heldUntil = Clock::realTime + *delay;
  UnderWay().push_back(&s);
  curl_multi_add_handle(Multi(), e);
  return t;
}

static void Serve() {
  int n = 0;
  curl_multi_perform(Multi(), &n);
  while (CURLMsg* m = curl_multi_info_read(Multi(), &n)) {
    if (m->msg != CURLMSG_DONE) continue;
    HttpTransfer* s = nullptr;
    long status = 0;
    const CURLcode result = m->data.result;
    curl_easy_getinfo(m->easy_handle, CURLINFO_PRIVATE, &s);
    curl_easy_getinfo(m->easy_handle, CURLINFO_RESPONSE_CODE, &status);
    if (result == CURLE_OK)
      s->End(int(status), {});
    else
      s->End(0, curl_easy_strerror(result == CURLE_ABORTED_BY_CALLBACK ? CURLE_GOT_NOTHING : result));
  }
  for (auto* s : std::vector(UnderWay())) {
    if (s->deadline > 0 && Clock::realTime > s->deadline)
      s->End(0, "no answer in time");
    else if (!s->request.file.empty() && s->answered && Clock::realTime > s->heard + LongestPause)
      s->End(0, "the answer broke off");
  }
}

void Poll(double spare) {
  using namespace std::chrono;
  const auto end = steady_clock::now() + duration_cast<steady_clock::duration>(duration<double>(std::max(spare, 0.0)));
  while (!UnderWay().empty()) {
    Serve();
    const auto left = duration_cast<milliseconds>(end - steady_clock::now()).count();
    if (left <= 0 || UnderWay().empty()) return;
    curl_multi_poll(Multi(), nullptr, 0, int(left), nullptr);
  }
}

void Settle(double seconds) {
  using namespace std::chrono;
  const auto end = steady_clock::now() + duration_cast<steady_clock::duration>(duration<double>(seconds));
  if (timeRuns) return Poll(0);
  while (!UnderWay().empty()) {
    Serve();
    if (UnderWay().empty()) return;
    curl_multi_poll(Multi(), nullptr, 0, 100, nullptr);
    if (steady_clock::now() > end)
      for (auto* s : std::vector(UnderWay())) {
        Log::Error("no answer within " + std::to_string(int(seconds)) + " s: " + Shortened(s->request.url));
        s->End(0, "silent");
      }
  }
}

void DelayReplies(double seconds) { *delay = seconds; }

LetTimeRun::LetTimeRun() { ++timeRuns; }

LetTimeRun::~LetTimeRun() { --timeRuns; }
}  // namespace Http
}  // namespace engine
