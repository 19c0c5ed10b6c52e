#pragma once
#include <string>

namespace engine::Phone {
// The machine that stands in for the phone. What cannot be found out is empty or 0.
struct MachineInfo {
  std::string name, model, system, graphics, processor;
  int cores = 0;
  int megahertz = 0;
  int megabytes = 0;
  int refreshRate = 0;
  int batteryPercent = -1;  // -1: there is no battery
  std::string batteryStatus;
};

MachineInfo Describe();
}  // namespace engine::Phone
