#include "ordeals.h"

#include <fmt/format.h>
#include <cstdio>

#include "engine/core/log_watch.h"
#include "tools/hasty_fingers.h"

namespace {
std::vector<std::string> errors;  // of the present play

void NoteLine(const std::string& line, bool isError) {
  if (isError) errors.push_back(line);
}

// Listeners end with each restart of the game, so they are set anew in its first frame.
void Listen() {
  static Lasting<bool> listening;
  if (std::exchange(*listening, true)) return;
  Log::written.Add({anyone, &NoteLine});
}

const Loop::Hook listen(Phase::Input, &Listen);
}  // namespace

bool Try(const Chapter& chapter, const std::string& prefix, const std::string& expected,
         std::function<void(Walk&)> play) {
  Walk walk(chapter.begin, prefix);
  walk.insteadOfPicture = [] {};
  errors.clear();
  std::string trouble;
  try {
    play(walk);
  } catch (const std::exception& stuck) {
    trouble = stuck.what();
  }
  std::erase_if(errors, [&](auto& line) { return !expected.empty() && line.find(expected) != std::string::npos; });
  if (trouble.empty() && errors.empty()) return true;
  walk.insteadOfPicture = {};
  walk.whileWaiting = {};
  walk.Save("TROUBLE");
  fmt::print("{}: {}\n", prefix, trouble.empty() ? errors.front() : trouble);
  std::fflush(stdout);
  return false;
}

void PlayUntilInterrupted(const Chapter& chapter, Walk& walk) {
  try {
    chapter.play(walk);
  } catch (const Interruption&) {}
  walk.whileWaiting = {};
}

bool PlayFingers(const std::vector<const Chapter*>& chapters, const std::string& folder, int seeds) {
  constexpr int kTaps = 60;
  bool good = true;
  for (const Chapter* chapter : chapters) {
    bool reached = true;
    for (int picture = 1; reached; ++picture) {
      for (int seed = 1; seed <= seeds && reached; ++seed) {
        auto play = [&](Walk& walk) {
          int seen = 0;
          reached = false;
          walk.insteadOfPicture = [&] {
            if (++seen == picture) throw Interruption();
          };
          PlayUntilInterrupted(*chapter, walk);
          reached = seen == picture;
          HastyFingers fingers(walk, unsigned(picture * 1000 + seed));
          fingers.TapBlindly(kTaps);
          fingers.FindWayHome();
        };
        good = Try(*chapter, fmt::format("{}/{}-{}-seed{}", folder, chapter->name, picture, seed), "", play) && good;
      }
    }
    fmt::print("tried {}\n", chapter->name);
  }
  return good;
}
