/*
 * Plays hand-made lists of key frames on a special attack player and checks what each key does,
 * and when, without any battle. A test collects keys with At, starts them with Play and moves the
 * clock with Wait. The player reports back through two callbacks, which note the key types in
 * heard and count the endings in ends. Templates have to be offered to the player before a key
 * asks for them by name, and the camera has to exist before a key moves it.
 */
#include <gtest/gtest.h>

#include "battle/sim/special/special_attack_effect_manager.h"

namespace {
using KeyType = SpecialAttackKeyType;
using TimelineUtility::KeyData;

// A player with two templates loaded ahead, and a camera.
class TestPlayer : public SpecialAttackEffectManager {
 public:
  FIELDS()

  void Offer(const std::string& name) {
    const std::string markup = "<object><Animator controller='ui'/></object>";
    // Stored under the name that a key will use, so the player finds the template without any
    // asset being loaded.
    preloadGoDict[name] = Templates::Read(markup.c_str(), name);
  }
};
}  // namespace

REGISTER(TestPlayer, SpecialAttackEffectManager)

namespace {
class Timelines : public testing::Test {
 protected:
  Timelines() {
    camera->tag = "MainCamera";
    camera->Add<Camera>();
    // Away from the origin, so a camera that is merely reset to zero does not pass for one that
    // has come back.
    camera->SetPosition({5, 6, -10});
    player->Offer("Cake");
    player->Offer("Crane");
  }

  ~Timelines() override { Loop::Reset(); }

  void At(float time, KeyType type, std::string value1 = {}, std::string value2 = {}) {
    // One frame per call, even for equal times, and in the order of the calls. Sorting is left to
    // the player.
    timeline.KeyFrameList.push_back({time, {{int(type), value1, value2}}});
  }

  void Play() { player->Spawn(timeline, OnFin(), {}, OnKey()); }

  Callback<void()> OnFin() {
    return {anyone, [this] { ++ends; }};
  }

  Callback<void(int)> OnKey() {
    return {anyone, [this](int type) { heard.push_back(KeyType(type)); }};
  }

  static void Wait(float seconds) {
    // Steps the loop by hand in sixtieths, so no real time passes: .8 seconds are 48 steps. A key
    // at .51 lies between steps 30 and 31, clear of rounding.
    for (int i = 0; i < seconds * 60; ++i) Loop::Step(1 / 60.0);
  }

  Ref<Object> camera = Object::Create("Camera");
  Ref<TestPlayer> player = Object::Create("Player")->Add<TestPlayer>();
  SpecialAttackEffectData timeline{"made up", 2, {}};
  std::vector<KeyType> heard;
  int ends = 0;
};

TEST_F(Timelines, KeysFireInTimeAndTheEndComesOnce) {
  // Added first although it is due after most others, so the keys have to be played by time and
  // not by their place in the list.
  At(1.01f, KeyType::FINISH);
  At(0, KeyType::HIT);
  At(.51f, KeyType::CAMERA_SHAKE, "0.3;0.3;5");
  // Neither this sheet nor the word "soon" in the next key, where other keys have a number, can be
  // used. The playback must go on past both.
  At(.52f, KeyType::SOUND, "NoSuchSheet", "cue");
  At(.53f, KeyType::PREFAB_LOAD, "Cake", "soon");
  At(2.5f, KeyType::HIT);
  Play();
  // Starting alone fires nothing; even a key at time 0 waits for the first step.
  EXPECT_TRUE(heard.empty());
  Wait(.8f);
  EXPECT_EQ(heard, (std::vector{KeyType::HIT, KeyType::CAMERA_SHAKE}));
  EXPECT_NE(camera->Position(), (Vec3{5, 6, -10}));

  Wait(.3f);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(camera->Parent());
  EXPECT_EQ(camera->Position(), (Vec3{5, 6, -10}));
  EXPECT_FALSE(FindObject("CameraShake"));
  Wait(3);
  EXPECT_EQ(ends, 1);
  // Two keys were left after the first wait, FINISH and the HIT at 2.5 seconds, and just one of
  // them has been reported.
  EXPECT_EQ(heard.size(), 3u);
}

TEST_F(Timelines, ObjectsAreFoundByNameAndLiveForTheirTime) {
  // Lives for 1 second from .11, so it is gone at 1.3, while its twin without a time is still
  // there.
  At(.11f, KeyType::PREFAB_LOAD, "Cake", "1;Loop");
  At(.11f, KeyType::PREFAB_LOAD, "Cake");
  // The child does not exist, so the cake must keep its state Loop. The next key reaches both
  // cakes, and "STAMP" finds the state "stamp" in spite of its capitals.
  At(.31f, KeyType::CHARACTER_ANIMATION, "Cake;NoSuchChild", "pop-out");
  At(.51f, KeyType::CHARACTER_ANIMATION, "Cake", "STAMP");
  At(1.51f, KeyType::GAMEOBJECT_ACTIVE, "Cake", "false");
  Play();
  Wait(.4f);
  EXPECT_EQ(FindObject("Cake")->Get<Animator>()->State().name, "Loop");
  Wait(.2f);
  ASSERT_EQ(FindAll<Animator>().size(), 2u);
  for (Ref<Animator> cake : FindAll<Animator>()) EXPECT_EQ(cake->State().name, "stamp");
  Wait(.7f);
  EXPECT_EQ(FindAll<Animator>().size(), 1u);
  Wait(1);
  EXPECT_FALSE(FindObject("Cake"));
  // Switched off by its key, not destroyed.
  EXPECT_TRUE(FindObject("Cake", WithHidden));
  EXPECT_EQ(ends, 1);
}

TEST_F(Timelines, ASeekBuildsTheMomentAnewAndAPauseHoldsIt) {
  At(.11f, KeyType::PREFAB_LOAD, "Cake", "0.5");
  At(.21f, KeyType::CAMERA_ANIMATION, "Crane", "2;left-in");
  At(1.51f, KeyType::HIT);
  Play();
  Wait(.3f);
  player->StopAllCorutines();
  // Jumps to 1.21 seconds. The cake's half second, from .11 to .61, is over by then, so it must
  // not be built; the crane, which runs from .21 for 2 seconds, must be.
  player->StartTask(player->SpawnAtTime(timeline, OnFin(), {}, 1.21f, OnKey()));
  Wait(.15f);
  player->StopAllCorutines();
  const float paused = player->GetCurrentTime();
  EXPECT_NEAR(paused, 1.25f, .04f);
  EXPECT_FALSE(FindObject("Cake"));
  ASSERT_EQ(FindAll<Animator>().size(), 1u);
  // The state's time is a share of the whole motion: at 1.25 seconds the crane has run for 1.04 of
  // its 2 seconds, which is .52.
  EXPECT_NEAR(camera->Parent()->Get<Animator>()->State().time, .52f, .03f);

  heard.clear();
  Wait(1);
  // A whole second passes without moving the paused clock. Once resumed, the playback still has
  // the HIT at 1.51 ahead of it and ends once.
  EXPECT_EQ(player->GetCurrentTime(), paused);
  player->ResumeAllCorutines();
  Wait(1);
  EXPECT_EQ(heard, std::vector{KeyType::HIT});
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(camera->Parent());
}
}  // namespace
