#include "engine/core/log.h"
#include <cstdio>
#include "engine/core/internal.h"

namespace engine {
int errorsLogged = 0;
Running running;

// " [StampPanel.OnUpdate of StampScene/Canvas/Panel]"
static std::string Place() {
  std::string place;
  if (running.task) {
    const std::string line = Core::LastWait(*running.task);
    place = "task " + Core::Describe(*running.task) + (line.empty() ? "" : ", after " + line);
  } else if (running.component)
    place = Core::Describe(running.component) + ", " + running.what;
  return place.empty() ? place : " [" + place + "]";
}

void Log::Error(std::string_view text) {
  ++errorsLogged;
  std::fprintf(stderr, "error: %.*s%s\n", int(text.size()), text.data(), Place().c_str());
}

void Log::Debug(std::string_view text) {
  if (*debug) std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());
}

void ReportException(const char* where) {
  const std::string place = *where ? std::string(where) + ": " : "";
  try {
    throw;
  } catch (const std::exception& e) {
    Log::Error(place + e.what());
  } catch (...) {
    Log::Error(place + "unknown exception");
  }
}
}  // namespace engine
