#include "support/demo_server.h"
#include <curl/curl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

DemoServer::DemoServer(std::vector<std::string> options) : options_(std::move(options)) {
  auto name = (fs::temp_directory_path() / "funfair-server-XXXXXX").string();
  if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
  folder_ = name;
  restart();
}
DemoServer::~DemoServer() {
  stop();
  std::error_code ignored;
  fs::remove_all(folder_, ignored);
}

void DemoServer::restart() {
  stop();
  int input[2], output[2];
  if (pipe2(input, O_CLOEXEC) || pipe2(output, O_CLOEXEC)) throw std::runtime_error("no pipes");
  std::vector<std::string> words{fs::read_symlink("/proc/self/exe").parent_path() / "funfair-server", "--test", "--child", "--state", folder_ + "/state.db"};
  words.insert(words.end(), options_.begin(), options_.end());
  std::vector<char*> list;
  for (auto& word : words) list.push_back(word.data());
  list.push_back(nullptr);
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
  url_.clear();
  for (char c; read(output[0], &c, 1) == 1 && c != '\n';) url_ += c;
  close(output[0]);
  if (url_.empty()) throw std::runtime_error("funfair-server does not start");
}

void DemoServer::stop() {
  if (!process_) return;
  close(input_);                                             // it ends with its standard input
  waitpid(process_, nullptr, 0);
  process_ = 0;
}

static std::string Fetch(const std::string& url, const std::string* body) {
  CURL* curl = curl_easy_init();
  std::string answer;
  curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
  curl_easy_setopt(curl, CURLOPT_NOPROXY, "*");
  if (body) curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body->c_str());
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, &answer);
  curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, +[](char* bytes, std::size_t one, std::size_t count, void* to) { static_cast<std::string*>(to)->append(bytes, one * count); return one * count; });
  curl_easy_perform(curl);
  curl_easy_cleanup(curl);
  return answer;
}
std::string DemoServer::post(const std::string& path, const Form& form) const {
  std::string body;
  for (auto& [name, value] : form) {
    char* text = curl_easy_escape(nullptr, value.data(), int(value.size()));
    body += (body.empty() ? "" : "&") + name + "=" + text;
    curl_free(text);
  }
  return Fetch(url_ + "/" + path, &body);
}
std::string DemoServer::get(const std::string& path) const { return Fetch(url_ + "/" + path, nullptr); }
