#include <cstdio>
#include <optional>

#include "app/engine.h"
#include "app/local_server.h"
#include "app/program.h"

// funfair [--server URL --assets URL] [--data FOLDER] [--window 1280x720]
// Without the address of a server it starts the local one, whose players live and end with the data folder.
int main() {
  if (auto folder = Config::Text("data"); !folder.empty()) Paths::Use(folder);

  std::optional<LocalServer> own;
  if (Config::Text("server").empty()) {
    own.emplace(Paths::Data() + "/server.db");
    if (own->Url().empty()) {
      std::fputs("The local server does not start.\n", stderr);
      return 1;
    }
  }

  Vec2i window;
  if (std::sscanf(Config::Text("window").c_str(), "%dx%d", &window.x, &window.y) != 2 || window.x < 1 || window.y < 1)
    window = {1280, 720};
  if (!Screen::Open(window, false)) {
    std::fputs("No window can be opened.\n", stderr);
    return 1;
  }
  Sound::Open();
  Program::Begin(own ? own->Url() : "");
  Loop::Run();
  Sound::Close();
}
