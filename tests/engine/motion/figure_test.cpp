/*
 * Checks the figures of heroes through the positions and angles of their bones, since a pose has
 * no simpler reading. Each test gets one figure with an animator beside it; no controller is set,
 * so the states come from the figure's own motions. Playing a state and stepping the loop updates
 * the body's pose, which the tests then read back.
 */
#include <gtest/gtest.h>
#include "engine/core/internal.h"
#include "engine/motion/figure_body.h"
using namespace engine;

namespace {
struct Figures : testing::Test {
  Ref<Figure> hero;

  void SetUp() override {
    auto o = Object::Create("Hero");
    hero = o->Add<Figure>();
    hero->hero = "701_A001";
    o->Add<Animator>();
  }

  void TearDown() override { Loop::Reset(); }

  Ref<Animator> Moves() { return hero->Get<Animator>(); }
};

TEST_F(Figures, AnEffectFollowsABoneWhereverTheFigureLies) {
  EXPECT_NEAR(hero->Bone("root").y, 0, .01f);  // the ground
  EXPECT_GT(hero->Bone("head").y, .7f);
  hero->GetObject().SetPosition({5, 0, 1});
  hero->GetObject().SetLocalRotation({90, 0, 0});  // flat on the park floor: up is +z
  hero->GetObject().SetLocalScale({2, 2, 2});
  auto spark = Object::Create("Spark");
  spark->Add<BoneFollower>()->of = hero;
  spark->Get<BoneFollower>()->bone = "head";
  Moves()->Play("jump", 0, .5f);
  Loop::Step(1 / 60.0);
  // The head is more than .7 above the ground; at scale 2 and with the figure lying from z = 1
  // upwards that makes more than 2.4.
  EXPECT_GT(spark->Position().z, 2.4f);
  EXPECT_NEAR(spark->Position().y, 0, 1e-4f);
  EXPECT_NEAR(Distance(spark->Position(), hero->Bone("head")), 0, 1e-4f);
  const Vec3 last = spark->Position();
  DestroyNow(hero->GetObject());
  Loop::Step(1 / 60.0);
  // With its figure destroyed the follower stays where it was.
  EXPECT_EQ(spark->Position(), last);
}

TEST_F(Figures, AChangeOfMotionBlendsAndARepeatedOneDoesNot) {
  auto arm = [this] {
    return hero->GetBody().pose.bones[std::size_t(hero->GetBody().hero->rig->FindBone("arm_n"))].turn;
  };
  Moves()->Play("normal", 0, 0);
  for (int i = 0; i < 10; ++i) Loop::Step(1 / 60.0);
  const float before = arm();
  Moves()->Play("wave", 0, .5f);
  // At speed 0 the motion itself stands still, so whatever moves the arm from here on is the
  // blend.
  Moves()->speed = 0;
  Loop::Step(1 / 60.0);
  const float first = arm();
  for (int i = 0; i < 10; ++i) Loop::Step(1 / 60.0);
  const float wave = arm();
  EXPECT_GT(std::abs(wave - before), 30);
  // After one frame the arm has covered less than half of the way, so the change does not jump.
  EXPECT_LT(std::abs(first - before), std::abs(wave - before) / 2);
  Moves()->Play("wave", 0, 0);
  Loop::Step(1 / 60.0);
  const float start = arm();
  Loop::Step(1 / 60.0);
  // Played again from another time, the same motion is there at once: a blend would still move the
  // arm in the second frame.
  EXPECT_EQ(arm(), start);
}

TEST_F(Figures, AMotionMayRunOnIntoOthers) {
  // Each entry is a state, its clip and, after the sign, its successor. The last one, wait, has no
  // entry and is found as a motion of the figure.
  Moves()->states = "skill:attack>land land:land>wait";
  Moves()->Play("skill", 0, 0);
  EXPECT_EQ(Moves()->Playing()->name, "attack");
  auto arm = [this] {
    return hero->GetBody().pose.bones[std::size_t(hero->GetBody().hero->rig->FindBone("arm_n"))].turn;
  };
  std::string seen;
  float least = 1e9f, most = -1e9f;
  for (int i = 0; i < 200; ++i) {
    Loop::Step(1 / 60.0);
    const std::string now(Moves()->State().name);
    // Adds a name only when the state changes, so 200 frames shrink to the order of states.
    if (!seen.ends_with(now + " ")) seen += now + " ";
    least = std::min(least, arm()), most = std::max(most, arm());
  }
  EXPECT_EQ(seen, "skill land wait ");
  EXPECT_GT(most - least, 30);  // and it is seen
  EXPECT_TRUE(Moves()->HasState("run"));
}

TEST_F(Figures, ACopyKeepsItsLookAndBeginsAnew) {
  hero->SetColour("shadow", "red");
  hero->SetColour("shadow", "clear");
  hero->replacement = new Material;
  Moves()->Play("joy");
  auto copy = Copy(hero->GetObject())->Get<Figure>();
  // The second colour for the same part replaced the first instead of joining it.
  ASSERT_EQ(copy->colours.size(), 1u);
  EXPECT_EQ(copy->colours[0].colour.a, 0);
  EXPECT_EQ(copy->replacement, hero->replacement);
  EXPECT_EQ(copy->Get<Animator>()->State().name, "wait");
}

TEST_F(Figures, AnUnknownHeroIsReportedOnceAndSomebodyStandsIn) {
  errorsLogged = 0;
  hero->hero = "701_Z999";
  EXPECT_TRUE(Moves()->HasState("attack"));
  EXPECT_EQ(hero->GetBody().hero->id, "701_A001");
  hero->hero = "nobody";
  // Nothing asked for the body while the name was "nobody", so that name is not reported, and the
  // return to the earlier one adds no second error.
  hero->hero = "701_Z999";
  EXPECT_TRUE(Moves()->HasState("attack"));
  EXPECT_EQ(errorsLogged, 1);
}
}  // namespace
