#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>

#include "app/account.h"
#include "app/engine.h"
#include "app/local_server.h"
#include "app/program.h"
#include "engine/core/rest.h"
#include "engine/draw/window_icon.h"
#include "tools/menu/developer_scene.h"

namespace {
struct Option {
  std::string_view name;
  std::string_view value;  // empty for a switch
  std::string_view meaning;
};

// Each one is also read from the variable FUNFAIR_<NAME> and from funfair.conf in the data folder.
constexpr Option kOptions[] = {
    {"data", "FOLDER", "where the park and its caches live (default: ~/.local/share/funfair)"},
    {"window", "1280x720", "the size of the window"},
    {"server", "URL", "play on this game server instead of the local one"},
    {"assets", "URL", "its asset server (default: the same address)"},
    {"staging", "URL", "the server for a version that is under review"},
    {"script-key", "KEY", "deciphers that server's scenario scripts"},
    {"auth-url", "URL", "where the asset server's token comes from"},
    {"auth-key", "KEY", "signs the request for it"},
    {"preload-lists", "URL", "where lists of bundles to preload come from"},
    {"phone", "FOLDER", "the files of the phone's stand-ins"},
    {"store", "ask|buy", "how the store's stand-in answers"},
    {"sign-in", "yes|no", "how the game service's stand-in answers"},
    {"developer", "", "opens the developer menu and its editors"},
    {"version", "", "prints the version"},
    {"help", "", "prints this"},
};

constexpr int kFailed = 1;
constexpr int kWrongUse = 2;

[[noreturn]] void Stop(int result, const std::string& why) {
  fmt::print(stderr, "funfair: {}\n", why);
  if (result == kWrongUse) fmt::print(stderr, "Try funfair --help.\n");
  std::exit(result);
}

[[noreturn]] void Help() {
  fmt::print("Usage: funfair [OPTION]...\nOpens the game. Escape is the phone's back key.\n\n");
  for (auto& option : kOptions)
    fmt::print("  {:24}{}\n", fmt::format("--{} {}", option.name, option.value), option.meaning);
  std::exit(0);
}

// The values are read where they are needed, through Config.
void CheckCommandLine(int count, char** words) {
  for (int i = 1; i < count; ++i) {
    const std::string word = words[i];
    if (word == "--help" || word == "-h") Help();
    if (word == "--version") {
      fmt::print("funfair {}\n", Phone::Version());
      std::exit(0);
    }
    std::string name = word.starts_with("--") ? word.substr(2, word.find('=') - 2) : "";
    std::ranges::replace(name, '_', '-');
    const Option* option = std::ranges::find(kOptions, name, &Option::name);
    if (option == std::end(kOptions)) Stop(kWrongUse, "unknown option " + word);
    if (option->value.empty() || word.find('=') != std::string::npos) continue;
    if (++i == count || std::string_view(words[i]).starts_with("--")) Stop(kWrongUse, word + " needs a value");
  }
}

Vec2i WindowSize() {
  const std::string text = Config::Text("window", "1280x720");
  Vec2i size;
  char more = 0;
  const bool read = std::sscanf(text.c_str(), "%5dx%5d%c", &size.x, &size.y, &more) == 2;
  if (!read || size.x < 1 || size.y < 1) Stop(kWrongUse, "--window takes a size like 1280x720, not " + text);
  return size;
}

bool HasDisplay() { return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY") || std::getenv("SDL_VIDEODRIVER"); }

void OpenWindow() {
  static const bool opened = Screen::Open(WindowSize(), false);
  if (!opened) Stop(kFailed, "no window can be opened on this display");
  SetWindowIcon(Paths::Resources() + "/images/icons/wheel.svg");
}

// Asks before the game has begun. False: the second answer, or the window was closed.
bool Ask(const std::string& title, const std::string& text, const std::string& yes, const std::string& no = "") {
  OpenWindow();
  bool chosen = false;
  Scenes::Load("Trouble");
  Phone::Dialog(title, text, yes, no, {anyone, [&chosen](bool answer) {
    chosen = answer;
    Loop::Quit();
  }});
  Loop::Run();
  Loop::Reset();
  return chosen;
}

// For who looks at the terminal, and for who looks at the screen.
[[noreturn]] void Refuse(const std::string& why, const std::string& text) {
  fmt::print(stderr, "funfair: {}\n", why);
  Ask("ゲームを開けませんでした", text, "閉じる");
  std::exit(kFailed);
}

// Two games on one folder would write over each other's data. The lock ends with the process.
void LockDataFolder() {
  std::error_code ignored;  // opening the file tells
  std::filesystem::create_directories(Paths::Data(), ignored);
  const int lock = open((Paths::Data() + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (lock < 0)
    Refuse("cannot write in " + Paths::Data(), "保存データのフォルダーに書きこめません。\n" + Paths::Data());
  if (flock(lock, LOCK_EX | LOCK_NB) != 0)
    Refuse("the game is already running with " + Paths::Data(),
           "このパークは、もう開いています。\n先に開いたウィンドウをごらんください。");
}

// Starts the game server that comes with the program. A damaged park is set aside when the player agrees.
void StartServer(std::optional<LocalServer>& server) {
  const std::string players = Paths::Data() + "/server.db";
  std::vector<std::string> options;
  if (IsDeveloper()) options.push_back("--developer");
  server.emplace(players, options);
  if (server->FoundDamage()) {
    const bool anew = Ask("保存データのエラー",
                          "パークのデータがこわれています。\n新しいパークで、はじめから遊びますか？\n"
                          "（こわれたデータは、消さずに残します）",
                          "はじめる", "閉じる");
    if (!anew) std::exit(kFailed);
    LocalServer::SetAside(players);
    Account::Forget();
    server.emplace(players, options);
  }
  if (server->Url().empty())
    Refuse("the local server does not start",
           "パークの準備ができませんでした。\n空き容量をたしかめて、\nもう一度お試しください。");
}

// In every frame. The request that a dead server has not answered leads to the title; all later ones reach the new one.
void KeepAlive(LocalServer& server) {
  constexpr double kBetweenStarts = 5;  // seconds
  static double next = 0;
  if (server.Running() || Loop::WallTime() < next) return;
  Log::Error("the local server has ended and is started again");
  server.StartAgain();
  next = Loop::WallTime() + kBetweenStarts;
}
}  // namespace

// Without the address of a server it starts the local one, whose players live and end with the data folder.
int main(int count, char** words) {
  CheckCommandLine(count, words);
  std::signal(SIGPIPE, SIG_IGN);  // whoever read the log may have gone
  if (auto folder = Config::Text("data"); !folder.empty()) Paths::Use(folder);
  WindowSize();  // a wrong one is told in the terminal, before anything opens
  if (!HasDisplay())
    Stop(kFailed, "there is no display. Without one, `walk shots all` plays by itself and saves pictures.");
  LockDataFolder();

  std::optional<LocalServer> own;
  if (Config::Text("server").empty())
    StartServer(own);
  else if (Config::Text("assets").empty())
    Config::Set("assets", Config::Text("server"));

  OpenWindow();
  Sound::Open();
  Program::Begin(own ? own->Url() : "");
  if (own) Loop::At(Phase::Input, {anyone, [&own] { KeepAlive(*own); }});
  Loop::Run();
  Sound::Close();
}
