#include "app/device.h"
#include "app/app_scene_manager.h"
#include "app/scenes.h"

namespace Utility {
namespace Device {
bool CheckDeviceAspect() {
  Vec2i size = Screen::Size();
  return double(float(size.x) / float(size.y)) > 1.8;
}

bool CheckiPhoneX() { return false; }
}  // namespace Device

namespace Transition {
void TransitionScene(int id) {
  switch (id) {
    case 1: return AppSceneManager::ChangeScene<HeroScene>();
    case 2: return AppSceneManager::ChangeScene<StoryScene>();
    case 3: return AppSceneManager::ChangeScene<AreaMapScene>();
    case 4: return AppSceneManager::ChangeScene<PrepareBattleScene>();
    case 5: return AppSceneManager::ChangeScene<ScoutTopScene>();
    case 6: return AppSceneManager::ChangeScene<MyProfileScene>();
    case 7: return AppSceneManager::ChangeScene<FriendScene>();
  }
}
}  // namespace Transition
}  // namespace Utility
