// What a finger does: the order of events, lists that take it from their buttons, scrolling, typing.
#include <gtest/gtest.h>
#include "engine/core/log_watch.h"
#include "engine/core/rest.h"
#include "engine/ui.h"
#include "engine/ui/input.h"
#include "tools/finger.h"

using namespace engine;

namespace {
class Touch : public testing::Test {
 protected:
  void SetUp() override { Screen::Open({1280, 720}, true); }

  void TearDown() override { Loop::Reset(); }

  // Puts the markup under a root with a canvas. Paths given to Child and Get start below that
  // root.
  Ref<Object> Make(const std::string& inside) {
    return Copy(Templates::Read((R"(<object name="Test"><Rect/><Canvas/>)" + inside + "</object>").c_str(), "Test"));
  }

  // Notes the events of the given kinds, a list of words parted by spaces. Kinds left out are not
  // noted, so an expected text says nothing about them.
  void Listen(Ref<Object> o, const std::string& name, const char* kinds) {
    auto p = o->GetOrAdd<PointerEvents>();
    // The spaces on both sides make it compare whole words.
    auto add = [&](const char* kind, Event<void(const PointerEvent&)>& e) {
      if ((" " + std::string(kinds) + " ").find(" " + std::string(kind) + " ") != std::string::npos)
        e.Add({p, [this, name, kind](const PointerEvent&) { heard += name + "." + kind + " "; }});
    };
    add("enter", p->enter);
    add("leave", p->leave);
    add("down", p->down);
    add("up", p->up);
    add("click", p->click);
    add("potentialDrag", p->potentialDrag);
    add("drag", p->drag);
    add("endDrag", p->endDrag);
  }

  // Empties the record too, so each check sees only what came since the last one.
  std::string Heard() { return std::exchange(heard, ""); }

  std::string heard;
};

// A list of 1000 units in a view of 300, with a button that has a label.
const char* list =
    R"(<object name="List"><Rect at="bottom-left" pos="100, 100" size="400, 300"/><TouchCatcher/><ScrollView content="View/Content"/>
  <object name="View"><Rect at="0, 0, 1, 1, 0, 1"/><ClipRect/><object name="Content"><Rect at="0, 1, 1, 1, 0, 1" size="0, 1000"/>
    <object name="Button"><Rect at="top-left" pos="10, -10" size="200, 60"/><TouchCatcher/><Button/><object name="Label"><Rect size="50, 30"/><TouchCatcher/></object></object>
  </object></object></object>)";
}  // namespace

TEST_F(Touch, ATapGoesToTheButtonAroundTheLabel) {
  auto button = Make(list)->FindBelow("Button");
  Listen(button, "button", "enter leave down up click");
  Listen(button->Parent(), "content", "click potentialDrag drag endDrag");
  finger::Tap(button->Child("Label"));
  // The label catches the touch but handles nothing, so the button around it gets the events. The
  // content listens for clicks as well and hears none, because the button has taken it. The second
  // tap brings no enter, as the pointer is already over the button.
  EXPECT_EQ(Heard(), "button.enter button.down content.potentialDrag button.up button.click ");
  finger::Press(finger::Middle(button));
  finger::Frame(600);  // there is no time limit
  finger::Release(finger::Middle(button) + Vec2(3, 2));
  EXPECT_EQ(Heard(), "button.down content.potentialDrag button.up button.click ");
  finger::Press(finger::Middle(button));
  finger::Release({10, 10});
  // Lifted far from the button, the finger makes no click. Other events may come, so only that
  // word is looked for.
  EXPECT_EQ(Heard().find("click"), std::string::npos);
}

TEST_F(Touch, AButtonMayBeDestroyedByItsOwnClick) {
  auto button = Make(list)->FindBelow("Button");
  // The handler destroys the object whose event is still being sent. The Ref it holds does not
  // keep the button alive; it reads as false afterwards.
  button->Get<Button>()->clicked.Add({button, [button] { DestroyNow(button); }});
  const Vec2 middle = finger::Middle(button);
  // Compared with the count from before, so that errors logged earlier do not matter.
  const int errors = Log::ErrorCount();
  finger::Press(middle);
  finger::Release(middle);
  EXPECT_FALSE(button);
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(Touch, AListTakesTheFingerFromItsButtonsAfterTenPixels) {
  auto top = Make(list);
  auto button = top->FindBelow("Button");
  auto view = top->Get<ScrollView>("List");
  int clicks = 0;
  button->Get<Button>()->clicked.Add({button, [&clicks] { ++clicks; }});
  Listen(button, "button", "down up click");
  Listen(view->GetObject(), "list", "drag endDrag");
  const Vec2 at = finger::Middle(button);
  finger::Press(at);
  // 8 pixels are still within the ten, so the button keeps the finger. At 30 the list takes over:
  // the button gets its up at once, without a click, and later moves go to the list alone.
  finger::Move(at + Vec2(0, 8));
  EXPECT_EQ(Heard(), "button.down ");
  finger::Move(at + Vec2(0, 30));
  EXPECT_EQ(Heard(), "button.up list.drag ");
  finger::Move(at + Vec2(0, 130));
  finger::Release(at + Vec2(0, 130));
  EXPECT_EQ(Heard(), "list.drag list.endDrag ");
  EXPECT_EQ(clicks, 0);
  EXPECT_GT(view->content->pos.y, 100) << "the content moves with the finger";
  EXPECT_GT(view->velocity.y, 0);
  // The limit makes a list that glides on for ever fail the test instead of hanging it.
  int frames = 0;
  while (view->velocity.y != 0 && ++frames < 900) finger::Frame();
  EXPECT_LT(frames, 900) << "glides to a stop";
}

TEST_F(Touch, AFlickWithinOneFrameStillThrowsTheList) {
  auto view = Make(list)->Get<ScrollView>("List");
  finger::Press({300, 200});
  SDL_Event move{};
  move.type = SDL_MOUSEMOTION;
  move.motion.x = 300;
  // SDL counts y from the top and the finger helpers from the bottom, so this is a height of 300,
  // where the button is then let go.
  move.motion.y = 720 - 300;
  finger::Push(move);
  finger::Button(SDL_MOUSEBUTTONUP, {300, 300});
  // The move and the release are both handled in this one step. The list has to take its speed
  // from a move of 100 pixels in a tenth of a second, with no earlier frame of dragging to
  // measure.
  Loop::Step(1 / 10.0);
  const float atRelease = view->content->pos.y;
  finger::Frame(60);
  EXPECT_GT(view->content->pos.y, atRelease + 100);
}

TEST_F(Touch, ATapMayDriftAsFarOnALargeScreen) {
  // Twice the size of the usual screen, so the ten pixels become twenty: 18 still make a click and
  // 22 do not. The button is 60 high, so 22 above its middle is still on it, and the missing click
  // comes from the drift alone.
  Screen::Resize({2560, 1440});
  auto button = Make(list)->FindBelow("Button");
  Listen(button, "button", "down up click");
  const Vec2 at = finger::Middle(button);
  finger::Press(at);
  finger::Release(at + Vec2(0, 18));
  EXPECT_EQ(Heard(), "button.down button.up button.click ");
  finger::Press(at);
  finger::Release(at + Vec2(0, 22));
  EXPECT_EQ(Heard(), "button.down button.up ");
}

TEST_F(Touch, AnOverstretchedListSpringsBackToExactlyItsEnd) {
  auto view = Make(list)->Get<ScrollView>("List");
  std::vector<Vec2> told;
  view->changed.Add({view, [&told](Vec2 p) { told.push_back(p); }});
  finger::Frame(2);
  // Position 1 is the start of the list and 0 its end. The content is 1000 high and the view 300,
  // so the way between them is 700 and .5 stands for 350 pixels.
  view->SetPosition({0, .5f});
  EXPECT_TRUE(told.empty()) << "never inside SetPosition";
  finger::Frame();
  ASSERT_EQ(told.size(), 1u);
  EXPECT_FLOAT_EQ(told[0].y, .5f);
  view->SetPosition({0, 1});
  // At its start already, the list is pulled 200 pixels further down. Following the finger fully
  // would give 1 + 200/700, about 1.29; the list resists and stays below that. The first move of
  // 20 gets past the distance a tap may drift.
  finger::Press({300, 350});
  finger::Move({300, 330});
  finger::Move({300, 150});
  EXPECT_GT(view->Position().y, 1.f);
  EXPECT_LT(view->Position().y, 1 + 200.f / 700) << "less than the finger moved";
  finger::Release({300, 150});
  // Compared exactly, so the spring has to land on 1 and not merely come close to it.
  int frames = 0;
  while ((view->Position().y != 1 || view->velocity.y != 0) && ++frames < 200) finger::Frame();
  EXPECT_LT(frames, 60);
  EXPECT_EQ(told.back().y, 1);

  view->content->size.y = 200;  // now it fits: it stays, and reads as its start
  finger::Frame(90);
  finger::Press({300, 350});
  finger::Move({300, 250});
  finger::Release({300, 250});
  EXPECT_EQ(view->Position(), Vec2(0, 1));
  EXPECT_NEAR(view->content->pos.y, 0, .001f);
}

TEST_F(Touch, AListWithFewRowsLeftGoesToItsStart) {
  auto view = Make(list)->Get<ScrollView>("List");
  Loop::Step(1 / 60.0);
  // At its end the content stands 1000 - 300 = 700 pixels up. With only 100 left it would be out
  // of sight, so going to the start must bring it to 0 at once, without waiting for a frame.
  view->SetPosition({0, 0});
  view->content->size.y = 100;  // filled anew, with less than the view shows
  view->SetPosition({0, 1});
  EXPECT_EQ(view->content->pos.y, 0);
}

TEST_F(Touch, ClipsHolesAndGroupsDecideWhatIsTouched) {
  auto top = Make(R"(
    <object name="Behind"><Rect at="fill"/><TouchCatcher/></object>
    <object name="Clip"><Rect at="bottom-left" size="100, 100"/><ClipRect/><object name="Wide"><Rect at="bottom-left" size="300, 50"/><TouchCatcher/></object></object>
    <object name="Hole"><Rect at="bottom-left" pos="400, 0" size="100, 100"/><Mask hole="true"/><object name="Cover"><Rect at="bottom-left" pos="-50, 0" size="200, 100"/><TouchCatcher/></object></object>
    <object name="Ghost"><Rect at="bottom-left" pos="700, 0" size="100, 100"/><Group catches="false"/><TouchCatcher/></object>
    <object name="Asleep"><Rect at="bottom-left" pos="900, 0" size="100, 100"/><Group interactive="false"/><object name="Dead"><Rect at="fill"/><TouchCatcher/><Button/></object></object>
    <object name="Back"><Rect at="bottom-left" pos="1100, 0" size="100, 100"/><Canvas touch="false"/><TouchCatcher/></object>)");

  struct Case {
    Vec2 at;
    const char* front;
  };

  // Wide is 300 wide but cut off at 100, so 150 falls through to Behind. The hole spans 400 to 500
  // and Cover 350 to 550: 450 goes through, while 370 hits Cover. Ghost and Back let touches pass.
  // Dead is not interactive but still stands in front.
  for (auto& c : {Case{{50, 20}, "Wide"},
                  {{150, 20}, "Behind"},
                  {{450, 50}, "Behind"},
                  {{370, 50}, "Cover"},
                  {{750, 50}, "Behind"},
                  {{950, 50}, "Dead"},
                  {{1150, 50}, "Behind"}}) {
    auto hits = Pointer::Hits(c.at);
    ASSERT_FALSE(hits.empty()) << c.front;
    EXPECT_EQ(hits[0].object->name, c.front) << c.at.x;
  }
  Listen(top->Child("Asleep/Dead"), "dead", "down click");
  Listen(top, "canvas", "click");
  // Dead takes the tap without telling its own listener, and the canvas above it does not get the
  // click either.
  finger::Tap({950, 50});
  EXPECT_EQ(Heard(), "") << "swallowed";
}

TEST_F(Touch, ThingsOnTheFloorAreTouchedBetweenTheCanvasesInFrontAndBehind) {
  // Eye looks straight down at the floor, and Hud lies in front of it through a camera of greater
  // depth. Unseen is in the layer Grid, which Eye does not show, so its big box is not hit. Sky
  // fills the view but its canvas takes no touches.
  auto top = Copy(Templates::Read(R"(<object name="Test">
    <object name="Eye" position="0, 10, 0" rotation="90, 0, 0"><Camera layers="Unit Decoration"/></object>
    <object name="Front"><Camera depth="5"/></object>
    <object name="Back"><Rect/><Canvas camera="/Eye" sortingLayer="UIBack" touch="false"/><object name="Sky"><Rect at="fill"/><TouchCatcher/></object></object>
    <object name="Low" layer="Unit" position="1, 0, 0"><FloorBox size="1, 1, 1"/><Sprite order="1"/><PointerEvents/></object>
    <object name="High" layer="Unit" position="1.5, 0, 0"><FloorBox size="1, 1, 1"/><Sprite order="2"/></object>
    <object name="Unseen" layer="Grid" position="1, 0, 0"><FloorBox size="9, 9, 9"/></object>
    <object name="Hud"><Rect/><Canvas camera="/Front"/><object name="Button"><Rect at="bottom-left" size="1280, 100"/><TouchCatcher/></object></object></object>)",
                                  "Test"));
  finger::Frame();
  auto names = [](Vec2 at) {
    std::string s;
    for (auto& hit : Pointer::Hits(at)) s += hit.object->name + " ";
    return s;
  };
  // Low covers 0.5 to 1.5 units and High 1 to 2. So 0.8 is on Low alone and 1.25 on both, where
  // High comes first by its higher sprite order.
  const Vec2 low(640 + 80, 360), both(640 + 125, 360);  // 100 pixels a unit
  EXPECT_EQ(names(low), "Low ");
  EXPECT_EQ(names(both), "High Low ");
  EXPECT_EQ(names({640, 50}), "Button ");
  Listen(top->Child("Low"), "low", "down click");
  finger::Tap(low);
  EXPECT_EQ(Heard(), "low.down low.click ");
  EXPECT_FALSE(Pointer::OverUi());
}

TEST_F(Touch, ATapWithinOneFrameIsToldOverTwo) {
  Make(list);
  // Both events wait for the same frame. The release is held back to the next one, so code that
  // asks once a frame sees a press and then a release, never both together.
  finger::Button(SDL_MOUSEBUTTONDOWN, {5, 5});
  finger::Button(SDL_MOUSEBUTTONUP, {5, 5});
  finger::Frame();
  EXPECT_TRUE(Pointer::Pressed() && Pointer::Held() && !Pointer::Released());
  finger::Frame();
  EXPECT_TRUE(!Pointer::Pressed() && !Pointer::Held() && Pointer::Released());
  finger::Frame();
  EXPECT_FALSE(Pointer::Released());
}

TEST_F(Touch, WhoLeavesTheWindowLiftsTheFingerWithoutAClick) {
  auto button = Make(list)->FindBelow("Button");
  Listen(button, "button", "down up click");
  const Vec2 middle = finger::Middle(button);
  finger::Press(middle);
  Loop::Rest(true);
  // While the loop rests, neither this release nor the tap after it reaches the button. The first
  // frame after the rest lifts the finger, and the button hears an up but no click.
  finger::Release(middle);
  finger::Tap(middle);
  EXPECT_EQ(Heard(), "button.down ");
  Loop::Rest(false);
  finger::Frame();
  EXPECT_TRUE(Pointer::Released() && !Pointer::Held());
  EXPECT_EQ(Heard(), "button.up ");
}

TEST_F(Touch, AHeldKeyIsPressedOnce) {
  finger::Key(SDLK_ESCAPE);
  EXPECT_TRUE(Keys::Pressed(SDLK_ESCAPE));
  SDL_Event again{};
  again.type = SDL_KEYDOWN;
  again.key.keysym.sym = SDLK_ESCAPE;
  // SDL marks the key-downs that it makes while a key is held. They do not count as a new press.
  again.key.repeat = 1;
  finger::Push(again);
  finger::Frame();
  EXPECT_FALSE(Keys::Pressed(SDLK_ESCAPE));
}

TEST_F(Touch, FieldsSetByCodeTellOfRealChangesOnce) {
  auto top = Make(
      R"(<object name="T"><Rect/><Toggle on="true"/></object><object name="S"><Rect size="200, 20"/><TouchCatcher/><Slider high="10" whole="true" handle="H"/><object name="H"><Rect/></object></object>
    <object name="D"><Rect/><DropDown options="a, b, c"/><object name="L"><Rect/><Text/></object></object>)");
  auto toggle = top->Get<Toggle>("T");
  auto slider = top->Get<Slider>("S");
  auto drop = top->Get<DropDown>("D");
  std::string told;
  toggle->changed.Add({top, [&](bool on) { told += on ? "on " : "off "; }});
  slider->changed.Add({top, [&](float v) { told += std::to_string(int(v)) + " "; }});
  drop->changed.Add({top, [&](int v) { told += "option" + std::to_string(v) + " "; }});
  // The values from the markup, such as the toggle that is on, are not told as changes.
  finger::Frame(2);
  EXPECT_EQ(told, "");
  // Plain fields are set here, and the change is told in a later frame. The slider takes whole
  // numbers only, so 4.4 is told as 4.
  toggle->on = false;
  slider->value = 4.4f;
  drop->value = 2;
  finger::Frame(2);
  EXPECT_EQ(told, "off 4 option2 ");
  EXPECT_EQ(top->Get<Text>("D/L")->text, "c");
  // The slider is 200 wide around 640, from 540 to 740. At 738 the value would be 9.9, which
  // rounds to 10. The move to 0 is far outside, yet the slider keeps the finger and stops at its
  // low end.
  finger::Press({640 + 98, 360});  // the value jumps to the pointer
  EXPECT_EQ(slider->value, 10);
  finger::Move({0, 360});
  EXPECT_EQ(slider->value, 0);
}

TEST_F(Touch, ADropDownOpensAboveEverythingAndClosesWithTheChoice) {
  auto top = Make(R"(<use template="ui/DropDown" name="Sort"/>)");
  auto drop = top->Get<DropDown>("Sort");
  drop->options = {"new", "old", "rare"};
  drop->Refresh();
  const Ref<Object> field = &drop->GetObject();
  std::string chosen;
  drop->changed.Add({drop, [&](int) { chosen += drop->Selected() + " "; }});
  finger::Tap(field);
  finger::Frame();
  // Looked up by name in the whole scene, because the open list is a copy of its own.
  auto list = FindObject("Options(Clone)");
  ASSERT_TRUE(list);
  // Children count from 0, so this is the third option.
  finger::Tap(list->Child("List/View/Content")->Child(2));
  EXPECT_EQ(chosen, "rare ");
  EXPECT_EQ(drop->Get<Text>("Text")->text, "rare");
  finger::Tap(field);
  // Away from the list, so it closes without a choice and nothing more is told.
  finger::Tap(Vec2(5, 5));
  EXPECT_FALSE(FindObject("Options(Clone)")) << "a tap elsewhere closes it";
  EXPECT_EQ(chosen, "rare ");
}

TEST_F(Touch, AFieldTakesFinishedCharactersOnly) {
  auto top = Make(
      R"(<object name="Field"><Rect size="300, 60"/><TouchCatcher/><InputField limit="6" hint="名前"/><object name="Text"><Rect at="fill"/><Text/></object></object>)");
  auto field = top->Get<InputField>("Field");
  auto text = top->Get<Text>("Field/Text");
  std::string ended;
  field->ended.Add({field, [&](const std::string& t) { ended = t; }});
  // Decides on each character: 0 drops it, another value replaces it. Of \"xab<\" the x goes and
  // the a becomes A.
  field->accept = {field, [](char32_t c) -> char32_t { return c == 'x' ? 0 : c == 'a' ? 'A' : c; }};
  EXPECT_EQ(text->text, "名前");
  finger::Tap(Ref<Object>(&field->GetObject()));
  finger::HalfType("にほ");
  // Characters still being composed are shown but do not belong to the field's text yet.
  EXPECT_EQ(field->text, "");
  EXPECT_EQ(text->text, "にほ");
  finger::Type("日本");
  finger::Type("xab<");
  EXPECT_EQ(field->text, "日本Ab<");
  finger::Type("😀");  // two units, one is left
  // 日本Ab< takes five of the six units, so the emoji does not fit and nothing of it is added. The
  // backspace therefore removes the <.
  finger::Key(SDLK_BACKSPACE);
  EXPECT_EQ(field->text, "日本Ab");
  EXPECT_TRUE(top->FindBelow("Field Input Caret"));
  finger::Tap(Vec2(5, 5));
  EXPECT_EQ(ended, "日本Ab");
  EXPECT_FALSE(field->Editing());
}

TEST_F(Touch, HalfTypedTextIsTakenWhenTheNextFieldIsTapped) {
  auto form = Make(R"(<use template="ui/Field" name="Name"><InputField limit="4"/></use>
    <use template="ui/Field" name="Next"><Rect pos="0, -200"/></use>)");
  auto name = form->Get<InputField>("Name"), next = form->Get<InputField>("Next");
  std::string ended;
  name->ended.Add({form, [&](const std::string& text) { ended = text; }});
  name->Edit();
  finger::Type("小");
  finger::HalfType("はるかぜ");
  // The tap ends the composing. 小 and はるかぜ make five characters, of which the limit of four keeps
  // the first four. They go to the field being left and not to the tapped one.
  finger::Tap(form->Child("Next"));
  EXPECT_EQ(name->text, "小はるか");
  EXPECT_EQ(ended, "小はるか");
  EXPECT_TRUE(next->Editing());
  EXPECT_EQ(next->text, "");
  const std::string longName = "ゆめのくにのちいさなかんらんしゃ";
  finger::HalfType(longName);
  Loop::focused(false);  // so it is when the player leaves the window
  EXPECT_EQ(next->text, longName);
  next->Edit();
  finger::HalfType("ゆめ");
  // Switched off in the middle of composing, the field keeps the text it had; ゆめ does not join it.
  form->Child("Next")->SetActive(false);  // its popup has closed
  EXPECT_EQ(next->text, longName);
}

TEST_F(Touch, OfAWholeBookAFieldTakesTheBeginning) {
  auto field = Make(R"(<use template="ui/Field" name="Field"/>)")->Get<InputField>("Field");
  field->Edit();
  for (int i = 0; i < 101; ++i) finger::Type("一二三四五六七八九十");
  // 1010 characters were typed. Each takes three bytes in UTF-8, so the 3000 bytes are the first
  // 1000.
  EXPECT_EQ(field->text.size(), 3000u) << "a thousand characters";
}

TEST_F(Touch, OrnamentsTakeTouchesOnlyAsAPartOfAButton) {
  auto screen = Make(R"(<object name="Below"><Rect size="200, 200"/><TouchCatcher/></object>
    <object name="Words"><Rect size="200, 200"/><Text text="a"/></object>
    <object name="Icon"><Rect size="200, 200"/><Image picture="icons/gem"/></object>)");
  EXPECT_EQ(Pointer::Hits({640, 360}).front().object, screen->Child("Below"));
  // Text and pictures let touches through to what lies below. A button makes Words catch them,
  // while Icon, placed after it, still does not.
  screen->Child("Words")->Add<Button>();
  EXPECT_EQ(Pointer::Hits({640, 360}).front().object, screen->Child("Words"));
}

TEST_F(Touch, TheWheelMovesTheListUnderThePointerUpToItsEnds) {
  auto view = Make(list)->GetBelow<ScrollView>();
  // Outside the list, which spans 100 to 500 across and 100 to 400 upwards, so the wheel does
  // nothing.
  finger::Move({900, 600});
  finger::Wheel(-1);
  EXPECT_EQ(view->Position().y, 1);
  finger::Move({200, 360});  // over its button
  finger::Wheel(-2);
  EXPECT_LT(view->content->pos.y, 100);  // it glides
  for (int i = 0; i < 30; ++i) Loop::Step(1 / 60.0);
  // Two notches make 140 pixels, 70 each. Fifty would make 3500, far more than the 700 there are,
  // so the list stops at its end.
  EXPECT_NEAR(view->content->pos.y, 140, .1f);
  finger::Wheel(-50);
  EXPECT_NEAR(view->Position().y, 0, .001f);
}

TEST_F(Touch, OverPagesTheWheelPressesTheArrowsThatATapWouldReach) {
  auto book = Make(R"(
    <object name="Pages"><Rect size="400, 300"/><TouchCatcher/><WheelSteps back="../Left" forth="../Right"/></object>
    <object name="Left"><Rect pos="-300, 0" size="60, 60"/><TouchCatcher/><Button/></object>
    <object name="Right"><Rect pos="300, 0" size="60, 60"/><TouchCatcher/><Button/></object>
    <object name="Cover"><Rect pos="-300, 0" size="90, 90"/><TouchCatcher/></object>)");
  Listen(book->Child("Left"), "left", "click");
  Listen(book->Child("Right"), "right", "click");
  finger::Move({640, 360});
  finger::Wheel(-1);
  // Turning back should press Left, but Cover lies over it and a tap there would not reach it. So
  // only Right, from the turn before, is clicked.
  finger::Wheel(1);
  EXPECT_EQ(Heard(), "right.click ");
}

TEST_F(Touch, SelectedTextIsReplacedAndEnterPressesOnlyAUsableButton) {
  auto form = Make(R"(<use template="ui/Field" name="Field"><InputField text="old"/><EnterKey target="../Ok"/></use>
    <use template="ui/BtnOnOff" name="Ok"><Rect pos="0, -200"/></use>)");
  auto field = form->Get<InputField>("Field");
  int presses = 0;
  form->Get<Button>("Ok")->clicked.Add({form, [&presses] { ++presses; }});
  field->Edit();
  finger::Key(SDLK_a, KMOD_LCTRL);
  finger::Type("ne");
  // Only the first typing replaces the selected \"old\"; this one has to be added behind it.
  finger::Type("w");
  EXPECT_EQ(field->text, "new");
  finger::Key(SDLK_RETURN);
  EXPECT_EQ(presses, 1);

  // The button now shows its Off side, so the enter key must leave it alone.
  form->Child("Ok/On")->SetActive(false);
  form->Child("Ok/Off")->SetActive(true);
  field->Edit();
  finger::Key(SDLK_a, KMOD_LCTRL);
  finger::Key(SDLK_BACKSPACE);
  EXPECT_EQ(field->text, "");
  finger::Key(SDLK_RETURN);
  EXPECT_EQ(presses, 1);
}
