#include "app/game_const.h"

namespace GameConst {
int Game::GetVersionCode() { return 25; }

std::vector<std::string> Preload::GetPreloadList() {
  return {"Text/PreloadEffect", "Text/PreloadImage", "Text/PreloadScriptableObject", "Text/PreloadSound",
          "Text/PreloadSpine"};
}
}  // namespace GameConst
