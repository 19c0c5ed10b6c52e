/*
 * Plays a short film made by ffmpeg and checks what the player reports, step by step, without
 * waiting in real time for it. The listeners and Frames write into one shared story, such as
 * "prepared, plays, end", and the tests compare that text. Watch clears the story, prepares an
 * address and steps through 200 frames; the other tests drive the player themselves and call
 * Frames in between.
 */
#include <gtest/gtest.h>
#include <cstdlib>
#include "engine/data.h"
#include "engine/media.h"
#include "support/http_server.h"
#include "support/temporary_folder.h"
using namespace engine;

// Two seconds of a test picture with a tone, thirty pictures a second.
class Movies : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    folder = NewTemporaryFolder();
    good = folder + "/good.mp4";
    // Needs ffmpeg on the machine that runs the tests; if the command fails, the tests of this
    // suite cannot run.
    ASSERT_EQ(std::system(("ffmpeg -v error -f lavfi -i testsrc=size=160x90:rate=30:duration=2 -f lavfi -i "
                           "sine=duration=2 -pix_fmt yuv420p " +
                           good)
                              .c_str()),
              0);
  }

  static void TearDownTestSuite() { RemoveFile(folder); }

  Movies() {
    Paths::Use(folder);
    movie = Object::Create("Movie")->Add<VideoPlayer>();
    movie->prepared.Add({anyone, [this] {
      Note("prepared");
      if (playWhenPrepared) movie->Play();
    }});
    movie->loopPoint.Add({anyone, [this] { Note("end"); }});
  }

  ~Movies() override { Loop::Reset(); }

  void Note(const char* what) { story += (story.empty() ? "" : ", ") + std::string(what); }

  // Events told during a step come into the story before "plays". The flag seen lets a stretch of
  // playing be noted once, and it falls back when the movie rests, so playing after a pause is
  // noted again. The count played adds up the steps in which it ran.
  void Frames(int n) {
    for (int i = 0; i < n; ++i) {
      Loop::Step(1 / 60.0);
      if (movie->Playing() && !std::exchange(seen, true)) Note("plays");
      if (!movie->Playing()) seen = false;
      played += movie->Playing();
    }
  }

  std::string Watch(const std::string& url) {
    story.clear();
    played = 0;
    movie->url = url;
    movie->Prepare();
    // Prepare may not call its listeners from within itself; the news has to wait for a step.
    EXPECT_EQ(story, "");
    // About 3.3 seconds, enough for the two of the film.
    Frames(200);
    return story;
  }

  static inline std::string folder, good;
  Ref<VideoPlayer> movie;
  std::string story;
  bool playWhenPrepared = true, seen = false;
  int played = 0;
};

TEST_F(Movies, GoodOnesAndBrokenOnesTellTheSameStory) {
  const std::string bytes = *ReadFile(good), story = "prepared, plays, end";
  EXPECT_EQ(Watch(good), story);
  // Two seconds at 60 steps each; three steps of tolerance for start and end.
  EXPECT_NEAR(played, 120, 3);
  EXPECT_EQ(movie->Size(), (Vec2i{160, 90}));
  EXPECT_EQ(movie->target->size, (Vec2i{160, 90}));

  WriteFile(folder + "/text.mp4", "no movie");
  WriteFile(folder + "/list.mp4", "#EXTM3U\n#EXTINF:2,\n" + good + "\n");
  for (auto url :
       {folder + "/none.mp4", folder + "/text.mp4", folder + "/list.mp4", std::string("http://127.0.0.1:1/none.mp4")}) {
    // A missing or unreadable film must still report its end, so that whoever waits for it goes
    // on. It plays for a single step.
    EXPECT_EQ(Watch(url), story) << url;
    EXPECT_EQ(played, 1);
    EXPECT_EQ(movie->Size(), (Vec2i{16, 9}));
  }
  for (int i = 0; i < 40; ++i) {
    // Odd rounds keep the full length and even ones cut it at a random place; both then get up to
    // 20 random bytes.
    std::string damaged = i % 2 ? bytes : bytes.substr(0, std::size_t(Random::Int(0, int(bytes.size()))));
    for (int k = 0; k < 20 && !damaged.empty(); ++k)
      damaged[std::size_t(Random::Int(0, int(damaged.size())))] = char(Random::Int(0, 256));
    WriteFile(folder + "/damaged.mp4", damaged, FileAccess::Shared, false);
    movie->sound = i % 3;
    Watch(folder + "/damaged.mp4");
    // Its steps may be up to two seconds.
    for (int k = 0; k < 100 && this->story.find("end") == std::string::npos; ++k) Frames(100);
    EXPECT_EQ(this->story, story);
  }
}

TEST_F(Movies, PauseHoldsThePictureAndLoopsGoRound) {
  movie->loop = true;
  movie->url = "file://" + good;
  movie->Prepare();
  Frames(61);
  movie->Pause();
  EXPECT_FALSE(movie->Playing());
  // Ten seconds of pause, far longer than the film, must add nothing to the story.
  Frames(600);
  movie->Play();
  Frames(300);
  EXPECT_EQ(story, "prepared, plays, plays, end, end");  // six seconds: the third end comes with the next picture
  Frames(10);
  EXPECT_EQ(story, "prepared, plays, plays, end, end, end");

  movie->url = "";  // a skip: nothing more is told
  Frames(200);
  EXPECT_EQ(story, "prepared, plays, plays, end, end, end");
  EXPECT_FALSE(movie->Playing());
}

TEST_F(Movies, StopGoesBackToTheStart) {
  playWhenPrepared = false;
  movie->url = good;
  movie->Prepare();
  Frames(30);
  EXPECT_EQ(story, "prepared");
  EXPECT_EQ(movie->target->size, (Vec2i{160, 90}));  // at rest it shows its first picture
  movie->Play();
  Frames(100);
  movie->Stop();
  // One step at rest lets Frames notice the stop; otherwise the second start would not be noted.
  Frames(1);
  movie->Play();
  Frames(100);
  // Had Stop kept its place, 100 + 100 steps would have passed the 120 of the film and told an
  // end.
  EXPECT_EQ(story, "prepared, plays, plays");
  Frames(30);
  EXPECT_EQ(story, "prepared, plays, plays, end");
}

TEST_F(Movies, ComeFromTheWebOnceAndBringTheirSoundWhenAsked) {
  TestServer server;
  int asked = 0;
  server.http.Get("/.*", [&](const httplib::Request&, httplib::Response& reply) {
    ++asked;
    reply.set_content(*ReadFile(good), "video/mp4");
  });
  const std::string url = server.Start() + "/film";
  Sound::Meter(true);
  EXPECT_EQ(Watch(url), "prepared, plays, end");
  EXPECT_EQ(Sound::Peak(Sound::Category::BGM, 0), 0);
  // The loop keeps the film sounding until the 200 steps are over, when the level is read.
  movie->sound = movie->loop = true;
  Watch(url);
  EXPECT_GT(Sound::Peak(Sound::Category::BGM, 0), .05f);
  // Both showings used the same address, but the server was asked for it once.
  EXPECT_EQ(asked, 1);
}
