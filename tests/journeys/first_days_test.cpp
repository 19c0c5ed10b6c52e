// A new player always has a next thing to do and the means for it, the header never lies, and the music plays.
#include "tools/first_days.h"

#include <gtest/gtest.h>

#include "app/account.h"
#include "engine/core/log_watch.h"
#include "engine/media/mixer_watch.h"

namespace {
// Follows the music from frame to frame.
class Ear {
 public:
  void Listen() {
    std::vector<std::string> tunes;
    for (const Sound::Sounding& sound : Sound::NowPlaying())
      if (sound.category == Sound::Category::BGM && sound.loudness > 0) tunes.push_back(sound.cue);
    if (tunes.size() > 1) complaint = tunes[0] + " plays with " + tunes[1] + " in " + Scenes::Active();

    // A story may ask for silence.
    silentFrames_ = tunes.empty() && Scenes::Active() != "AdvScene" ? silentFrames_ + 1 : 0;
    if (silentFrames_ > kLongestRest) complaint = "no music in " + Scenes::Active();
  }

  std::string complaint;

 private:
  static constexpr int kLongestRest = 6 * 60;
  int silentFrames_ = 0;
};

// The names of all preferences.
std::string Remembered() {
  std::string names;
  const auto preferences = Json::Parse(ReadFile(Paths::Data() + "/preferences.json").value_or(""));
  for (const auto& [name, value] : preferences.value().Members()) names += name + " ";
  return names;
}
}  // namespace

TEST(FirstDays, EveryStepCanBeTakenAndTheCountersFollowTheServer) {
  Screen::Open({1280, 720}, true);
  const int errorsBefore = Log::ErrorCount();
  Ear ear;
  Visit visit(Begin::Tutorial);
  visit.whileWaiting = [&ear] { ear.Listen(); };
  for (const FirstDays::Step& step : FirstDays::Steps()) {
    SCOPED_TRACE(step.name);
    step.play(visit);
    EXPECT_EQ(FirstDays::CompareCounters(visit), "");
    EXPECT_EQ(std::exchange(ear.complaint, ""), "");
    ASSERT_EQ(Log::ErrorCount(), errorsBefore);
  }

  Account::Forget();
  EXPECT_EQ(Remembered(), "ABHK PRELOADED dateBirth ") << "a new player begins on a new device";
}
