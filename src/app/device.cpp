#include "app/device.h"
#include <fmt/format.h>
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "engine/phone/machine_info.h"

namespace Utility {
namespace Device {
bool CheckDeviceAspect() {
  Vec2i size = Screen::Size();
  return double(float(size.x) / float(size.y)) > 1.8;
}

bool CheckiPhoneX() { return false; }

std::string GetDeviceName() {
  const std::string name = Phone::Describe().name;
  Log::Debug("deviceName: " + name);
  return name;
}

void CheckSystemInfo() {
  const Phone::MachineInfo info = Phone::Describe();
  const std::string lines[] = {
      "===================システム情報=======================",
      "Name: " + info.name,
      "Model: " + info.model,
      "Type: Desktop",
      "GraphicDeviceName: " + info.graphics,
      "OS: " + info.system,
      "CPU: " + info.processor,
      fmt::format("Core: {}", info.cores),
      fmt::format("Frequeny: {}MHz", info.megahertz),
      fmt::format("RAM: {}MB", info.megabytes),
      fmt::format("Resolution: {} x {}", Screen::Size().x, Screen::Size().y),
      fmt::format("RefreshRate: {}Hz", info.refreshRate),
      fmt::format("Battery Level: {}%", info.batteryPercent),
      "Battery Status: " + info.batteryStatus,
      std::string(54, '='),
  };
  for (auto& line : lines) Log::Debug(line);
}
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
