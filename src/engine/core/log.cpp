#include "engine/core/log.h"
#include <cstdio>
#include "engine/core/internal.h"
#include "engine/core/log_watch.h"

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

Event<void(const std::string&, bool)> Log::written;

int Log::ErrorCount() { return errorsLogged; }

// What a listener logs is written, but not told to the listeners again.
static void Write(const std::string& line, bool isError) {
  std::fprintf(stderr, "%s%s\n", isError ? "error: " : "", line.c_str());
  static bool telling = false;
  if (std::exchange(telling, true)) return;
  Log::written(line, isError);
  telling = false;
}

void Log::Error(std::string_view text) {
  ++errorsLogged;
  Write(std::string(text) + Place(), true);
}

void Log::Debug(std::string_view text) {
  if (*debug) Write(std::string(text), false);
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
