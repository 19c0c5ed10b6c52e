/*
 * Drives the sound engine by stepping the loop by hand, 60 steps to a second, and judges it by
 * playback positions and metered peaks. The fixture borrows wave lines from the built-in cue text,
 * and each test writes a small sheet around them and starts cues through a player. The meter has
 * to be switched on before a peak is worth reading, and every measurement moves time on, so the
 * order of calls within a test matters. The last test needs no sheet: it feeds sine blocks
 * straight to the limiter.
 */
#include <gtest/gtest.h>
#include <SDL.h>
#include <cstdlib>
#include "engine/data.h"
#include "engine/media.h"
#include "engine/media/limiter.h"
#include "engine/media/sound_hold.h"
#include "support/folder_test.h"
using namespace engine;
using Sound::Category;

namespace {
constexpr double kFrame = 1 / 60.0;

// Half a step is added before the cast so that a product just below a whole number does not lose a
// frame: .3 s gives 18.5 and so 18 steps.
void Wait(double seconds) {
  for (int i = 0; i < int(seconds * 60 + .5); ++i) Loop::Step(kFrame);
}
}  // namespace

// Sheets whose waves are those of the built-in one: "tune" is a long loop of music, "tap" an effect, "voice" somebody
// speaking.
class Sounds : public FolderTest {
 protected:
  // Takes the first wave line after each cue's heading. The space after the cue's name keeps a
  // longer name with the same beginning from matching. The path in builtIn is ready here because
  // default member initialisers run before the constructor's body.
  Sounds() {
    const std::string cues = *ReadFile(builtIn + ".acb.bytes");
    const auto wave = [&](const char* cue) {
      const auto at = cues.find("  wave", cues.find(std::string("cue ") + cue + " "));
      return cues.substr(at, cues.find('\n', at) - at);
    };
    tune = wave("BGM_Title"), tap = wave("SE_00CMN_0003_PopUP"), voice = wave("VO_CMN_001");
  }

  // The borrowed wave lines fit the built-in wave file, so that is the default. A test that wants
  // a missing or damaged one passes its own path.
  Sound::Sheet Sheet(const std::string& cues, const std::string& waves = "") {
    WriteFile(folder + "/test.acb", cues);
    return Sound::LoadSheet(folder + "/test.acb", waves.empty() ? builtIn + ".awb.bytes" : waves);
  }

  Sound::Sheet Usual() {
    return Sheet("cue tune BGM loop\n" + tune + "\ncue tap\n" + tap + "\ncue voice VO\n" + voice + "\n");
  }

  static Sound::Playback Start(Sound::Player& player, const Sound::Sheet& sheet, const char* cue) {
    EXPECT_TRUE(player.SetCue(sheet, cue)) << cue;
    return player.Start();
  }

  // Uses up the seconds it listens for, so two calls in a row hear two successive stretches. With
  // the meter off it returns 0.
  static float Loudest(Category c, double seconds) {
    float loudest = 0;
    for (int i = 0; i < int(seconds * 60); ++i) Loop::Step(kFrame), loudest = std::max(loudest, Sound::Peak(c, 0));
    return loudest;
  }

  const std::string builtIn = Paths::Resources() + "/sound/Sound_OnROM";
  std::string tune, tap, voice;
};

TEST_F(Sounds, FiveOfAKindInOneFrameAreAsLoudAsOne) {
  Sound::Meter(true);
  Sound::Player player;
  Start(player, Usual(), "tap");
  const float one = Loudest(Category::SE, 2);
  for (int i = 0; i < 5; ++i) player.Start();
  // Without this check two silent stretches would pass as equally loud.
  EXPECT_GT(one, .01f);
  EXPECT_NEAR(Loudest(Category::SE, 2), one, one * .1f);
}

TEST_F(Sounds, OneCueStartedTwiceIsTwoPlaybacks) {
  Sound::Player player;
  auto sheet = Usual();
  auto first = Start(player, sheet, "tune"), second = player.Start();
  first.Stop();
  EXPECT_FALSE(first.Playing());
  Wait(1);
  EXPECT_TRUE(second.Playing());
  // The tolerance of .02 s is a little more than one frame of 1/60 s.
  EXPECT_NEAR(second.Seconds(), 1, .02);
  EXPECT_EQ(player.GetStatus(), Sound::Player::Status::Playing);
  second.Pause(true);
  Wait(1);
  EXPECT_TRUE(second.Playing());
  EXPECT_NEAR(second.Seconds(), 1, .02);
  { Sound::Player gone = std::move(player); }
  // The player was moved into the inner block and destroyed at its end, and its playback ended
  // with it.
  EXPECT_FALSE(second.Playing());
}

// One second runs before the hold and one after it, with five held in between: the playing one
// reads 2, the one begun during the hold 1, and the one paused by hand stays at 0 because lifting
// the hold does not resume it.
TEST_F(Sounds, HeldOnesGoOnAsTheyWereAndThoseBegunMeanwhileBeginThen) {
  Sound::Player player;
  const auto sheet = Usual();
  const auto paused = Start(player, sheet, "tune"), playing = player.Start();
  paused.Pause(true);
  Wait(1);
  Sound::Hold(true);
  const auto later = player.Start();
  Wait(5);
  EXPECT_EQ(later.Seconds(), 0);
  Sound::Hold(false);
  Wait(1);
  EXPECT_EQ(paused.Seconds(), 0);
  EXPECT_NEAR(playing.Seconds(), 2, .02);
  EXPECT_NEAR(later.Seconds(), 1, .02);
}

TEST_F(Sounds, EndAfterTheSameFrameWhetherHeardOrNotUnlessTheyLoop) {
  auto sheet = Usual();
  int frames[2] = {};
  for (bool heard : {false, true}) {
    Sound::Meter(heard);  // then the sound is decoded
    Sound::Player player;
    auto voice = Start(player, sheet, "voice");
    // The limit of 1000 frames, about 17 s, turns a sound that does not end into a failure instead
    // of a hang.
    for (; voice.Playing() && frames[heard] < 1000; ++frames[heard]) Loop::Step(kFrame);
    EXPECT_EQ(player.GetStatus(), Sound::Player::Status::Ended);
    // Looping is set after the first playback has ended, so it is the next start that must obey
    // it.
    player.SetLoop(true);
    voice = player.Start();
    Wait(10);
    EXPECT_TRUE(voice.Playing());
  }
  // Guards the comparison below: two playbacks that ended at once would also agree.
  EXPECT_GT(frames[0], 30);
  EXPECT_NEAR(frames[0], frames[1], 1);
}

// The meter still moves with the category's volume at 0, but the player's own volume does count,
// once Update has passed it on. The short wait after that lets the change arrive before silence is
// measured.
TEST_F(Sounds, VoicesMoveTheMeterBeforeTheirVolume) {
  auto sheet = Usual();
  Sound::Player player;
  Start(player, sheet, "voice");
  EXPECT_EQ(Loudest(Category::VO, .5), 0);  // off
  Sound::Meter(true);
  Sound::SetCategoryVolume(Category::VO, 0);
  player.Start();
  EXPECT_GT(Loudest(Category::VO, .5), .05f);
  EXPECT_EQ(Loudest(Category::BGM, .1), 0);
  player.SetVolume(0);
  EXPECT_GT(Loudest(Category::VO, .1), .01f);  // not before the update
  player.Update();
  Wait(.1);
  EXPECT_EQ(Loudest(Category::VO, .1), 0);
}

// The text after the wave of "layers" ties its loudness to the control Mix, full at 0 and silent
// at 1. The cues hush, mix and end have no wave and only act on sounds that already run.
TEST_F(Sounds, CuesActOnWhatRunsAndOnNothingLater) {
  auto sheet = Sheet("cue tune BGM loop\n" + tune + "\ncue layers BGM loop\n" + tune +
                     " Mix 0:1 1:0\ncue hush\n  level BGM 0 over .2\ncue mix\n  control Mix 1 over .1\n"
                     "cue end\n  stop BGM over .1\ncue tap\n" +
                     tap + "\n");
  Sound::Meter(true);
  Sound::Player music, actions;
  auto first = Start(music, sheet, "tune");
  EXPECT_GT(Loudest(Category::BGM, 2), .01f);
  Start(actions, sheet, "hush");
  Wait(.3);
  EXPECT_EQ(Loudest(Category::BGM, 1), 0);
  EXPECT_TRUE(first.Playing());
  auto second = music.Start();
  EXPECT_GT(Loudest(Category::BGM, 2), .01f);  // was not there when the music was lowered
  auto tapping = Start(actions, sheet, "tap");
  Start(actions, sheet, "end");
  // No step lies between the stop and this check: playbacks count as ended at once, though the cue
  // asks for a fade of .1 s. The tap is of another category and goes on.
  EXPECT_FALSE(first.Playing() || second.Playing());
  EXPECT_TRUE(tapping.Playing());

  music.SetControl("Mix", 0);
  auto layer = Start(music, sheet, "layers");
  EXPECT_GT(Loudest(Category::BGM, 2), .01f);
  Start(actions, sheet, "mix");
  music.SetVolume(.9f);
  music.Update();  // brings the new volume and not the old control
  Wait(.2);
  EXPECT_EQ(Loudest(Category::BGM, 1), 0);
  EXPECT_TRUE(layer.Playing());
}

// The fade of 2 s must survive a volume change from the player and must not be stretched by a cue
// that raises the level over 9 s. The raise comes after 1.2 s, and the last measurement begins at
// 2.2 s, when the fade has to be over.
TEST_F(Sounds, WhatFadesOutIsNeitherCutOffNorDrawnOut) {
  auto sheet = Sheet("cue tune BGM loop\n" + tune + "\ncue end\n  stop BGM over 2\ncue raise\n  level BGM 1 over 9\n");
  Sound::Meter(true);
  Sound::Player music, actions;
  Start(music, sheet, "tune");
  Wait(2);
  Start(actions, sheet, "end");
  music.SetVolume(.9f);
  music.Update();
  Wait(.2);
  EXPECT_GT(Loudest(Category::BGM, 1), .01f);
  Start(actions, sheet, "raise");
  Wait(1);
  EXPECT_EQ(Loudest(Category::BGM, .5), 0);
}

TEST_F(Sounds, DamagedFilesAreSilentAndEnd) {
  EXPECT_FALSE(Sound::LoadSheet(folder + "/none.acb", ""));
  Sound::Player player;
  EXPECT_FALSE(player.SetCue({}, "tune"));
  EXPECT_FALSE(player.Start().Playing());

  // The bad lines cost neither the sheet nor its cue: index 0 can still be set, while 1 lies past
  // the only cue. With no wave file behind it the playback ends at once.
  auto cut = Sheet("nonsense\ncue tune BGM loop volume nan\n" + tune + "\n  wave 99999999999 5\n  wave -4 x\n  level\n",
                   folder + "/none.awb");
  EXPECT_FALSE(player.SetCue(cut, 1));
  ASSERT_TRUE(player.SetCue(cut, 0));
  EXPECT_FALSE(player.Start().Playing());

  std::string waves = *ReadFile(builtIn + ".awb.bytes");
  Sound::Meter(true);
  // There is nothing to expect in these rounds except to come through them. Each cuts the wave
  // file at a random length and overwrites 200 bytes. Two rounds in three play the whole file as a
  // single wave, and every fourth empties it while the sound is running.
  for (int round = 0; round < 60; ++round) {
    std::string damaged = waves.substr(0, 400000 + std::size_t(Random::Int(0, 400000)));
    for (int i = 0; i < 200; ++i) damaged[std::size_t(Random::Int(0, int(damaged.size())))] = char(Random::Int(0, 256));
    WriteFile(folder + "/damaged.awb", damaged, FileAccess::Shared, false);
    auto sheet = Sheet("cue tune BGM loop\n  wave 0 " + std::to_string(damaged.size()) + "\ncue tap\n" + tap + "\n",
                       folder + "/damaged.awb");
    player.SetCue(sheet, round % 3 ? "tune" : "tap");
    player.Start();
    Wait(.3);
    if (round % 4 == 0) WriteFile(folder + "/damaged.awb", "", FileAccess::Shared, false);
    Wait(.3);
    player.Stop();
  }
}

TEST_F(Sounds, FeedsAreHeardInTheirCategory) {
  Sound::Meter(true);
  Sound::Feed feed(Category::BGM);
  // Two floats for each of the 48000 frames pushed. They are heard during the first .5 s and must
  // be used up after 1.1 s.
  std::vector<float> second(2 * 48000, .5f);
  feed.Push(second.data(), 48000);
  EXPECT_EQ(Loudest(Category::BGM, .5), .5f);
  Wait(.6);
  EXPECT_EQ(Loudest(Category::BGM, .2), 0);
}

TEST_F(Sounds, ACardPlaysThemByItself) {
  ASSERT_TRUE(Sound::Open());  // SDL's dummy
  Sound::Player player;
  auto sheet = Usual();
  std::vector<Sound::Playback> all;
  for (int i = 0; i < 60; ++i) {
    all.push_back(Start(player, sheet, i % 3 ? "tap" : "tune"));
    // Only even indices are stopped, since i / 2 is even whenever i is a multiple of 4. So all[3],
    // a looping tune, runs through to the checks below.
    if (i % 4 == 0) all[std::size_t(i / 2)].Stop();
    player.SetVolume(float(i % 5) / 5);
    player.Update();
    // A step of no length: while the card is open, time for the sounds passes through it and the
    // delay, not through the loop. After Close the loop's steps move them again.
    Loop::Step(0);
    SDL_Delay(5);
  }
  EXPECT_GT(all[3].Seconds(), .1f);
  Sound::Close();
  const float at = all[3].Seconds();
  Wait(1);
  EXPECT_NEAR(all[3].Seconds(), at + 1, .02);
}

TEST(Limiter, ALoudToneKeepsItsShapeAndAQuietOneIsLeftAlone) {
  Sound::Limiter limiter;
  // Returns the peak of the last block. Both channels carry the same sine, hence i / 2, and a
  // clipped wave would show as samples of exactly 1.
  const auto crestOf = [&limiter](float loudness, int blocks) {
    std::vector<float> block(1024);
    for (int n = 0; n < blocks; ++n) {
      for (std::size_t i = 0; i < block.size(); ++i) block[i] = loudness * std::sin(float(i / 2) * .05f);
      limiter.Apply(block);
    }
    EXPECT_EQ(std::ranges::count(block, 1.f), 0) << "flat tops";
    return std::ranges::max(block);
  };
  // The very first block is already brought down to about .95, so there is no run-in. The quiet
  // tone then gets 30 blocks for the gain to recover.
  EXPECT_NEAR(crestOf(1.6f, 1), .95f, .02f);
  EXPECT_NEAR(crestOf(.5f, 30), .5f, .001f);
}
