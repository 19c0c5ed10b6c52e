// Scenarios: title cards, text, actors, the menu with its popups, every effect of the stage, the movie. And the help
// pages.
#include "home/shell/header_controller.h"
#include "scenario/mini_tutorial.h"
#include "tools/reader.h"
#include "walk.h"

namespace {
void Story(Walk& walk) {
  Reader reader(walk);
  reader.Open("Opening_01");
  walk.Wait(1);
  walk.Save("SpecialTitle");
  reader.ReadUntil("ぜんぶで千個。");
  walk.Save("FullScreenText");
  reader.ReadToEnd();

  reader.Open("Opening_02", AdvInfo::ScenarioType::Tutorial);
  reader.ReadUntil("声が三倍になる");
  walk.Open("StoryMenuBtn", "ThreeActors");
  walk.Look("Buttons/LogBtn", "Backlog");
  walk.Look("Buttons/OptionBtn", "Options");
  walk.Open("Buttons/HideBtn", "Hidden");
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
三行目。
四行目でおしまい。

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
  reader.ReadUntil("おしまい");
  walk.Save("FourLines");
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

void Help(Walk& walk) {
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
const Chapter help("help", Begin::New, Help);
}  // namespace
