// What every player meets on the way through the menus: blur, sliders, counters, clicks, windows of other shapes.
#include <gtest/gtest.h>

#include "app/panel_base.h"
#include "assets/audio_manager.h"
#include "engine/draw/screen_hold.h"
#include "home/account/drum_scroll.h"
#include "home/shell/header_controller.h"
#include "tools/finger.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

namespace {
// Each test starts on the menu page of a freshly begun visit and checks what lies around the
// pages: blur, popups, counters, sounds and layout. The constructor leads from the home screen to
// the menu, and the tests go on from there with taps, short waits for the animations, and a look
// at the objects. The test of the friend list does without this fixture, because it begins on the
// home screen.
class Menus : public testing::Test {
 protected:
  Menus() {
    visit.Tap("Group/Menu");
    visit.WaitForScene("MenuTopScene");
  }

  // Declared before visit because members are built in this order: the screen has to be open when
  // the visit starts. The constructor's body, with its taps, comes after both.
  const bool opened = Screen::Open({1280, 720}, true);
  Visit visit;
};
}  // namespace

TEST_F(Menus, TheBlurEndsAfterAPopup) {
  visit.Tap("Buttons/TitleBtn");
  visit.Wait(.5);
  EXPECT_EQ(Camera::Main()->blur, 1);
  visit.Back();
  visit.Wait(1);
  EXPECT_EQ(Camera::Main()->blur, 0);
}

TEST_F(Menus, TheWindowShowsTheNextTabOnlyWhenItIsWhole) {
  int halfBuiltFrames = 0;
  // Called while the visit waits. It counts the moments in which the new scene is active, the
  // picture is no longer held and the panel is still playing its entrance; the bool adds 0 or 1.
  visit.whileWaiting = [&] {
    if (Scenes::Active() != "HeroScene" || Screen::IsHeld()) return;
    halfBuiltFrames += visit.See("LevelUpBtn")->GetAbove<AppFw::PanelBase>()->isPlaying;
  };
  visit.Tap("Group/Hero");
  visit.WaitForScene("HeroScene");
  // The callback refers to a local variable, and visit outlives this test's body, so it must not
  // be kept.
  visit.whileWaiting = {};
  EXPECT_EQ(halfBuiltFrames, 0);
  // If the screen stayed held for ever, the count above would be zero too.
  EXPECT_FALSE(Screen::IsHeld());
}

TEST_F(Menus, TheLowerPopupGivesWayToTheUpperOne) {
  visit.Tap("Buttons/SupportBtn");
  // Taken while only one popup is open, so that it still names the lower one afterwards. That one
  // fades out but is not closed, since it has to come back.
  const Ref<Object> lower = PopUpManager::GetPopUpParent(0)->Parent();
  visit.Tap("List/InquiryBtn");
  visit.Wait(.5);
  EXPECT_EQ(lower->motion.opacity, 0);
  visit.Back();
  visit.Wait(.5);
  EXPECT_EQ(lower->motion.opacity, 1);
}

TEST_F(Menus, ADoubleTapOnTheCacheOnlyAsks) {
  const Ref<Object> tile = visit.See("Buttons/CacheBtn");
  finger::Tap(tile);
  // A quarter of a second makes the second tap fall while the question is opening. It must neither
  // answer the question nor close it.
  visit.Wait(.25);
  finger::Tap(tile);
  visit.Wait(.5);
  EXPECT_TRUE(visit.CanTap("CacheClearConfirmation(Clone)/OkBtn"));
}

TEST_F(Menus, AKnobGoesWhereItsTrackIsTapped) {
  visit.Tap("Buttons/OptionBtn");
  visit.Wait(.5);
  // The track is 392 wide and its middle means 50%. 98 is a quarter of 392, so this point is 50 -
  // 25 = 25%.
  const Vec2 quarter = finger::Middle(visit.See("BGM/Slider/Track")) - Vec2{98, 0};
  finger::Tap(quarter);
  EXPECT_EQ(visit.Text("BGM/Num"), "25%");
  EXPECT_NEAR(finger::Middle(visit.See("BGM/Slider/Knob")).x, quarter.x, 1);
}

TEST_F(Menus, TheCountersFollowAReply) {
  const int before = std::stoi(visit.Text("Group/Kiseki/Num"));
  visit.Ask("debug/recieve", {{"type", "2"}, {"id", "1"}, {"amount", "7"}});
  EXPECT_EQ(visit.Text("Group/Kiseki/Num"), std::to_string(before + 7));
}

TEST_F(Menus, TheHintRunsOnlyWhenItHasNoRoom) {
  // Compares the text's place at two moments .2 seconds apart. The first wait gives the new hint
  // time to be laid out.
  const auto runs = [this](const std::string& hint) {
    HeaderController::SetSubTiele(hint);
    visit.Wait(.2);
    const Ref<Object> text = visit.See("Sub/View/Content/Text");
    const float before = text->LocalPosition().x;
    visit.Wait(.2);
    return text->LocalPosition().x != before;
  };
  EXPECT_TRUE(runs(std::string(100, 'W')));
  EXPECT_FALSE(runs("確認する内容のボタンをタップしてください"));
}

TEST_F(Menus, AButtonClicksUnlessItHasASoundOfItsOwn) {
  const auto clicks = [this](const std::string& button) {
    // The pause and StopAll silence earlier taps, so a click that is heard afterwards belongs to
    // this button.
    visit.Wait(2);
    AudioManager::StopAll();
    finger::Tap(visit.See(button));
    return AudioManager::IsPlayingSound("Sound_OnROM", "SE_00CMN_0005_Button");
  };
  visit.Tap("Buttons/OptionBtn");
  EXPECT_FALSE(clicks("OthersBtn"));
  EXPECT_TRUE(clicks("DefaultBtn"));
}

TEST_F(Menus, TheLayoutFollowsTheWindow) {
  const Ref<Rect> canvas = visit.See("MenuTopScene/Canvas")->Get<Rect>();
  Screen::Resize({1600, 720});
  visit.Wait(.1);
  // The window gets wider at the same height, yet the canvas shrinks from 720 to 648 units. Each
  // unit thus covers 720 / 648, about 1.11 pixels.
  EXPECT_NEAR(canvas->Size().y, 648, .5f);
  Screen::Resize({1280, 720});
  visit.Wait(.1);
  EXPECT_NEAR(canvas->Size().y, 720, .5f);
}

TEST_F(Menus, AFlickedDrumRestsOnItsNumberWithinASecond) {
  const Ref<Object> drum = Copy(Templates::Get("ui/Drum"), visit.See("MenuTopScene/Canvas"));
  // Fourteen empty rows of height 68 are enough for the drum to scroll; it needs no digits to
  // count them.
  for (int i = 0; i < 14; ++i) Object::Create("Number", drum->Child("View/Content"))->Add<Rect>()->size = {0, 68};
  visit.Wait(.1);
  const Vec2 from = finger::Middle(drum);
  finger::Press(from);
  // Six moves of 12 make 72, slightly more than one row, so the drum is let go between two numbers
  // and has to settle by itself.
  for (int i = 1; i <= 6; ++i) finger::Move(from + Vec2{0, float(i) * 12});
  finger::Release(from + Vec2{0, 72});
  visit.Wait(1);
  const int number = drum->Get<DrumScroll>()->num;
  EXPECT_GT(number, 1);
  // Number n rests at (n - 1) * 68, for example 3 at 136.
  EXPECT_NEAR(drum->Get<Rect>("View/Content")->pos.y, float(number - 1) * 68, .5f);
}

TEST_F(Menus, ALaterStartShowsTheTitleWithinThreeSeconds) {
  visit.Restart();
  visit.WaitForScene("TitleScene");  // and rests there for a second
  EXPECT_LT(Clock::unscaledTime - 1, 3);
}

TEST(Likes, AFriendListThatFailedIsNotShownAsEmpty) {
  Screen::Open({1280, 720}, true);
  Visit visit;
  visit.Tap("LikeBtn");
  visit.Wait(1);
  // Posted before the tab is opened, because opening it sends the request.
  visit.Post("demo/fail", {{"path", "friend/get_friend"}, {"rc", "60100"}});  // its popup can be closed
  visit.Tap("Window/Friend");
  visit.Tap("ErrorPopup(Clone)/Window/Buttons/CancelBtn");
  visit.Wait(1);
  // Proves that the window is still there. Without it the two checks below would also hold if
  // everything had been closed.
  ASSERT_TRUE(visit.CanTap("Window/To"));
  EXPECT_FALSE(visit.Sees("Window/NoFriend"));
  EXPECT_FALSE(visit.Sees("Window/ListNum"));
}
