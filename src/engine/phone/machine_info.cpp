#include "engine/phone/machine_info.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <sys/utsname.h>
#include <cstdlib>
#include <fstream>

#include "engine/draw/gpu.h"

namespace engine::Phone {
namespace {
std::string AboutProcessor(std::string_view key) {
  std::ifstream lines("/proc/cpuinfo");
  for (std::string line; std::getline(lines, line);) {
    const auto colon = line.find(": ");
    if (line.starts_with(key) && colon != std::string::npos) return line.substr(colon + 2);
  }
  return "";
}

const char* Label(SDL_PowerState state) {
  switch (state) {
    case SDL_POWERSTATE_ON_BATTERY: return "Discharging";
    case SDL_POWERSTATE_CHARGING: return "Charging";
    case SDL_POWERSTATE_CHARGED: return "Full";
    default: return "Unknown";
  }
}
}  // namespace

MachineInfo Describe() {
  MachineInfo info;
  if (utsname names; uname(&names) == 0) {
    info.name = names.nodename;
    info.model = names.machine;
    info.system = std::string(names.sysname) + " " + names.release;
  }
  if (const auto* renderer = Gpu::Exists() ? glGetString(GL_RENDERER) : nullptr)
    info.graphics = reinterpret_cast<const char*>(renderer);
  info.processor = AboutProcessor("model name");
  info.cores = SDL_GetCPUCount();
  info.megahertz = std::atoi(AboutProcessor("cpu MHz").c_str());
  info.megabytes = SDL_GetSystemRAM();
  if (SDL_DisplayMode mode; SDL_GetCurrentDisplayMode(0, &mode) == 0) info.refreshRate = mode.refresh_rate;
  info.batteryStatus = Label(SDL_GetPowerInfo(nullptr, &info.batteryPercent));
  return info;
}
}  // namespace engine::Phone
