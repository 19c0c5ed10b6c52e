#include "app/game_const.h"

namespace GameConst {
int Game::GetVersionCode() { return std::stoi(APK_VERSION); }

std::vector<std::string> Preload::GetPreloadList() {
  return {"Text/PreloadEffect", "Text/PreloadImage", "Text/PreloadScriptableObject", "Text/PreloadSound",
          "Text/PreloadSpine"};
}
}  // namespace GameConst
