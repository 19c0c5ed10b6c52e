#include "fingers.h"

#include <fmt/format.h>
#include <cstdio>
#include <cstring>
#include <map>

#include "tools/first_days.h"
#include "tools/hasty_fingers.h"

namespace {
constexpr int kGestures = 300;

// What is bound to happen where a chapter has taken a way that no player has: into a battle without the server's
// consent, into a poverty that the server does not know of, into popups that no screen opens, or into the developers'
// menu, which plays the last scenario also when there was none.
const std::map<std::string, std::string> kExpected = {
    {"battle-fight", "has refused"},       {"hud-special", "has refused"},          {"hud-traps", "has refused"},
    {"hud-warnings", "has refused"},       {"area-lacking", "the header is wrong"}, {"shop-panel", "has refused"},
    {"developer", "no name for a script"}, {"editors", "no name for a script"},     {"hud-encores", "has refused"},
};

enum class Outcome { Good, Trouble, NoSuchPicture };

// Ends a chapter early.
struct Interruption {};

// False: the chapter has fewer pictures.
bool PlayUntilPicture(const Chapter& chapter, Walk& walk, int picture) {
  int seen = 0;
  walk.insteadOfPicture = [&] {
    if (++seen == picture) throw Interruption();
  };
  try {
    chapter.play(walk);
  } catch (const Interruption&) {}
  walk.insteadOfPicture = {};
  walk.whileWaiting = {};
  return seen == picture;
}

void Say(const std::string& text) {
  std::fputs(text.c_str(), stdout);
  std::fflush(stdout);
}

Outcome Run(const Chapter& chapter, const std::string& folder, int picture, int seed) {
  const std::string name = fmt::format("{}-{}-seed{}", chapter.name, picture, seed);
  const std::string prefix = folder + "/" + name;
  Walk walk(chapter.begin, prefix);
  if (!PlayUntilPicture(chapter, walk, picture)) return Outcome::NoSuchPicture;

  Say(fmt::format("{} begins in {}\n", name, Scenes::Active()));  // first: a crash leaves no time for it
  // Chapters that begin alike shall not be tapped alike.
  HastyFingers fingers(walk, unsigned(std::hash<std::string>()(name)));
  fingers.Expect(kExpected.contains(chapter.name) ? kExpected.at(chapter.name) : chapter.expected);
  try {
    fingers.TapBlindly(kGestures);
    fingers.FindWayHome();
    if (const std::string wrong = FirstDays::CompareCounters(walk); !wrong.empty())
      fingers.Report("the header is wrong: " + wrong);
    return Outcome::Good;
  } catch (const Player::Stuck& trouble) {
    const std::string_view story = trouble.what();
    Say(fmt::format("{} TROUBLE: {}\n", name, story.substr(0, story.find('\n'))));
    WriteFile(prefix + ".txt", story);
    walk.Save("TROUBLE");
    return Outcome::Trouble;
  }
}

bool RunChapter(const Chapter& chapter, const std::string& folder, Numbers seeds, Numbers pictures) {
  bool good = true;
  for (int picture = pictures.first; picture <= pictures.last; picture += pictures.step) {
    for (int seed = seeds.first; seed <= seeds.last; seed += seeds.step) {
      const Outcome outcome = Run(chapter, folder, picture, seed);
      if (outcome == Outcome::NoSuchPicture) return good;
      good = good && outcome == Outcome::Good;
    }
  }
  return good;
}
}  // namespace

Numbers Numbers::Read(const char* text) {
  Numbers numbers;
  std::sscanf(text, "%d-%d/%d", &numbers.first, &numbers.last, &numbers.step);
  if (!std::strchr(text, '-')) numbers.last = numbers.first;
  numbers.step = std::max(numbers.step, 1);
  return numbers;
}

bool PlayFingers(const std::vector<const Chapter*>& chapters, const std::string& folder, Numbers seeds,
                 Numbers pictures) {
  bool good = true;
  for (const Chapter* chapter : chapters) {
    try {
      good = RunChapter(*chapter, folder, seeds, pictures) && good;
    } catch (const Player::Stuck& stuck) {
      Say(fmt::format("{} gets stuck by itself: {}\n", chapter->name, stuck.what()));
      good = false;
    }
  }
  return good;
}
