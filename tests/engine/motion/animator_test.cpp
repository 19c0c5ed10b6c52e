/*
 * Pins down how an animator turns clips, states, layers and events into the motion of an object. A
 * small controller is read from text for each test and put on a popup with an icon as its child.
 * Tests play states, step the loop by 1/64 s and compare the state read back, the motion written
 * to the objects and the string of events heard. The first pass after a play shows the requested
 * time without adding its own, so most tests take one extra step before they count frames.
 */
#include <gtest/gtest.h>
#include "engine/core/internal.h"
#include "engine/motion/controllers.h"
using namespace engine;

namespace {
constexpr double frame = 1 / 64.0;  // sums without rounding
std::string heard;                  // events, in order

// One long step in place of many short ones imitates a low frame rate.
void Step(int frames = 1, double seconds = frame) {
  while (frames--) Loop::Step(seconds);
}

// Receives the clips' events: registering it below lets a line such as "event 0 Hear a" name its
// method.
class Listener : public Component {
 public:
  FIELDS()

  void Hear(const std::string& what) { heard += what; }

  // Destroys its own object while the animator is still delivering events.
  void Leave() { DestroyNow(GetObject()); }
};

// At 1/64 s a frame, In and Loop last 16 frames, Out 32 and Warn 8. Warn has Out as its successor,
// and the second layer plays the same clip as Out, so that the two can be seen to add up.
struct AnimatorRules : testing::Test {
  // Lengths are powers of two, so that times are exact.
  const char* text = R"(
clip still
clip in .25
. x 0 -100 linear .25 0
Icon opacity 0 0 linear .25 1
event 0 Hear a
event .125 Hear b
event end Hear c
clip out .5
. x 0 0 linear .5 64
clip turn .25 loop
. rot 0 0 linear .25 90
event 0 Hear 0
event end Hear 1
clip shake .125
. y 0 1 .125 0
controller test
states Default:still In:in Out:out Loop:turn Warn:shake>Out
start In
when Busy Loop
layer Lights
states Off:still On:out
)";
  Ref<Object> object, icon;
  Ref<Animator> animator;

  void SetUp() override {
    heard.clear();
    object = Object::Create("Popup");
    icon = Object::Create("Icon", object);
    object->Add<Listener>();
    animator = object->Add<Animator>();
    // The controller is read anew for each test, so events that one test adds or clears do not
    // reach the next.
    animator->controller = ReadController(text, "test");
    ASSERT_EQ(WrongLines(), 0);
  }

  void TearDown() override { Loop::Reset(); }

  // Times are shares of the clip's length, with 1 for its end, and go on past 1. A mismatch
  // reports both the state found and the one expected.
  bool Reads(std::string_view name, float time, int layer = 0) {
    auto s = animator->State(layer);
    if (s.name == name && std::abs(s.time - time) < 1e-5f) return true;
    ADD_FAILURE() << "reads " << s.name << " " << s.time << " instead of " << name << " " << time;
    return false;
  }
};
REGISTER(Listener, Component, Hear, Leave)

TEST_F(AnimatorRules, APlayedStateReadsAtOnceAndTheFirstPassShowsExactlyItsTime) {
  EXPECT_TRUE(Reads("In", 0));  // the start state, without a call
  animator->Play("Out", 0, .5f);
  EXPECT_TRUE(Reads("Out", .5f));
  EXPECT_TRUE(animator->Pending());
  Step();
  EXPECT_TRUE(Reads("Out", .5f));
  EXPECT_FALSE(animator->Pending());
  EXPECT_EQ(object->motion.offset.x, 32);
  Step(8);  // 8/64 s of half a second
  EXPECT_TRUE(Reads("Out", .75f));
  // 24 frames are .375 s, which is .75 of the clip on top of the .75 already reached.
  Step(24);
  EXPECT_TRUE(Reads("Out", 1.5f));  // grows on, the last picture stays
  EXPECT_EQ(object->motion.offset.x, 64);
  EXPECT_TRUE(animator->Finished());
  animator->Play("Out");  // current already: goes on
  EXPECT_TRUE(Reads("Out", 1.5f));
  animator->Play("In");
  EXPECT_TRUE(Reads("In", 0));
  // Two and a half rounds: the picture is that of the half, 45 of 90 degrees.
  animator->Play("Loop", 0, 2.5f);
  Step();
  EXPECT_EQ(object->motion.rotation, 45);  // a loop shows the fraction
  EXPECT_EQ(object->motion.offset.x, 0);   // what the clip does not name is back in place
}

TEST_F(AnimatorRules, AMisspeltStateNeverFreezesAScreen) {
  Step(4);
  animator->Play("Ouut");
  // An unknown state reads as ended, so code that waits for it goes on.
  EXPECT_TRUE(Reads("Ouut", 1));
  EXPECT_TRUE(animator->Finished());
  EXPECT_FALSE(animator->HasState("Ouut"));
  // The same wrong name is logged only the first time.
  const int logged = errorsLogged;
  animator->Play("Ouut");
  EXPECT_EQ(errorsLogged, logged);
  Step();
  EXPECT_TRUE(Reads("Ouut", 1));
  EXPECT_EQ(object->motion.offset.x, 0);                // rests at the end of the old clip
  auto bare = Object::Create("Bare")->Add<Animator>();  // without a controller
  bare->Play("Out", 3);
  EXPECT_EQ(bare->State(3).name, "Out");
  EXPECT_EQ(bare->State(3).time, 1);
  EXPECT_TRUE(bare->Finished());
}

TEST_F(AnimatorRules, WhatNobodySeesIsDoneAtOnceAndBeginsAnewWhenShown) {
  Step(4);
  object->SetActive(false);
  EXPECT_GE(animator->State().time, 1);  // a caller that waits for it goes on
  animator->Play("Out");
  EXPECT_TRUE(Reads("Out", 1));
  EXPECT_TRUE(animator->Finished());
  object->SetActive(true);
  // Being shown again starts the controller's start state, not the one played while hidden.
  EXPECT_TRUE(Reads("In", 0));
  Step();  // a disabled one keeps picture and time
  Step(8);
  animator->SetEnabled(false);
  Step(8);
  // 8 of 16 frames had passed before the animator was disabled, and the 8 after that do not count.
  // Half of the way from -100 to 0 is -50.
  EXPECT_TRUE(Reads("In", .5f));
  EXPECT_EQ(object->motion.offset.x, -50);
  // Played while disabled, the state waits for the first pass after enabling and then shows its
  // time 0.
  animator->Play("Out", 0, 0);
  Step(8);
  EXPECT_TRUE(animator->Pending());
  animator->SetEnabled(true);
  Step();
  EXPECT_FALSE(animator->Pending());
  EXPECT_TRUE(Reads("Out", 0));
}

TEST_F(AnimatorRules, AnObjectShownLateInAFrameIsDrawnAtTheStartOfItsClip) {
  animator->After(0, {animator, [this] {
    object->SetActive(false);
    object->SetActive(true);
  }});
  Step();
  animator->Play("In", 0, 0);
  // Wipes what the step before has written, so that the values seen while drawing must come from
  // the pass of this frame.
  object->motion = {};
  Loop::At(Phase::Draw, {anyone, [this] {
    EXPECT_EQ(object->motion.offset.x, -100);
    EXPECT_EQ(icon->motion.opacity, 0);
  }});

  // The animator is a parameter so that the coroutine's frame keeps its own copy of the reference.
  struct Late {
    static Task Go(Ref<Animator> a) {
      co_await EndOfFrame();
      a->Play("In", 0, 0);
    }
  };

  animator->StartTask(Late::Go(animator));
  Step();
  // The play came at the end of the frame, after the pass, and so is left for the next one.
  EXPECT_TRUE(animator->Pending());
}

// A time given outright starts the state again even if it is current, which lets a caller at speed
// 0 show any point. At speed 2 the first of the 9 steps shows 0 and the other 8 cover .25 s, half
// of the clip.
TEST_F(AnimatorRules, SpeedZeroScrubs) {
  animator->speed = 0;
  for (float time : {.25f, .5f, .125f, 1.f}) {
    animator->Play("Out", 0, time);
    Step();
    EXPECT_EQ(object->motion.offset.x, 64 * time);
  }
  animator->speed = 2;
  animator->Play("Out", 0, 0);
  Step(9);
  EXPECT_TRUE(Reads("Out", .5f));
}

TEST_F(AnimatorRules, ASuccessorTakesOverWithTheTimeLeftOver) {
  animator->Play("Warn", 0, 0);
  Step();
  Step(1, 9 * frame);  // a frame past the end
  EXPECT_TRUE(Reads("Warn", 1.125f));
  EXPECT_FALSE(animator->Finished());
  Step();
  // The state ended 1/64 s before the last frame did, and this step adds another: 2/64 s of a clip
  // of .5 s is 2/32.
  EXPECT_TRUE(Reads("Out", 2 / 32.f));
}

TEST_F(AnimatorRules, EventsFireOnceInOrderAtAnyFrameRate) {
  Step();
  EXPECT_EQ(heard, "a");  // at the start time: on the first pass
  Step(1, .3);
  EXPECT_EQ(heard, "abc");
  Step(9);
  EXPECT_EQ(heard, "abc");
  heard.clear();
  animator->Play("Loop", 0, 0);
  Step();
  Step(1, .25 * 1.25);
  // The first pass fires the start event. The long step then crosses the end of the round and the
  // start of the next, so 1 and 0 follow.
  EXPECT_EQ(heard, "010");
  heard.clear();
  animator->ClearEvents("in");
  animator->AddEvent("in", -1, {anyone, [] { heard += "end"; }});
  animator->AddEvent("in", 0, {anyone, [] { heard += "start,"; }});
  animator->AddEvent("in", .1f, {object->Get<Listener>(), &Listener::Leave});  // destroys the receiver of all others
  animator->Play("in", 0, 0);
  Step();
  // This step spans the whole clip, yet after the event at .1 the animator is gone and the one
  // added for -1 must not run.
  Step(1, .3);
  EXPECT_EQ(heard, "start,");
  EXPECT_FALSE(animator);
}

TEST_F(AnimatorRules, LayersBoolsAndNamesOfClips) {
  EXPECT_EQ(animator->Layer("Base Layer"), 0);
  EXPECT_EQ(animator->Layer("Lights"), 1);
  animator->Trigger("On");  // the first layer that has it
  EXPECT_TRUE(Reads("On", 0, 1));
  animator->Play("out");  // the clip's name stands for its first state
  EXPECT_TRUE(Reads("out", 0));
  Step();
  Step(16);
  // Both layers stand at half of the clip and give 32 each.
  EXPECT_EQ(object->motion.offset.x, 64);  // offsets of layers add up
  Step(16);
  EXPECT_TRUE(Reads("out", 1));  // no rule acts before its bool was set
  animator->SetBool("Busy", true);
  Step();
  EXPECT_TRUE(Reads("Loop", 0));
  std::string names;
  for (auto* c : animator->Clips()) names += c->name + " ";
  EXPECT_EQ(names, "still in out turn shake ");
  // The flag makes the search ignore case, and "out" comes before "turn", which has a u as well.
  EXPECT_EQ(animator->FindClip("U", true)->name, "out");
  EXPECT_EQ(animator->FindClip("U"), nullptr);
  EXPECT_EQ(animator->Playing()->name, "turn");
}

TEST_F(AnimatorRules, PausedGameTimeStopsOnlyWhatIsNotUnscaled) {
  auto other = Object::Create("Other")->Add<Animator>();
  other->controller = animator->controller;
  other->unscaled = true;
  Step();
  Clock::scale = 0;
  Step(8);
  EXPECT_TRUE(Reads("In", 0));
  // 8 of the 16 frames of In, on real time while the game's clock stands still.
  EXPECT_EQ(other->State().time, .5f);
}

TEST_F(AnimatorRules, SeveralAnimatorsAndAPushMoveOneObject) {
  auto own = icon->Add<Animator>();
  own->controller = animator->controller;
  animator->Play("In", 0, .5f);
  own->Play("Out", 0, .5f);
  Step();
  icon->motion.push = {5, 0};
  // A second pass without time must neither add the clips' offsets again nor wipe the push.
  Step(1, 0);
  EXPECT_EQ(icon->motion.offset.x, 32);  // its own clip
  EXPECT_EQ(icon->motion.opacity, .5f);  // its parent's
  EXPECT_EQ(icon->motion.push.x, 5);
}
}  // namespace
