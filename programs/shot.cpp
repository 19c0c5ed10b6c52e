// Draws scenes and templates as their markup stands, without a display and without the game behind them:
//   shot <scene or template>… out.png [1280x720]
// Several templates are laid out side by side. A real scene, started with the local server behind it and a new player:
//   shot --run <scene> out.png [1280x720] [seconds]
#include <cstdio>
#include <cstdlib>
#include "app/local_server.h"
#include "engine/ui/preview.h"
#include "tools/player.h"

namespace {
int Fail(const std::string& why) {
  std::fprintf(stderr, "shot: %s\n", why.c_str());
  return 1;
}

int Draw(const std::vector<std::string>& names, const std::string& out) {
  for (auto& name : names)
    if (!Preview::Show(name)) return Fail("there is neither a scene nor a template " + name);
  // What enters has arrived by then.
  for (int i = 0; i < 90; ++i) Loop::Step(1 / 60.);
  if (!Screen::Save(out)) return Fail("cannot write " + out);
  if (Templates::Errors()) Fail(std::to_string(Templates::Errors()) + " mistakes in markup");
  return 0;
}

int Run(const std::string& scene, const std::string& out, double seconds) {
  char data[] = "/tmp/funfair-shot-XXXXXX";
  if (!mkdtemp(data)) return Fail("no place for the player's data");
  int result = 0;
  if (LocalServer server(data + std::string("/server.db"), {"--no-tutorial"}); server.Url().empty())
    result = Fail("the local server does not start");
  else {
    Player player(server.Url(), data);
    Scenes::Load(scene);
    try {
      if (Scenes::Exists(scene)) player.WaitForScene(scene);
      player.Wait(seconds);
    } catch (const Player::Stuck& stuck) {
      result = Fail(stuck.what());
    }  // the picture shows how far it came
    if (!Screen::Save(out)) result = Fail("cannot write " + out);
  }
  RemoveFile(data);
  return result;
}
}  // namespace

int main(int count, char** words) {
  std::vector<std::string> names(words + 1, words + count);
  const bool run = !names.empty() && names[0] == "--run";
  if (run) names.erase(names.begin());
  Vec2i size{1280, 720};
  double seconds = 2;
  char* end = nullptr;
  if (const double n = names.size() > 2 ? std::strtod(names.back().c_str(), &end) : 0; run && end && !*end) {
    seconds = n;
    names.pop_back();
  }
  if (!names.empty() && std::sscanf(names.back().c_str(), "%dx%d", &size.x, &size.y) == 2) names.pop_back();
  if (names.size() < 2 || (run && names.size() != 2) || size.x < 16 || size.y < 16 || size.x > 8192 || size.y > 8192) {
    std::fputs("shot <scene or template>… out.png [1280x720]\nshot --run <scene> out.png [1280x720] [seconds]\n",
               stderr);
    return 2;
  }
  const std::string out = names.back();
  names.pop_back();
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  setenv("XDG_RUNTIME_DIR", "/tmp", 0);  // the graphics driver complains without it
  if (!Screen::Open(size, true)) return Fail("no screen");
  const int result = run ? Run(names[0], out, seconds) : Draw(names, out);
  std::fflush(nullptr);
  std::_Exit(result);  // nothing to tidy up
}
