// The characters of the stage, in the room of a new player.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "park/area/dev_json_manager.h"
#include "park/room/deco_decoration_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "tools/finger.h"
#include "tools/visit.h"

namespace {
using Action = Common::ActionState;
using Common::SpineManager;

// The helpers work on the one stage that the visit opens, which is why most are static. Those that
// wait or look at the screen go through visit.
class Characters : public testing::Test {
 protected:
  static Ref<SpineManager> Stage() { return SpineManager::instance(); }

  // A wrong index throws instead of reading past the list. The index is the place in the list, not
  // the id of the hero.
  static Ref<MyRoomUnit> Hero(std::size_t index) { return SpineManager::UnitList().at(index); }

  static Vec3 PlaceOf(Ref<MyRoomUnit> hero) { return hero->GetObject().Position(); }

  static Vec2 OnScreen(Vec3 place) { return Vec2(Stage()->Camera->ToScreen(place)); }

  // The position of a hero is at its feet. A point .6 further along z falls on the body, where a
  // touch finds it.
  static Vec2 BodyOf(Ref<MyRoomUnit> hero) { return OnScreen(PlaceOf(hero) + Vec3{0, 0, .6f}); }

  // This gives a view, not a string, so whoever wants to keep the name copies it, as the
  // three-minute test does into its set.
  static std::string_view MotionOf(Ref<MyRoomUnit> hero) {
    return hero->GetObject().GetBelow<Animator>()->State().name;
  }

  template <class Test>
  void WaitFor(const std::string& what, Test test, double seconds = 30) {
    visit.WaitFor(what, {anyone, test}, seconds);
  }

  // All stand in a row and do nothing until they are told to.
  static void LineUp() {
    // Hiding and showing again clears whatever each hero was doing and brings back those that a
    // test had hidden.
    Stage()->HideSpineUnitList();
    Stage()->ShowSpineUnitList();
    // Five heroes stand at x = -4, -2, 0, 2 and 4, since exchange returns the old x and stores the
    // next.
    for (float x = -4; auto& hero : SpineManager::UnitList()) {
      hero->Stop();
      // Talk is set without Play, so no task runs behind it. It also keeps the hero from being
      // picked as a partner, for which a test sets Wait.
      hero->ActionState = Action::Talk;
      hero->GetObject().SetPosition({std::exchange(x, x + 2), 0, -1});
    }
    finger::Frame(3);
  }

  // Play acts on the state, so the state has to be set first.
  static void Do(Ref<MyRoomUnit> hero, Action action) {
    hero->ActionState = action;
    hero->Play();
  }

  // The ten frames before the move make it a hold and not a tap. The 25 after the release are long
  // enough for the drop but short enough that callers can still see the landing or the fall.
  static void Carry(Ref<MyRoomUnit> hero, Vec3 to) {
    finger::Press(BodyOf(hero));
    finger::Frame(10);
    finger::Move(OnScreen(to));
    finger::Frame(15);
    EXPECT_EQ(MotionOf(hero), "hold");
    finger::Release(OnScreen(to));
    finger::Frame(25);
  }

  // The only piece of the room.
  Ref<Deco::Decoration> PutChair() {
    Ref<Object> object = Object::Create("Chair");
    object->SetPosition({-3, 0, 0});
    object->Add<Obstacle>()->size = {.6f, 1, .3f};
    Ref<Deco::Decoration> chair = object->Add<Deco::Decoration>();
    // The chair must be owned, as the row is used without a check. Its id ties the figure in the
    // room to the row.
    auto* owned = OwnRow<DB::UserDecoration>([](auto& row) { return row.decoration_id == 12001; });
    chair->decorationData = new Deco::DecorationData(owned, TableManager<DB::Decoration>::Get(12001), nullptr);
    // The whole list is replaced, so heroes looking for a piece find this chair and no other.
    Deco::DecorationManager::instance()->currentDecoList = {{owned->id, chair}};
    return chair;
  }

  Visit visit;
};

TEST_F(Characters, NobodyGetsStuckOrLeavesTheFloorInThreeMinutes) {
  PutChair();
  std::map<std::int32_t, std::set<std::string>> motions;
  // When the present state began, for each hero. A new entry starts with second 0, which is right
  // for the first round whatever the state.
  std::map<std::int32_t, std::pair<Action, int>> since;
  for (int second = 0; second < 180; ++second) {
    // One second at 60 frames, so the loop covers three minutes of play.
    finger::Frame(60);
    ASSERT_LE(Stage()->GetMiniAdvCount(), 1);
    for (auto& hero : SpineManager::UnitList()) {
      const std::int32_t id = hero->UnitInfo.UnitId;
      motions[id].emplace(MotionOf(hero));
      if (since[id].first != hero->ActionState) since[id] = {hero->ActionState, second};
      // A state that began at second 10 fails at second 70. A change of state starts the count
      // anew.
      ASSERT_LT(second - since[id].second, 60) << id << " is stuck in " << ToText(hero->ActionState);
      ASSERT_LT(std::abs(PlaceOf(hero).x), 5.3f);
      ASSERT_GT(PlaceOf(hero).z, -2.5f);
    }
  }
  // Five heroes from start to end, with nobody lost or added. Each must have walked and shown at
  // least four motions, or it may have lived without doing much.
  ASSERT_EQ(motions.size(), 5u);
  for (auto& [hero, seen] : motions) EXPECT_TRUE(seen.contains("walk") && seen.size() >= 4) << hero;
}

TEST_F(Characters, ATapMakesAHeroWaveAndASecondOneAmazesIt) {
  LineUp();
  finger::Tap(BodyOf(Hero(2)));
  EXPECT_EQ(MotionOf(Hero(2)), "wave");
  // The second tap comes at once, while the hero still waves. That is what turns the wave into
  // amazement.
  finger::Tap(BodyOf(Hero(2)));
  EXPECT_EQ(MotionOf(Hero(2)), "amazed");

  *SpineManager::IsDontTouch = true;
  finger::Press(BodyOf(Hero(1)));
  // Twice as long as Carry needs to pick a hero up, so a hold would have begun by now.
  finger::Frame(20);
  EXPECT_EQ(Hero(1)->ActionState, Action::Talk) << "neither tapped nor picked up";
}

TEST_F(Characters, AHeroLandsOnAFreeCellAndGoesBackFromBeyondTheFloor) {
  LineUp();
  // The index is 6 * (7 * 20 + 10) = 900, and the position returned is the corner of that cell.
  const Vec3 corner = SpineManager::GetGridInfo(6 * (7 * 20 + 10), true).posi;
  // The others are hidden so that the drop cannot fall on one of them, which would end in a
  // collision.
  for (std::size_t other = 1; other < 5; ++other) Hero(other)->Hide();
  Carry(Hero(0), corner + Vec3{.1f, 0, .1f});
  // Dropped .1 into the cell, the hero is moved to .25, the middle. It snaps to the cell and does
  // not stay under the finger.
  EXPECT_LT(Distance(PlaceOf(Hero(0)), corner + Vec3{.25f, 0, .25f}), .01f);
  EXPECT_EQ(MotionOf(Hero(0)), "land");
  // A new touch is taken once the stage is back in Wait. Without this the second carry would not
  // pick up the hero.
  WaitFor("the stage to take touches", [] { return Stage()->TouchState == Common::TouchState::Wait; });

  const Vec3 before = PlaceOf(Hero(0));
  // The floor ends before z = -3.4, so there is no cell to land on and the hero returns to where
  // it was picked up.
  Carry(Hero(0), {2, 0, -3.4f});
  EXPECT_LT(Distance(PlaceOf(Hero(0)), before), .1f);
}

TEST_F(Characters, DroppedOnAnotherBothFallGetUpAndGoOn) {
  LineUp();
  // Hero 3 stands at x = 2, z = -1, so the drop is at 2.3, -.7: not exactly on it, but near enough
  // to knock both over.
  Carry(Hero(0), PlaceOf(Hero(3)) + Vec3{.3f, 0, .3f});
  EXPECT_EQ(MotionOf(Hero(0)), "hit");
  EXPECT_EQ(MotionOf(Hero(3)), "hit");
  // Going on means three things: the carried hero has left HoldUp, the other can walk again, and
  // the stage takes touches.
  WaitFor("both to go on", [] {
    return Hero(0)->ActionState != Action::HoldUp && Hero(3)->Get<Walker>()->Enabled() &&
           Stage()->TouchState == Common::TouchState::Wait;
  }, 6);
}

TEST_F(Characters, PickingUpAPartnerEndsTheTalkForBoth) {
  auto doing = [](Action action) {
    return std::ranges::count(SpineManager::UnitList(), action, &MyRoomUnit::ActionState);
  };
  // With a second pair or a greeting under way, the balloon might be theirs.
  auto onePairTalks = [this, doing] {
    return visit.Sees("Balloon(Clone)") && doing(Action::MiniWait) == 1 && doing(Action::MiniStartAdv) == 0;
  };
  // The heroes find each other by themselves, so the wait is long.
  WaitFor("a talk of two", onePairTalks, 300);
  Ref<MyRoomUnit> called = *std::ranges::find(SpineManager::UnitList(), Action::MiniWait, &MyRoomUnit::ActionState);
  called->ActionState = Action::Hold;
  // The checks follow without a frame in between. The balloon and the count of talks must
  // therefore be cleared in the first step of the hold.
  called->StartTask(called->Hold(), "Hold");
  EXPECT_FALSE(visit.Sees("Balloon(Clone)"));
  EXPECT_EQ(Stage()->GetMiniAdvCount(), 0);
  EXPECT_EQ(called->ActionState, Action::Hold);
}

TEST_F(Characters, AChairTakesOneHeroAndIsFreeAgainHoweverThatOneLeaves) {
  Ref<Deco::Decoration> chair = PutChair();
  // A tap, being hidden and a reload of all heroes each break off the sitting at a different
  // point. The reload comes last, because it takes time and the next round would need its heroes
  // at once.
  const Callback<void()> waysToLeave[] = {[] { Hero(0)->OnClick(); }, [] { Hero(0)->Hide(); },
                                          [] { Stage()->StartTask(Stage()->LoadSpineData()); }};
  for (const auto& leave : waysToLeave) {
    LineUp();
    // Two heroes are left: one to sit, and one, moved to the far side, to ask for the same chair.
    for (std::size_t other = 2; other < 5; ++other) Hero(other)->Hide();
    Hero(1)->GetObject().SetPosition({4, 0, -1});
    Do(Hero(0), Action::Decomotion);
    WaitFor("the hero to sit", [] { return MotionOf(Hero(0)) == "chair"; }, 8);
    // The chair is taken, so the second hero must drop the plan within a few frames instead of
    // waiting for it.
    Do(Hero(1), Action::Decomotion);
    finger::Frame(3);
    EXPECT_NE(Hero(1)->ActionState, Action::Decomotion);

    leave();
    // Looked at straight after leaving, with no frame between. The claim on the chair, its playing
    // mark and its obstacle have to be put right at once, or nobody could use it again.
    EXPECT_TRUE(MyRoomUnit::currentUserDecoIds->empty());
    EXPECT_FALSE(chair->isDecoAnimationPlaying);
    EXPECT_TRUE(chair->Get<Obstacle>()->Enabled());
  }
}

TEST_F(Characters, AScriptedLineIsTypedOutInItsStyleAndGoes) {
  LineUp();
  MiniAdvInfo line;
  line.ServeAnimation = Action::Joy;
  line.SerifType = Common::SerifType::Shout;
  line.ServeText = "やったね！";
  // The motion and the balloon appear with the first step of the task, so they can be checked
  // before a frame has passed.
  Hero(2)->StartTask(Hero(2)->ShowText(line));
  EXPECT_EQ(MotionOf(Hero(2)), "joy");
  EXPECT_TRUE(visit.Sees("Left/Shout") && !visit.Sees("Left/Normal") && !visit.Sees("Left/Cmn_VoiceBtn01"));
  finger::Frame(12);
  // Twelve frames show three of the five characters, one every four frames.
  EXPECT_EQ(visit.See("Balloon(Clone)/Left/Text")->Get<Text>()->visible, 3);
  visit.Wait(3.5);
  EXPECT_FALSE(visit.Sees("Balloon(Clone)"));
}

TEST_F(Characters, ALineFromTheEdgeOfTheRoomStaysClearOfTheButtons) {
  LineUp();
  MiniAdvInfo line;
  line.ServeText = "やあ";
  // At x = 4.8 the balloon itself has to stay within 3.5, while its tail must reach beyond 4.2 to
  // point at the speaker. The same holds mirrored on the left.
  for (float x : {-4.8f, 4.8f}) {
    Hero(2)->GetObject().SetPosition({x, 0, -1});
    TaskHandle said = Hero(2)->StartTask(Hero(2)->ShowText(line));
    visit.Wait(.6);
    EXPECT_LT(std::abs(visit.See("Normal/Tail")->Parent()->Position().x), 3.5f);
    EXPECT_LT(std::abs(visit.See("Normal/Tail")->Position().x - x), .6f) << "it points at the speaker";
    // The line is broken off, so that the next round does not find the old balloon.
    said.Stop();
  }
}

TEST_F(Characters, AHeroWhoHandsOverAGiftLetsItsPartnerGo) {
  LineUp();
  // The others stand in Talk, so this hero is the one partner that the search can find.
  Hero(1)->ActionState = Action::Wait;
  Do(Hero(0), Action::SearchMiniTalkPartner);
  WaitFor("the chat", [] { return Stage()->GetMiniAdvCount() == 1; }, 5);
  // The gift takes the hero out of the chat midway. The count must drop at once and the partner
  // must not be left talking to nobody.
  Hero(0)->SetWorkAniamtion();
  EXPECT_EQ(Stage()->GetMiniAdvCount(), 0);
  EXPECT_NE(Hero(1)->ActionState, Action::MiniTalk);
}

TEST_F(Characters, NobodyChatsWithAHeroWhoCarriesAGift) {
  LineUp();
  Hero(1)->ActionState = Action::Wait;
  // The hero is waiting and would be chosen as in the test above. This mark alone rules it out, so
  // the search ends without a partner.
  Hero(1)->isShortTime = true;
  Do(Hero(0), Action::SearchMiniTalkPartner);
  WaitFor("the search to end", [] { return Hero(0)->ActionState != Action::SearchMiniTalkPartner; }, 2);
  EXPECT_EQ(Hero(1)->ActionState, Action::Wait);
  EXPECT_EQ(Stage()->GetMiniAdvCount(), 0);
}

TEST_F(Characters, AGuestWhoComesWithARequestEndsItsWalk) {
  const std::size_t heroes = SpineManager::UnitList().size();
  for (const int kind : {SpineManager::kWanderingGuest, SpineManager::kImportantGuest}) {
    Stage()->LoadWorkSpineData("001/001/001", kind);
    visit.Wait(1);
    // One more in both rounds, not two in the second: the wandering guest has gone by the time the
    // important one is there.
    EXPECT_EQ(SpineManager::UnitList().size(), heroes + 1);
  }
}

TEST_F(Characters, TheBonusCharacterOfAnEventIsNamedByItsIdAndCarriesItsIcon) {
  Ref<MyRoomUnit> bonus;
  // The character arrives later through the callback, so the test waits for it. Its object is
  // named by the event and the first part of the path: 100001 and 099 give 100001099.
  Stage()->LoadWorkEventSpineData("100001", "099/001/001", SpineManager::kWanderingGuest,
                                  {anyone, [&bonus](Ref<MyRoomUnit> made) { bonus = made; }});
  WaitFor("the character", [&bonus] { return bool(bonus); });
  EXPECT_TRUE(visit.Sees("100001099/AreaBonusBalloonSpineIcon(Clone)"));
  bonus->SetActiveBalloonIconObject(false);
  EXPECT_FALSE(visit.Sees("AreaBonusBalloonSpineIcon(Clone)"));
}

TEST_F(Characters, AFigureThatNeverArrivesDoesNotHoldUpTheOthers) {
  // The dress of hero 203 is pointed at a figure that does not exist. This must happen before the
  // load, which reads the table.
  TableManager<DB::Dress>::Get(2031001)->spine_id = "203_Z999";
  TaskHandle load = Stage()->StartTask(Stage()->LoadSpineData());
  // The load has to come to an end in spite of the failure, and four of the five heroes are there.
  WaitFor("the heroes", [&load] { return !load.Running(); });
  EXPECT_EQ(SpineManager::UnitList().size(), 4u);
}

TEST_F(Characters, AnAreaGetsItsHeroesGuestsAndGiftAndSkipsWhoDoesNotExist) {
  auto units = Common::Dev_JsonManager::LoadCommonAreaUnitList(701).value().UnitList;
  // One entry more than the area has, with a figure that does not exist. It is left out, and the
  // two real ones remain.
  units.emplace_back().SpineID = "999_A001";
  TaskHandle load = Stage()->StartTask(Stage()->LoadSpineData(units));
  WaitFor("the heroes", [&load] { return !load.Running(); });
  ASSERT_EQ(SpineManager::UnitList().size(), 2u);

  int gifts = 0;
  LineUp();
  Stage()->SetShortCutTime(1, {anyone, [&gifts] { ++gifts; }});
  finger::Tap(BodyOf(Hero(1)));
  // The second tap must not hand over the gift again, so the callback has run once.
  finger::Tap(BodyOf(Hero(1)));
  EXPECT_EQ(gifts, 1);

  Stage()->LoadWorkSpineData("001/001/001", SpineManager::kImportantGuest);
  WaitFor("the guest", [this] { return visit.Sees("Icons/Important"); });
  EXPECT_LT(Distance(visit.See("Icons/Important")->Parent()->Parent()->LocalPosition(), Vec3{-460, -34, -10}), 1)
      << "at a small guest's head";
  visit.Wait(8);
  EXPECT_FALSE(visit.Sees("Icons/Gift"));
  // The guest is added behind the two heroes, which makes it number 2 in the list.
  EXPECT_EQ(MotionOf(Hero(2)), "upset");
  EXPECT_LE(Hero(2)->GetObject().GetBelow<Animator>()->State().time, 1.1f) << "the motion repeats";
  // Without its balloon the guest is free to wander. It sets off in its own time, so the wait is
  // generous.
  Stage()->DisableGuestBalloon(SpineManager::kImportantGuest);
  WaitFor("the guest to wander", [] { return MotionOf(Hero(2)) == "walk"; }, 90);
  EXPECT_FALSE(visit.Sees("Icons/Important"));
}
}  // namespace
