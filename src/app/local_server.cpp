#include "app/local_server.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <utility>

namespace {
// Repeats a call that a signal has interrupted. The game hears of the signal in its next frame.
template <class Call>
auto Whole(const Call& call) {
  auto result = call();
  while (result == -1 && errno == EINTR) result = call();
  return result;
}

std::string OwnFolder() {
  char path[4096];
  const ssize_t length = readlink("/proc/self/exe", path, sizeof path);
  const std::string program(path, std::size_t(length > 0 ? length : 0));
  return program.substr(0, program.rfind('/'));
}
}  // namespace

LocalServer::LocalServer(const std::string& players, std::vector<std::string> options, const std::string& program)
    : words_{OwnFolder() + "/" + program, "--child", "--state", players} {
  words_.insert(words_.end(), options.begin(), options.end());
  url_ = Start(words_);
}

std::string LocalServer::Start(std::vector<std::string> words) {
  std::vector<char*> list;
  for (auto& word : words) list.push_back(word.data());
  list.push_back(nullptr);

  int input[2], output[2];
  if (pipe2(input, O_CLOEXEC)) return {};
  if (pipe2(output, O_CLOEXEC)) {
    close(input[0]);
    close(input[1]);
    return {};
  }
  process_ = fork();
  if (process_ == 0) {
    dup2(input[0], 0);
    dup2(output[1], 1);
    execv(list[0], list.data());
    _exit(127);
  }
  close(input[0]);
  close(output[1]);
  input_ = input[1];
  std::string url, script_key;  // its first line is its address, its second the key of its scenario scripts
  for (auto* line : {&url, &script_key})
    for (char c; Whole([&] { return read(output[0], &c, 1); }) == 1 && c != '\n';) *line += c;
  close(output[0]);
  // A setting that outlives a restart of the game within this process.
  if (!script_key.empty()) setenv("FUNFAIR_SCRIPT_KEY", script_key.c_str(), 0);
  if (!url.empty()) return url;
  constexpr int kDamaged = 3;  // how the server ends then
  int result = 0;
  Whole([&] { return waitpid(process_, &result, 0); });
  process_ = 0;
  foundDamage_ = WIFEXITED(result) && WEXITSTATUS(result) == kDamaged;
  return {};
}

bool LocalServer::Running() {
  if (process_ > 0 && waitpid(process_, nullptr, WNOHANG) != 0) process_ = 0;
  return process_ > 0;
}

void LocalServer::StartAgain() {
  if (Running() || url_.empty()) return;
  if (input_ != -1) close(std::exchange(input_, -1));
  // "http://127.0.0.1:40123/secret". Everybody on the machine can read a command line, but not these variables.
  const std::size_t port = url_.rfind(':') + 1, path = url_.find('/', port);
  std::vector<std::string> words = words_;
  words.insert(words.end(), {"--port", url_.substr(port, path - port)});
  setenv("FUNFAIR_SERVER_PATH", url_.c_str() + path, 1);
  Start(std::move(words));
  unsetenv("FUNFAIR_SERVER_PATH");
}

void LocalServer::SetAside(const std::string& players) {
  std::string kept = players + ".damaged";
  for (int n = 2; access(kept.c_str(), F_OK) == 0; ++n) kept = players + ".damaged" + std::to_string(n);
  for (const char* part : {"", "-wal", "-shm"}) std::rename((players + part).c_str(), (kept + part).c_str());
}

LocalServer::~LocalServer() {
  if (input_ != -1) close(input_);  // it ends with its standard input
  if (process_ > 0) Whole([this] { return waitpid(process_, nullptr, 0); });
}
