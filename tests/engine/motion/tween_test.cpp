/*
 * Runs tweens, shakes and pushes as tasks on a bare component and checks what reaches their
 * callbacks and the object's position. StartTask hands out no value by itself; the frames stepped
 * afterwards move the work on. The curve test needs no loop, as it calls the easing and key curves
 * directly.
 */
#include <gtest/gtest.h>
#include "engine/motion.h"
#include "support/frames.h"
using namespace engine;

namespace {
class Host : public Component {
 public:
  FIELDS()
};
REGISTER(Host, Component)

struct Tweens : testing::Test {
  Ref<Host> host;

  void SetUp() override { host = Object::Create("Host")->Add<Host>(); }

  void TearDown() override { Loop::Reset(); }
};

TEST_F(Tweens, StepFromTheNextFrameToExactlyTheEnd) {
  // Half a second gives 30 values, one a frame at 60 a second. A tween of no length still gives
  // one, its end value.
  for (auto [seconds, steps] : {std::pair(.5f, 30), std::pair(0.f, 1)}) {
    std::vector<float> seen;
    int done = 0;
    host->StartTask(
        Tween(0, 10, seconds, Ease::easeOutCirc, {host, [&](float v) { seen.push_back(v); }}, {host, [&] { ++done; }}));
    EXPECT_TRUE(seen.empty());
    StepFrames(40);
    ASSERT_EQ(int(seen.size()), steps);
    EXPECT_EQ(seen.back(), 10);
    EXPECT_EQ(done, 1);
  }
  Clock::scale = 0;
  float game = 0, real = 0;
  host->StartTask(Tween(0, 1, .1f, Ease::linear, {host, [&](float v) { game = v; }}));
  host->StartTask(Tween(0, 1, .1f, Ease::linear, {host, [&](float v) { real = v; }}, {}, Timing::Unscaled));
  StepFrames(10);
  EXPECT_EQ(game, 0);
  EXPECT_EQ(real, 1);
}

TEST_F(Tweens, ShakesAndPushesAddUpOnAWalkingObjectAndLeaveNothingBehind) {
  Object& o = host->GetObject();
  std::string legs;
  host->StartTask(ShakeObject(o, {20, 20}, .3f));
  host->StartTask(ShakeObject(o, {8, 0}, .5f));
  // Told twice, at the far end and when back. The limit is -15, not -30, because the shakes add to
  // the same push.
  host->StartTask(PushAndBack(o, {-30, 0}, .4f, {host, [&] { legs += o.motion.push.x < -15 ? "there " : "back"; }}));
  float farthest = 0;
  // 40 frames outlast the longest shake of .5 s, so the last position must be exactly the one set
  // here.
  for (int i = 1; i <= 40; ++i) {
    o.SetLocalPosition({float(i), 0, 0});
    StepFrames();
    farthest = std::max(farthest, std::abs(o.Position().x - float(i)));
  }
  EXPECT_GT(farthest, 15);
  EXPECT_EQ(o.Position(), Vec3(40, 0, 0));
  EXPECT_EQ(legs, "there back");
  auto stopped = host->StartTask(ShakeObject(o, {20, 20}, 9));
  StepFrames(5);
  // Stopped 5 frames into 9 seconds, the shake must still take its offset away.
  stopped.Stop();
  EXPECT_EQ(o.motion.push, Vec2());
}

TEST(Curves, HaveTheirPublishedShapes) {
  struct {
    Ease ease;
    float at, value;
  } const table[] = {{Ease::easeInExpo, 0, 1 / 1024.f},
                     {Ease::easeInSine, .5f, .2928932f},
                     {Ease::easeOutCirc, .5f, .8660254f},
                     {Ease::easeOutBack, .5f, 1.0876975f},
                     {Ease::easeInOutCubic, .25f, .0625f},
                     {Ease::easeOutBounce, .5f, .765625f},
                     {Ease::easeOutElastic, .5f, 1.015625f},
                     {Ease::linear, 1.5f, 1},
                     {Ease::spring, 1, 1},
                     {Ease::punch, 1, 0},
                     {Ease::easeInQuad, 2, 4}};

  for (auto& t : table) EXPECT_NEAR(Eased(t.ease, t.at), t.value, 1e-5) << ToText(t.ease);
  // Stops before punch, which ends at 0. The tolerance lets easeInExpo start at 1/1024.
  for (int e = 0; e < int(Ease::punch); ++e) {
    EXPECT_NEAR(Eased(Ease(e), 0), 0, 2e-3) << e;
    EXPECT_NEAR(Eased(Ease(e), 1), 1, 2e-3) << e;
  }
  Curve c;
  ASSERT_TRUE(Curve::Parse("0 0, .5 1, 1 0", c));
  EXPECT_EQ(c.At(-1), 0);
  EXPECT_EQ(c.At(.25f), .5f);
  EXPECT_EQ(c.At(.5f), 1);
  c.Move(1, .25f, 2);
  EXPECT_EQ(c.At(.25f), 2);
  EXPECT_EQ(c.Print(), "0 0, 0.25 2, 1 0");
  // The second key has a time but no value.
  EXPECT_FALSE(Curve::Parse("0 0, .5", c));
}
}  // namespace
