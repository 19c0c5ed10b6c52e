// Scenarios: title cards, text, actors, the menu with its popups, every effect of the stage, the movie. And the help
// pages.
#include <fmt/format.h>

#include "home/shell/header_controller.h"
#include "scenario/mini_tutorial.h"
#include "tools/reader.h"
#include "walk.h"

namespace {
// The first script is read to its end. The second is left through its menu: log, options, hiding
// and auto come first, because skipping leads away to the movie, which is skipped in turn and ends
// in the menu scene.
void Story(Walk& walk) {
  Reader reader(walk);
  reader.Open("Opening_01");
  walk.Wait(1);
  walk.Save("SpecialTitle");
  // These words must stand in the script just so; when its text changes, this line has to follow.
  reader.ReadUntil("全部で千個。");
  walk.Save("FullScreenText");
  reader.ReadToEnd();

  reader.Open("Opening_02", AdvInfo::ScenarioType::Tutorial);
  reader.ReadUntil("声が三倍になる");
  walk.Open("StoryMenuBtn", "ThreeActors");
  walk.Look("Buttons/LogBtn", "Backlog");
  walk.Look("Buttons/OptionBtn", "Options");
  walk.Open("Buttons/HideBtn", "Hidden");
  // Brings the hidden window back, so that AutoBtn can be tapped.
  reader.Tap();
  walk.Tap("Buttons/AutoBtn");
  walk.Wait(14);
  walk.Save("Auto");
  walk.Open("Buttons/SkipBtn", "Skip");
  walk.Tap("OkBtn");
  walk.Wait(4);
  walk.Save("Movie");
  walk.Open("MovieBtn", "MovieSkip");
  walk.Tap("OkBtn");
  walk.WaitForScene("MenuTopScene");
}

// Commands stand in angle brackets and run in order, so a picture or actor is loaded before it is
// used. A name in 【】 begins a page of text, which an empty line ends. The first spoken line has
// exactly the 27 characters it speaks of, so one more would go past that width. This is a raw
// string: whatever is written inside reaches the reader, notes included.
constexpr const char* kEffects = R"(
<SETTING_LOAD_ACTOR,201,A>
<SETTING_LOAD_ACTOR,302,B>
<SETTING_LOAD_BG_IMAGE,AdvBg201_01>
<SETTING_LOAD_STILL_IMAGE,AdvStill0101>
<SETTING_LOAD_POPUP_IMAGE,AdvItemCalendar>
<SETTING_NAMEBASE,コメット,2>
<CHANGE_BG_IMAGE,AdvBg201_01,NONE>
<SET_NORMAL_TITLE,1,1,2,雨のち、ほんとうのこと>
<SET_SPECIAL_TITLE,D,Hero,1話,とてもとてもながい、いちばん見つかる忍び,9D51A0,忍び>
<ACTOR_SET,A,2_A,2_A,None>
<ACTOR_SET,B,2_B,2_B,None>
<ACTOR_ZOOM,B,Near>
<ACTOR_CHANGE_EFFECT,B,12>
<PLAY_VOICE,VO_ADV_201,VO_ADV_CMN_12,A>
【コメット】
一行に入るのは二十七文字まで、ここまでぎっしり書ける。
<color=#d6287c>色のついた言葉</color>も読める。
三行目でおしまい。

<SET_MOYA,Purple>
<CHANGE_POPUP_IMAGE,AdvItemCalendar,In>
<EFFECT,Ef_Common_Cure_01,None,0,Left>
【】
もや。

<CLEAR_MOYA>
<CHANGE_POPUP_IMAGE,AdvItemCalendar,Out>
<TRANSITION_FADE_INIT,OUT,Night,Star>
<TRANSITION_FADE_OUT>
<SET_SEPIA,ON,FRONT>
<TRANSITION_FADE_INIT,IN,Night,Circle>
<TRANSITION_FADE_IN>
<WAIT,1>
<CHANGE_STILL_IMAGE,AdvStill0101,FADE_IN>
<TO_BE_CONTINUED>
【コメット】
おしまい。

<STORY_CLEAR>
)";

// The taps follow the order of kEffects: normal title, long title, spoken page, haze, wipes with
// the still, and the end. A page or title added there needs its step here, or the later pictures
// show the wrong moment.
void Effects(Walk& walk) {
  Reader reader(walk);
  reader.OpenText(kEffects);
  walk.Wait(1);
  walk.Save("NormalTitle");
  reader.Tap();
  walk.Wait(1.5);
  walk.Save("LongTitle");
  reader.Tap();
  walk.Wait(.5);
  walk.Strip("Speaking");
  // These words come twice in kEffects; this stops at the first, in the third line of the spoken
  // page.
  reader.ReadUntil("おしまい");
  walk.Save("ThreeLines");
  reader.Tap();
  walk.Wait(.5);
  walk.Save("HazeAndPicture");
  reader.Tap();
  walk.Strip("Wipes", 9, .25);
  walk.Wait(3);
  walk.Save("Still");
  reader.Tap();
  walk.Wait(.8);
  walk.Save("Clear");
  reader.ReadToEnd();
}

// The shortest and the tallest, and every still: no face may stand behind the window.
void Faces(Walk& walk) {
  std::string script =
      "<SETTING_LOAD_BG_IMAGE,AdvBg004_01>\n<SETTING_NAMEBASE,紗月,99>\n<CHANGE_BG_IMAGE,AdvBg004_01,NONE>\n";
  std::vector<std::string> views;
  // Adds one view to the script: its commands, a page whose whole text is the view's name, and the
  // removal of the actors for the next view. The name serves again below, as the words to read up
  // to and as the picture's name, so each must be different.
  const auto show = [&](const std::string& name, const std::string& commands) {
    script += fmt::format("{}【紗月】\n{}\n\n<CLEAR_ACTOR,Hide>\n", commands, name);
    views.push_back(name);
  };
  // The id doubles as the actor's name in the script: stand("001", "3_A") gives
  // <SETTING_LOAD_ACTOR,001,001> and <ACTOR_SET,001,3_A,3_A,None>. That is why the zoom commands
  // below can name actors by id.
  const auto stand = [](const char* id, const char* place) {
    return fmt::format("<SETTING_LOAD_ACTOR,{0},{0}>\n<ACTOR_SET,{0},{1},{1},None>\n", id, place);
  };
  show("Guests", stand("001", "3_A") + stand("103", "3_B") + stand("006", "3_C"));
  show("Creatures", stand("10013", "3_A") + stand("806", "3_B") + stand("20010", "3_C"));
  show("Near", stand("304", "2_A") + stand("201", "1_A") + stand("205", "2_B") +
                   "<ACTOR_ZOOM,201,Near>\n<ACTOR_ZOOM,304,Near>\n");
  for (const char* id : {"0100", "0101", "0102", "0103", "0104", "2011", "3011", "4001"})
    show(id, fmt::format("<SETTING_LOAD_STILL_IMAGE,AdvStill{0}>\n<CHANGE_STILL_IMAGE,AdvStill{0},FADE_IN>\n", id));

  Reader reader(walk);
  reader.OpenText(script);
  for (const std::string& view : views) {
    reader.ReadUntil(view);
    walk.Save(view);
  }
}

void Help(Walk& walk) {
  // The pages are opened by a call, not by the button. They are then turned once by button, once
  // by a swipe from .7 to .4 across, and once more by button.
  HeaderController::instance()->OnInfoBtn(int(MiniTutorial::MiniTutorialType::DeckEdit), {});
  walk.Wait(1);
  walk.Save("FirstPage");
  walk.Tap("NextPageBtn");
  walk.Wait(.5);
  walk.Drag({.7f, .5f}, {.4f, .5f});
  walk.Wait(.5);
  walk.Save("AfterSwipe");
  walk.Open("NextPageBtn", "LastPage");
  walk.Tap("HelpCloseBtn");
  walk.Wait(1);
}

const Chapter story("scenario", Begin::New, Story);
const Chapter effects("scenario-effects", Begin::New, Effects);
const Chapter faces("scenario-faces", Begin::New, Faces);
const Chapter help("help", Begin::New, Help);
}  // namespace
