// The texts of keys, and when the player fires them.
#include <gtest/gtest.h>

#include "battle/sim/units/battle_unit_animation.h"

using AnimType = BattleUnitAnimation::AnimType;
using KeyValue = BattleUnitAnimation::KeyValue;
using Around = BattleAnimKeyData::Around;
using namespace std::string_literals;

// Checks how the text parts of a key are read, then drives the player frame by frame over an
// attack whose keys are letters. Make fills the clip and calls Attach, which joins a new player to
// a callback that strings the letters of fired keys together, so the order and number of hits can
// be read off as one word. Run moves the loop on before it updates the player, once for each
// frame.
TEST(AnimKeys, MissingAndMalformedPartsHaveTheirDefaults) {
  const auto full = BattleAnimKeyData::GetStartToAttackValue({{}, "Ef;30;0.4", "back;False"});
  EXPECT_EQ(std::tuple(full.name, full.speed, full.time, full.around, full.isDamage),
            std::tuple("Ef"s, 30.f, .4f, Around::BACK, false));
  // A speed that is no number falls back to 20, a missing time to 0, an unknown side to FRONT and
  // a missing flag to true.
  const auto bare = BattleAnimKeyData::GetStartToAttackValue({{}, "Ef;fast", "beside"});
  EXPECT_EQ(std::tuple(bare.speed, bare.time, bare.around, bare.isDamage), std::tuple(20.f, 0.f, Around::FRONT, true));
  EXPECT_EQ(BattleAnimKeyData::GetCameraShakeValue({{}, "0.1", ""}), (Vec3{.1f, 0, 0}));
  EXPECT_EQ(BattleAnimKeyData::GetCameraAnimInfo({{}, "Rig", "2;Turn"}).animName, "Turn");
  EXPECT_EQ(KeyValue::GetDescriptionString(BattleAnimKeyType::CAMERA_SHAKE), std::pair("x;y;time"s, ""s));
}

class UnitAnimation : public testing::Test {
 protected:
  // A hero whose "attack" has a key at each of these seconds; Value1 tells which.
  void Make(const std::vector<float>& times, int loops = 1, const std::string& states = "") {
    BattleAnimClipData& clip = data.BattleAnimDataList.emplace_back();
    clip.AnimType = AnimType::ATTACK;
    clip.LoopNum = loops;
    // The letters follow the order of the list, so four times become a, b, c and d.
    for (char name = 'a'; float time : times)
      clip.AnimKeyList.push_back({time, {{BattleAnimKeyType::HIT, std::string(1, name++), ""}}});
    const std::string markup =
        R"(<object name="Hero"><Figure hero="201_A001"/><Animator states=")" + states + R"("/></object>)";
    animator = Copy(Templates::Read(markup.c_str(), "Hero"))->Get<Animator>();
    Attach(animator);
  }

  void Attach(Ref<Animator> to) {
    player = new BattleUnitAnimation(to, &data);
    player->RegisterAnimKeyEventCallback({anyone, [this](const KeyValue& key) { fired += key.Value1; }});
  }

  void Run(int frames, double seconds = 1 / 60.0) {
    while (frames--) {
      Loop::Step(seconds);
      player->Update();
    }
  }

  // The player is given the address of this; declared first, it is destroyed last.
  BattleUnitAnimationData data;
  Ref<Animator> animator;
  Ref<BattleUnitAnimation> player;
  std::string fired;
};

// Some of these frames end exactly where a key lies, others nowhere near one.
TEST_F(UnitAnimation, KeysFireOnceARoundHoweverLongAFrameTakes) {
  Make({0, .1f, .1f, .6f}, 3);
  for (double frame : {1 / 60., 1 / 30., 1 / 120., .1, .3, 1 / 59.7, 1 / 75., 1.5 / 60, 1 / 7.}) {
    fired.clear();
    player->Play(AnimType::ATTACK);
    // About four seconds whatever the frame: .3 gives 13 frames or 3.9 seconds, enough for three
    // rounds of a .66 second motion.
    Run(int(4 / frame), frame);
    EXPECT_EQ(fired, "abcdabcdabcd") << frame;
    EXPECT_TRUE(player->IsCurrentAnimFinPlay()) << frame;
  }

  player->Play(AnimType::IDLE);
  Run(400);
  EXPECT_EQ(player->GetPlayingAnimType(), AnimType::IDLE);
}

TEST_F(UnitAnimation, AMotionThatIsBrokenOffAtAKeyFiresItWhenItIsTakenUpAgain) {
  Make({.1f, .6f});
  player->Play(AnimType::ATTACK);
  while (player->GetCurrentAnimTime() < .1f) Run(1, .05);
  // Play takes the starting point as a share of the length: .1 of .66 is about .15.
  const float brokenOff = player->GetCurrentAnimTime() / player->GetAnimLength(AnimType::ATTACK);
  player->Play(AnimType::ATTACK, brokenOff);
  Run(60);
  // One a in all: the key at the break is neither lost nor fired twice.
  EXPECT_EQ(fired, "ab");
}

TEST_F(UnitAnimation, AListenerThatStartsAnotherMotionEndsTheKeysOfTheFrame) {
  Make({.11f, .12f});
  player->RegisterAnimKeyEventCallback({anyone, [this](const KeyValue&) { player->Play(AnimType::DAMAGE); }});
  player->Play(AnimType::ATTACK);
  // The first frame of .2 passes both keys at once; b must stay out, since its motion has been
  // replaced by the time a is heard.
  Run(2, .2);
  EXPECT_EQ(fired, "a");
}

TEST_F(UnitAnimation, AMotionOfSegmentsIsAsLongAsAllOfThem) {
  const float first = .66f;  // the hero's "attack"
  Make({first + .11f}, 1, "attack:attack>land");
  const float second = animator->FindClip("land")->length;
  const auto number = [](float value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
  // One byte gives the length of a name, and the four raw bytes of a float follow the name; a name
  // that is a single line break closes the group. The group of "win" has no such end and is left
  // out.
  const std::string file = "\6attack" + number(first) + "\4land" + number(second) + "\1\n" + "\3win" + number(9);
  player->SetSegments(BattleUnitAnimation::ReadSegments(file));
  EXPECT_FLOAT_EQ(player->GetAnimLength(AnimType::ATTACK), first + second);
  EXPECT_LT(player->GetAnimLength("win"), 9);  // its group is not closed

  // Lands .05 into the second segment; the key lies .11 into it, so .06 are left.
  player->Play(AnimType::ATTACK, (first + .05f) / (first + second));
  EXPECT_EQ(animator->State().name, "land");
  EXPECT_NEAR(player->GetNextHitTime(), .06, .001);
  player->Play(AnimType::ATTACK);
  // 42 frames are .7 seconds, past the first segment's .66 but short of the key at .77.
  Run(42);
  EXPECT_EQ(fired, "");
  Run(120);
  EXPECT_EQ(fired, "a");
  EXPECT_TRUE(player->IsCurrentAnimFinPlay());

  // The record of "attack" takes 1 + 6 + 4 = 11 bytes and that of "land" 9, so each cut below 20
  // ends before the second is complete and no group is closed.
  for (std::size_t cut = 0; cut < 20; ++cut)
    EXPECT_TRUE(BattleUnitAnimation::ReadSegments(file.substr(0, cut)).empty());
}

TEST_F(UnitAnimation, AFighterWithoutAFigureStillHitsAndEnds) {
  Make({.21f});
  // Replaces the player from Make by one without an animator, so the motion has to run and end
  // with no state to follow.
  Attach({});
  EXPECT_EQ(player->GetAnimType(AnimType::SKILL_RECOVER), AnimType::Attack2);
  player->Play(AnimType::ATTACK);
  Run(70);
  EXPECT_EQ(fired, "a");
  EXPECT_TRUE(player->IsCurrentAnimFinPlay());
}
