// The game and asset server of the demo world, on loopback alone. `funfair-server --help` lists its options.
#include <httplib.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>
#include <charconv>
#include <csignal>
#include <filesystem>
#include <iostream>
#include <thread>
#include "server/server.h"

namespace {
// A gzip stream without its first eight bytes.
std::string Packed(const std::string& text) {
  z_stream z{};
  deflateInit2(&z, 1, Z_DEFLATED, 31, 8, Z_DEFAULT_STRATEGY);
  std::string out(deflateBound(&z, text.size()) + 32, '\0');
  z.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(text.data()));
  z.avail_in = uInt(text.size());
  z.next_out = reinterpret_cast<Bytef*>(out.data());
  z.avail_out = uInt(out.size());
  deflate(&z, Z_FINISH);
  out.resize(z.total_out);
  deflateEnd(&z);
  return out.substr(8);
}

// In pieces: to read a large one into memory takes longer than to send it. It stays open, so what the packer puts into
// its place meanwhile does no harm.
void AnswerFile(const std::shared_ptr<std::ifstream>& file, const std::string& type, const httplib::Request& request,
                httplib::Response& to) {
  const auto size = std::size_t(file->seekg(0, std::ios::end).tellg());
  if (size == 0 || !request.ranges.empty()) {  // of pieces the library would send ranges that are not there
    std::string bytes(size, '\0');
    file->seekg(0).read(bytes.data(), std::streamsize(size));
    return to.set_content(bytes, type);
  }
  to.set_content_provider(size, type, [file](std::size_t from, std::size_t left, httplib::DataSink& sink) {
    char piece[128 << 10];
    file->seekg(std::streamoff(from)).read(piece, std::streamsize(std::min(left, sizeof piece)));
    return file->gcount() > 0 && sink.write(piece, std::size_t(file->gcount()));
  });
}

void Answer(const demo::Server::Reply& reply, bool pack, const httplib::Request& request, httplib::Response& to) {
  to.status = reply.status;
  for (auto& [name, value] : reply.headers) to.set_header(name, value);
  if (reply.file)
    AnswerFile(reply.file, reply.type, request, to);
  else if (pack && reply.status == 200)  // the client reads the body of a failure as it is
    to.set_content(Packed(reply.body), "application/octet-stream");
  else
    to.set_content(reply.body, reply.type);
}

constexpr int kFailed = 1, kWrongUse = 2, kDamaged = 3;

constexpr const char* kHelp = R"(Usage: funfair-server --state FILE [OPTION]...
       funfair-server --check [--demo FOLDER]
The game and asset server of one person on this machine. It says its address, and the key of its scenario scripts.

  --state FILE     the players
  --port N         where it listens (default: any free port)
  --no-tutorial    new players begin behind the tutorial
  --rich           new players have plenty of money and of every item
  --advanced       also all cards, costumes and furniture, and a grown park
  --developer      takes the requests of the developer menu
  --test           also those of tests, which make it fail and move its clock
  --seed N         draws and drops repeat
  --child          ends when its standard input closes
  --demo FOLDER    the tables and pages of another world
  --world FOLDER   what the packer has made of it
  --check          reads the whole world and prints what does not hold, with file and row
  --help           prints this
)";

[[noreturn]] void Stop(int result, const std::string& why) {
  std::cerr << "funfair-server: " << why << "\n";
  std::exit(result);
}

std::int64_t Number(const std::string& option, const std::string& text) {
  std::int64_t number = 0;
  const char* end = text.data() + text.size();
  if (auto [after, error] = std::from_chars(text.data(), end, number); error != std::errc{} || after != end)
    Stop(kWrongUse, option + " takes a number, not \"" + text + "\"");
  return number;
}

struct Arguments {
  demo::Options options;
  std::int64_t port = 0;  // 0: any free one
  bool child = false, check = false;
};

Arguments ReadArguments(int count, char** words) {
  Arguments given;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    auto next = [&]() -> std::string { return i + 1 < count ? words[++i] : ""; };
    if (word == "--demo")
      given.options.demo = next();
    else if (word == "--world")
      given.options.world = next();
    else if (word == "--state")
      given.options.state = next();
    else if (word == "--port")
      given.port = Number(word, next());
    else if (word == "--seed")
      given.options.seed = Number(word, next());
    else if (word == "--child")
      given.child = true;
    else if (word == "--test")
      given.options.test = true;
    else if (word == "--no-tutorial")
      given.options.tutorial = false;
    else if (word == "--developer")
      given.options.developer = true;
    else if (word == "--rich")
      given.options.headStart = demo::HeadStart::Rich;
    else if (word == "--advanced")
      given.options.headStart = demo::HeadStart::Advanced;
    else if (word == "--check")
      given.check = true;
    else if (word == "--help" || word == "-h") {
      std::cout << kHelp;
      std::exit(0);
    } else
      Stop(kWrongUse, "unknown option " + word + ". Try funfair-server --help.");
  }
  return given;
}

// The packer does it: it knows every asset and the client's records.
[[noreturn]] void CheckWorld(const std::string& folder) {
  const auto packer = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "funfair-pack";
  execl(packer.c_str(), packer.c_str(), "--check", "--demo", folder.c_str(), nullptr);
  Stop(kFailed, "there is no " + packer.string());
}

class HttpServer : public httplib::Server {
 public:
  // After binding. The library lets five connections wait; a client opens more at once, and those turned away stall.
  void LetManyWait() { ::listen(svr_sock_, SOMAXCONN); }
};

void Tune(httplib::Server& http) {
  http.set_tcp_nodelay(true);  // else each request on a kept connection waits 40 ms
  http.set_keep_alive_max_count(1'000'000);
  // On a busy machine a client may come back to its connection late. After the library's 5 s it would be closed just
  // then, or a file cut off. No longer than needed: an idle connection takes 1 % of a core.
  http.set_keep_alive_timeout(20);
  http.set_write_timeout(60);
  http.set_payload_max_length(16 << 20);
  // A kept connection holds its thread also while it is idle: there must be more than a client opens.
  http.new_task_queue = [] { return new httplib::ThreadPool(24); };
  // Without the library's SO_REUSEPORT, with which a second server would share the port.
  http.set_socket_options([](socket_t socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  });
}

void Route(httplib::Server& http, const std::string& root, demo::Server& server) {
  http.Post(root + "/(.*)",
            [&](const httplib::Request& request, httplib::Response& to, const httplib::ContentReader& read) {
    std::string body;  // read by hand: forms above 8 KiB would be refused
    const bool whole = read([&](const char* bytes, std::size_t size) {
      body.append(bytes, size);
      return true;
    });
    if (!whole) {  // a form that was cut off may say something else than its sender meant
      to.status = 400;
      return;
    }
    httplib::Params form;
    httplib::detail::parse_query_text(body, form);
    auto path = demo::plainPath(request.matches[1].str());
    auto reply = server.post(path, form);
    Answer(reply,
           request.get_header_value("cmp") == "1" && reply.type == "application/json" && !path.starts_with("raw/"),
           request, to);
  });
  http.Get(root + "/(.*)", [&](const httplib::Request& request, httplib::Response& to) {
    Answer(server.get(demo::plainPath(request.matches[1].str()), request.params, request.get_header_value("APPSESSID")),
           false, request, to);
  });
}

// Whoever started the server holds the other end of its standard input.
void EndWithParent(demo::Server& server) {
  std::thread([&server] {
    while (std::cin.get() != EOF) {}
    server.end();
  }).detach();
}

// Called before there are other threads: they, too, leave the signals to the one that waits here.
void EndWithSignal(demo::Server& server, bool child) {
  if (child) std::signal(SIGINT, SIG_IGN);  // a Ctrl+C in the terminal is meant for the game
  sigset_t signals;
  sigemptyset(&signals);
  for (int signal : {SIGTERM, SIGHUP, SIGINT}) {
    // What `nohup` or a script has told the server to ignore would still wake the thread that waits.
    struct sigaction present{};
    sigaction(signal, nullptr, &present);
    if (present.sa_handler != SIG_IGN) sigaddset(&signals, signal);
  }
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
  std::thread([&server, signals] {
    int signal = 0;
    sigwait(&signals, &signal);
    server.end();
  }).detach();
}

// Requests carry no session: a game's own server answers only below a path that nobody else on the machine knows. One
// that takes the place of a dead one keeps its path.
std::string SecretPath() {
  const char* kept = std::getenv("FUNFAIR_SERVER_PATH");
  return kept ? kept : "/" + demo::randomText();
}

void Serve(const Arguments& given) {
  demo::Server server(given.options);
  EndWithSignal(server, given.child);
  HttpServer http;
  Tune(http);
  const std::string root = given.child ? SecretPath() : "";
  Route(http, root, server);
  const int port = given.port ? int(given.port) : http.bind_to_any_port("127.0.0.1");
  if (given.port ? !http.bind_to_port("127.0.0.1", port) : port < 0) throw std::runtime_error("the port is taken");
  http.LetManyWait();
  // In one go: the reader may leave after the first line.
  std::cout << "http://127.0.0.1:" + std::to_string(port) + root + "\n" + server.scriptKey() + "\n" << std::flush;
  if (given.child) EndWithParent(server);
  http.listen_after_bind();
}
}  // namespace

int main(int count, char** words) {
  const Arguments given = ReadArguments(count, words);
  if (given.check) CheckWorld(given.options.demo);
  if (given.options.state.empty()) Stop(kWrongUse, "--state FILE is missing");
  if (given.port < 0 || given.port > 65535) Stop(kWrongUse, "there is no such port");
  umask(077);
  try {
    Serve(given);
  } catch (const demo::DamagedState& e) {
    Stop(kDamaged, e.what());
  } catch (const std::exception& e) {
    Stop(kFailed, e.what());
  }
}
