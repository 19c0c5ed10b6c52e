// Which pixels are kept, and when they are let go.
#include <gtest/gtest.h>
#include <chrono>
#include <thread>
#include "engine/core/offered_scenes.h"
#include "engine/draw/frame.h"
#include "engine/draw/pictures.h"
using namespace engine;

namespace {
// A picture that counts how often its pixels are made.
struct Counting {
  // Counts when the work is planned, not when it is done. The work takes its own copy of the size,
  // so it needs nothing from the source when it runs.
  struct Source : PixelSource {
    Source(Vec2i s, int& count) : size(s), made(count) {}

    PixelWork Plan(float) override {
      ++made;
      return [size = size] { return Pixels{size, std::vector<std::uint8_t>(std::size_t(size.x * size.y) * 4, 255)}; };
    }

    Vec2i size;
    int& made;
  };

  explicit Counting(Vec2i size = {1280, 720})
      : picture(MakePicture("counting", size, {}, std::make_unique<Source>(size, made))) {}

  // What a draw does.
  void Ask() const { Pictures::Find(*picture, 1); }

  // The source inside the picture refers to this number, so a Counting must not be copied or
  // moved.
  int made = 0;
  Shared<Picture> picture;
};

struct Keeping : testing::Test {
  // A fresh scene and an empty atlas, so that pixels kept by an earlier test do not disturb the
  // counts.
  void SetUp() override {
    Screen::Open({1280, 720}, true);
    ChangeScene();
    Atlas::Drop();
  }

  void TearDown() override { Loop::Reset(); }

  static void ChangeScene() {
    ChangeSceneUnseen();
    DrawFrame({});
  }

  // The static count gives a new scene name for each call, also across tests. The step lets the
  // load happen, but no frame is drawn, which is the difference from ChangeScene.
  static void ChangeSceneUnseen() {
    static int count = 0;
    const std::string name = "Empty" + std::to_string(++count);
    Scenes::Offer(name, "<scene/>");
    Scenes::Load(name, LoadMode::Single);
    Loop::Step(1 / 60.0);
  }
};
}  // namespace

TEST_F(Keeping, ALargePictureOutlastsOneSceneChangeButNoSceneWithoutIt) {
  Counting everywhere, once;
  once.Ask();
  // The picture called once goes unused through the whole second scene, so the second change lets
  // it go and asking again makes it anew.
  for (int scene = 0; scene < 2; ++scene) {
    everywhere.Ask();
    ChangeScene();
  }
  everywhere.Ask();
  once.Ask();
  EXPECT_EQ(everywhere.made, 1);
  EXPECT_EQ(once.made, 2);
}

TEST_F(Keeping, LeafingThroughLargePicturesKeepsTheLatestTheShownAndThePrepared) {
  Counting background, prepared, pages[20];
  prepared.picture->Prepare();
  // The background is asked for in each frame and stays in use throughout. Page 16 is the fourth
  // from the end and still counts among the latest.
  for (const Counting& page : pages)
    for (int frame = 0; frame < 20; ++frame) {
      background.Ask();
      page.Ask();
      DrawFrame({});
    }
  EXPECT_LE(Pictures::PixelsHeld(), Screenfuls(10));
  for (const Counting* kept : {&background, &prepared, &pages[16]}) {
    kept->Ask();
    EXPECT_EQ(kept->made, 1);
  }
}

TEST_F(Keeping, TheAtlasIsTakenOverWhileItIsSmallAndNeverGrowsWithoutEnd) {
  Counting icon({64, 64});
  icon.Ask();
  ChangeScene();
  icon.Ask();
  EXPECT_EQ(icon.made, 1);

  for (int i = 0; i < 700; ++i) {  // 44 pages
    Counting({250, 250}).Ask();
    DrawFrame({});
    ASSERT_LE(Atlas::PixelsHeld(), Screenfuls(32));
  }
  ChangeScene();
  EXPECT_EQ(Atlas::PixelsHeld(), 0);
}

TEST_F(Keeping, WhatIsMadeWhileASceneLoadsIsThereInItsFirstPicture) {
  // Together 6.25 million pixels, almost seven screens of 1280 x 720.
  for (int i = 0; i < 100; ++i) Counting({250, 250}).Ask();  // more than a new scene takes over
  const long before = Pictures::PixelsHeld();
  ChangeSceneUnseen();
  Counting icon({64, 64});
  icon.picture->Prepare();
  // Steps without drawing until the held pixels change, for at least five seconds if they do not.
  // Waiting by frames drawn would spoil the test, as the first picture must come after.
  for (int frame = 0; frame < 1000 && Pictures::PixelsHeld() == before; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Loop::Step(1 / 60.0);
  }
  DrawFrame({});
  icon.Ask();
  EXPECT_EQ(icon.made, 1);
}

TEST_F(Keeping, WhatASceneHasPreparedStaysUntilItEndsThoughItWasNeverDrawn) {
  Counting wanted, forgotten, pages[8];
  wanted.Ask();
  ChangeSceneUnseen();
  const long before = Pictures::PixelsHeld();
  forgotten.picture->Prepare();
  for (int frame = 0; frame < 1000 && Pictures::PixelsHeld() == before; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Loop::Step(1 / 60.0);
  }
  ChangeSceneUnseen();
  // Preparing it again in the new scene, before the eight pages crowd in, is what saves it. The
  // forgotten one gets no such call and has to be made twice.
  wanted.picture->Prepare();
  for (const Counting& page : pages) page.Ask();
  for (int frame = 0; frame < 20; ++frame) DrawFrame({});
  wanted.Ask();
  forgotten.Ask();
  EXPECT_EQ(wanted.made, 1);
  EXPECT_EQ(forgotten.made, 2);
}

TEST_F(Keeping, PreparedPicturesArriveByThemselvesAndMayBeGivenUpOnTheWay) {
  const long before = Pictures::PixelsHeld();
  Counting wanted;
  // These are gone at the end of each statement, so nobody holds their pictures any more when the
  // work is done.
  for (int i = 0; i < 8; ++i) Counting().picture->Prepare();
  wanted.picture->Prepare();
  wanted.picture->Prepare();
  EXPECT_EQ(Pictures::PixelsHeld(), before);

  for (int frame = 0; frame < 6000 && Pictures::PixelsHeld() == before; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Loop::Step(1 / 60.0);
  }
  // One screenful means that the given up pictures left nothing and that preparing twice held the
  // wanted one once.
  EXPECT_EQ(Pictures::PixelsHeld(), before + Screenfuls(1));
  wanted.Ask();
  EXPECT_EQ(wanted.made, 1);
}
