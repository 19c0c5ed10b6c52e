/*
 * Plays chapters without pictures and checks that the game survives requests that go wrong.
 * PlayMishaps first plays a chapter whole; the paths that NoteRequest gathered meanwhile decide
 * which requests Suffer spoils, with one play for each path and mishap. Try empties the two shared
 * lists at the start of a play, and turns an exception or an unexpected error line into a picture,
 * a printed line and false. Interruption is the private signal by which Suffer leaves a chapter
 * once the error popup stands.
 */
#include "ordeals.h"

#include <fmt/format.h>
#include <cstdio>
#include <set>

#include "engine/core/log_watch.h"
#include "net/api_watch.h"
#include "net/error_pop_up_manager.h"
#include "tools/hasty_fingers.h"

namespace {
// Ends a chapter early.
struct Interruption {};

std::vector<std::string> requests, errors;  // of the present play

// Cut at the question mark, so that one route with different query values counts as the same path;
// without a question mark the whole path stays.
void NoteRequest(const std::string& path) { requests.push_back(path.substr(0, path.find('?'))); }

void NoteLine(const std::string& line, bool isError) {
  if (isError) errors.push_back(line);
}

// Listeners end with each restart of the game, so they are set anew in its first frame.
void Listen() {
  static Lasting<bool> listening;
  // exchange hands back the old value: the first frame finds false and adds the listeners, later
  // frames find true and leave. Otherwise a request would be noted several times.
  if (std::exchange(*listening, true)) return;
  ApiWatch::sent.Add({anyone, &NoteRequest});
  Log::written.Add({anyone, &NoteLine});
}

const Loop::Hook listen(Phase::Input, &Listen);

// Begins the chapter without pictures and hands it to `play`. False, with a line and a picture: it has got stuck, or
// the game has logged an error that does not hold the expected words.
bool Try(const Chapter& chapter, const std::string& prefix, const std::string& expected,
         std::function<void(Walk&)> play) {
  Walk walk(chapter.begin, prefix);
  walk.insteadOfPicture = [] {};
  requests.clear();
  errors.clear();
  std::string trouble;
  try {
    play(walk);
  } catch (const std::exception& stuck) {
    trouble = stuck.what();
  }
  // An empty `expected` forgives nothing. The check is needed because find succeeds at once for an
  // empty string, which would erase every error.
  std::erase_if(errors, [&](auto& line) { return !expected.empty() && line.find(expected) != std::string::npos; });
  if (trouble.empty() && errors.empty()) return true;
  walk.insteadOfPicture = {};
  // When a chapter gets stuck, the hook from Suffer is still set here, and it refers to things of
  // a call that has ended.
  walk.whileWaiting = {};
  walk.Save("TROUBLE");
  fmt::print("{}: {}\n", prefix, trouble.empty() ? errors.front() : trouble);
  std::fflush(stdout);
  return false;
}

// Only Interruption ends here; a chapter that gets stuck passes on to Try. The hook goes before
// Suffer waits again, or the popup would throw once more, outside this try.
void PlayUntilInterrupted(const Chapter& chapter, Walk& walk) {
  try {
    chapter.play(walk);
  } catch (const Interruption&) {}
  walk.whileWaiting = {};
}

struct Mishap {
  const char* name;
  Pairs how;
};

void Suffer(const Chapter& chapter, Walk& walk, const std::string& path, const Mishap& mishap) {
  Pairs form = mishap.how;
  form.emplace_back("path", path);
  walk.Post("demo/fail", form);
  walk.whileWaiting = [&] {
    // The popup alone could belong to another request, so the path must have gone out too.
    if (ErrorPopUpManager::IsOpenPopup() && std::ranges::count(requests, path) > 0) throw Interruption();
  };
  PlayUntilInterrupted(chapter, walk);
  // Gives an unasked repeat time to show in `requests`: a count of 1 passes, 2 is trouble.
  walk.Wait(3);
  if (std::ranges::count(requests, path) > 1) throw Player::Stuck("it was sent again unasked");
  HastyFingers(walk, 1).FindWayHome();
}
}  // namespace

bool PlayMishaps(const std::vector<const Chapter*>& chapters, const std::string& folder) {
  const Mishap mishaps[] = {
      {"refused", {{"rc", "409"}}}, {"lost", {{"status", "500"}}}, {"reply-lost", {{"status", "500"}, {"late", "1"}}}};
  bool good = true;
  std::set<std::string> done;
  for (const Chapter* chapter : chapters) {
    // Try stands left of &&, so a chapter is played even when an earlier one has failed.
    good = Try(*chapter, folder + "/" + chapter->name, "", chapter->play) && good;
    // Loops over a copy, because each Try below clears `requests`.
    for (const std::string& path : std::vector(requests)) {
      if (path.starts_with("debug/") || !done.insert(path).second) continue;
      std::string name = path;
      std::ranges::replace(name, '/', '-');
      for (const Mishap& mishap : mishaps) {
        const std::string prefix = fmt::format("{}/{}-{}-{}", folder, chapter->name, name, mishap.name);
        good = Try(*chapter, prefix, path, [&](Walk& walk) { Suffer(*chapter, walk, path, mishap); }) && good;
      }
      fmt::print("tried {}\n", path);
    }
  }
  return good;
}
