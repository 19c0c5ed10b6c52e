// Draws scenes and templates as their markup stands, without a display and without the game behind them:
//   shot <scene or template>… out.png [1280x720]
// Several templates are laid out side by side.
#include "engine/ui/preview.h"
#include <cstdio>
#include <cstdlib>

using namespace engine;

int main(int count, char** words) {
  std::vector<std::string> names(words + 1, words + count);
  Vec2i size{1280, 720};
  if (!names.empty() && std::sscanf(names.back().c_str(), "%dx%d", &size.x, &size.y) == 2) names.pop_back();
  if (names.size() < 2 || size.x < 16 || size.y < 16 || size.x > 8192 || size.y > 8192) {
    std::fputs("shot <scene or template>… out.png [1280x720]\n", stderr);
    return 2;
  }
  const std::string out = names.back();
  names.pop_back();

  if (!Screen::Open(size, true)) return std::fputs("shot: no screen\n", stderr), 1;
  for (auto& name : names) if (!Preview::Show(name)) return std::fprintf(stderr, "shot: there is neither a scene nor a template %s\n", name.c_str()), 1;
  for (int i = 0; i < 90; ++i) Loop::Step(1 / 60.);          // what enters has arrived by then
  const bool saved = Screen::Save(out);
  if (!saved) std::fprintf(stderr, "shot: cannot write %s\n", out.c_str());
  if (Templates::Errors()) std::fprintf(stderr, "shot: %d mistakes in markup\n", Templates::Errors());
  std::fflush(nullptr);
  std::_Exit(saved ? 0 : 1);                                 // nothing to tidy up
}
