// Plays the opening by itself, without a display, and saves a picture of every scene that it reaches:
//   walk FOLDER [1280x720]
#include <cstdio>
#include <cstdlib>

#include "app/local_server.h"
#include "tools/player.h"

namespace {
std::string folder;
int pictures = 0;

void Save(const std::string& name) {
  char number[16];
  std::snprintf(number, sizeof number, "%02d-", ++pictures);
  const std::string file = folder + "/" + number + name + ".png";
  if (!Screen::Save(file)) throw Player::Stuck("cannot write " + file);
  std::printf("%s\n", file.c_str());
  std::fflush(stdout);
}

void Play(Player& player) {
  player.WaitFor("the splash", {anyone, [] { return Scenes::Active() == "SplashScene"; }});
  player.Wait(1);
  Save("SplashScene");
  player.WaitForScene("TitleScene");
  Save("TitleScene");
  player.Tap(Vec2{.5f, .4f});
}
}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    std::fputs("walk FOLDER [1280x720]\n", stderr);
    return 2;
  }
  folder = words[1];
  Vec2i size{1280, 720};
  if (count > 2) std::sscanf(words[2], "%dx%d", &size.x, &size.y);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  char data[] = "/tmp/funfair-walk-XXXXXX";
  if (!mkdtemp(data) || !Screen::Open(size, true)) return 1;

  int result = 0;
  try {
    LocalServer server(data + std::string("/server.db"));
    if (server.Url().empty()) throw Player::Stuck("the local server does not start");
    Player player(server.Url(), data);
    Play(player);
  } catch (const Player::Stuck& stuck) {
    std::printf("%s\n", stuck.what());
    result = 1;
  }
  RemoveFile(data);
  return result;
}
