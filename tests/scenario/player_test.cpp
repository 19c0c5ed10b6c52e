// Scenarios as a player reads them, against the local server.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "app/app_scene_manager.h"
#include "app/game_const.h"
#include "app/scenes.h"
#include "engine/core/log_watch.h"
#include "net/error_pop_up_manager.h"
#include "scenario/mini_tutorial.h"
#include "scenario/player/menu.h"
#include "tools/bad_line.h"
#include "tools/reader.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

using namespace AdvEngine;

namespace {
// In the commands that follow the actor goes by the name A, and its voice sheet is loaded before
// kVoice plays from it.
const std::string kComet = "<SETTING_LOAD_ACTOR,201,A>\n<SETTING_LOAD_VOICE,VO_ADV_201>\n<ACTOR_SET,A,1_A,1_A,None>\n";
const std::string kVoice = "<PLAY_VOICE,VO_ADV_201,VO_ADV_CMN_12,A>\n";
// The empty line at the end is part of the script: it closes the message, and one that is never
// closed is not read at all.
const std::string kMovie = "<SETTING_VIDEO,pv2,Sound_OnROM,BGM_Movie,Main>\n<PLAY_MOVIE>\n【】\nafter\n\n";

class Scenario : public testing::Test {
 protected:
  // Compares the whole text exactly, so a half-typed message can be waited for too.
  void WaitUntilShown(const std::string& text, double seconds = 5) {
    visit.WaitFor(text, {anyone, [&] { return reader.Shown() == text; }}, seconds);
  }

  static bool Plays(const char* sheet) {
    return AudioManager::GetPlayer(sheet)->GetStatus() == Sound::Player::Status::Playing;
  }

  void WaitForError() {
    visit.WaitFor("the error popup", {anyone, [] { return ErrorPopUpManager::IsOpenPopup(); }});
    visit.Wait(1);
  }

  // The button with these words.
  void Answer(const std::string& words) {
    // Calls the button's handler directly, without a pointer, so it would also reach a button that
    // something covers. The first label with exactly these words wins.
    for (Ref<Text> label : FindAll<Text>())
      if (label->text == words) return label->GetObject().GetAbove<Button>()->clicked();
    FAIL() << "no button says " << words;
  }

  // Must stay above reader, which is built from it: members are made in the order they stand in.
  Visit visit;
  Reader reader{visit};
};

// SCRIPTS=all reads the whole world, SCRIPTS=Hero those whose names begin so.
TEST_F(Scenario, TheScriptsOfTheWorldPlayToTheirEndWithoutAnError) {
  std::vector<std::string> names{"Opening_02", "Hero_702_1"};
  if (const char* chosen = std::getenv("SCRIPTS")) {
    names.clear();
    for (auto& file : std::filesystem::directory_iterator(Paths::Resources() + "/../demo/assets/adv_script"))
      if (std::string name = file.path().stem(); std::string(chosen) == "all" || name.starts_with(chosen))
        names.push_back(name);
  }
  for (const std::string& name : names) {
    // Counted anew for each script, so a failure names its script and the others are still read.
    const int errors = Log::ErrorCount();
    reader.Open(name);
    reader.ReadToEnd();
    EXPECT_EQ(Log::ErrorCount(), errors) << name;
  }
  EXPECT_FALSE(Plays("BGM_ADV"));
}

TEST_F(Scenario, TapsLeadThroughStopsAndRowsWithTheirCommands) {
  visit.Ask("my_profile/edit", {{"first_name", "はなこ"}});
  // The first message has two stops. The command in square brackets belongs to the first one and
  // runs when a tap releases it. Those in angle brackets before the second message are not run at
  // once either: CHANGE_ROW ties the change of face to the message's second row.
  reader.OpenText(
      kComet +
      "<SETTING_NAMEBASE,紗月,99>\n【紗月】\n『紗月』です\n[PAUSE]\n[ACTOR_CHANGE_MIEN,A,02]\nよろしく\n[PAUSE]\n\n" +
      "<CHANGE_ROW>\n<ACTOR_CHANGE_MIEN,A,04>\n【だれか】\n<color=#f00>一行目の文</color>\n二行目\n\n");
  visit.Wait(3);
  // The name in 『』 gives way to the player's, and the line break ahead of the stop is already out.
  EXPECT_EQ(reader.Shown(), "はなこです\n");
  EXPECT_EQ(visit.Text("Sender/Name"), "はなこ");
  EXPECT_FALSE(visit.Sees("Face/Lol"));
  reader.Tap();
  visit.Wait(1);
  EXPECT_TRUE(visit.Sees("Face/Lol"));

  reader.Panel()->OnClickDisplay();
  Loop::Step(1 / 60.0);
  EXPECT_EQ(visit.Text("Sender/Name"), "だれか") << "in the next frame";
  WaitUntilShown("一行目の文");
  EXPECT_FALSE(visit.Sees("Face/Sad"));
  WaitUntilShown("一行目の文\n二");
  EXPECT_TRUE(visit.Sees("Face/Sad"));
}

TEST_F(Scenario, LipsMoveWithAVoiceWhichAutoModeLetsEndAndTheBacklogRepeats) {
  reader.OpenText(kComet + "【】\n一\n[PAUSE]\n一\n[PAUSE]\n\n" + kVoice + "【】\n二\n\n【】\n三\n\n");
  visit.Tap("StoryMenuBtn");
  visit.Tap("Buttons/AutoBtn");
  // Auto mode first passes the two stops of a message without voice by itself. The mouth comes
  // only with the voice of the second message.
  visit.WaitToSee("Usually/Mouth", 8);
  visit.WaitFor("the voice's end", {anyone, [] { return !Plays("VO_ADV_201"); }});
  visit.Wait(.8);
  EXPECT_EQ(reader.Shown(), "二");
  EXPECT_FALSE(visit.Sees("Usually/Mouth"));
  WaitUntilShown("三");
  reader.Tap();  // only ends auto mode
  visit.Wait(3);
  // This is the last message: had the tap counted as reading on, the scenario would have ended.
  EXPECT_EQ(reader.Shown(), "三");

  // Opened twice, since the list must not grow with each opening. Three messages give three
  // entries, and the one with two stops counts once.
  for (int opening = 0; opening < 2; ++opening) {
    visit.Tap("Buttons/LogBtn");
    visit.Tap("VoiceBtn");
    visit.Wait(.2);
    EXPECT_TRUE(Plays("VO_ADV_201"));
    EXPECT_EQ(visit.See("AdvLog(Clone)/List/View/Content")->ChildCount(), 3);
    visit.Back();
    visit.Wait(1);
  }
  visit.Tap("Buttons/HideBtn");
  reader.Tap();  // only brings the window back
  visit.Wait(1);
  EXPECT_FALSE(Find<Menu>()->IsHide);
  EXPECT_EQ(reader.Shown(), "三");
  visit.Tap("Buttons/SkipBtn");
  visit.Tap("OkBtn");
  visit.WaitForScene("MenuTopScene");
}

TEST_F(Scenario, NoCommandHoldsThePlayerUpWhateverItsWords) {
  std::string script =
      kComet + "<SETTING_LOAD_BG_IMAGE,Nowhere>\n<SETTING_VIDEO,../../x,No,No>\n<SETTING_VIDEO,none,No,No>\n";
  // Leans on the order of COMMAND: what lies from SETTING_LOAD_ACTOR to SETTING_END is left out,
  // and so is SCENARIO_END, which would end the script early. Each of the others is written six
  // times: without words, with an unknown actor, and with numbers, paths and places that make no
  // sense.
  for (COMMAND command : AllOf<COMMAND>())
    for (const char* words :
         {"", ",nobody,1,2,3", ",A,-1,View,View,nan,x", ",A,../..,-3,Out", ",ACTORS,1e30", ",OFF,1,1"})
      if ((command != COMMAND::SCENARIO_END && command < COMMAND::SETTING_LOAD_ACTOR) || command > COMMAND::SETTING_END)
        script += "<" + std::string(ToText(command)) + words + ">\n";
  reader.OpenText(script + "<WINDOW_CANVAS>\n【】\nthe end\n\n");
  reader.ReadUntil("the end");
  visit.Tap("StoryMenuBtn");
  visit.Tap("Buttons/LogBtn");  // it is back after the full-screen text
  visit.Wait(1);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1);
}

TEST_F(Scenario, AMoviePausesForTheQuestionAndASkipEndsItsSound) {
  // The second PLAY_MOVIE has no SETTING_VIDEO of its own; the message behind it must come all the
  // same.
  reader.OpenText(kMovie + "<PLAY_MOVIE>\n【】\nonly once\n\n");
  visit.Wait(1);
  visit.Tap("MovieBtn");
  visit.Wait(1);
  EXPECT_FALSE(Find<VideoPlayer>()->Playing());
  // Back takes the question away without skipping, and picture and sound go on.
  visit.Back();
  visit.Wait(1);
  EXPECT_TRUE(Find<VideoPlayer>()->Playing());
  EXPECT_TRUE(Plays("Sound_OnROM"));
  visit.Tap("MovieBtn");
  visit.Tap("OkBtn");
  WaitUntilShown("after");
  visit.Wait(2);
  EXPECT_FALSE(Plays("Sound_OnROM"));
  reader.ReadUntil("only once");
}

TEST_F(Scenario, ABrokenMovieIsOver) {
  // pv2 is the name in kMovie, so the player meets this file in place of a movie. Its failure has
  // to count as the movie's end, or the script would never get to its message.
  WriteFile(Paths::Cache() + "/pv2.mp4", "no movie");
  reader.OpenText(kMovie);
  WaitUntilShown("after");
  EXPECT_FALSE(visit.Sees("Movie"));
}

TEST_F(Scenario, WhatCannotBeFetchedIsOfferedAgain) {
  const std::string actor = "as//main_assets/Android/1.0.0/images/adv/actordatas/adv_chara702/adv_chara702";
  // Without `times` the script fails once, while the actor fails a hundred times. So the first
  // リトライ brings the script, the second tries the actor in vain, and もどる gives up.
  visit.Post("demo/fail", {{"path", "adv_script/crypt/Hero_702_1.txt"}, {"status", "500"}});
  visit.Post("demo/fail", {{"path", actor}, {"status", "500"}, {"times", "100"}});
  AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.ScenariFileName = "Hero_702_1";
  info.Type = AdvInfo::ScenarioType::Hero;
  info.BackScene = "MenuTopScene";
  AppSceneManager::ChangeScene<AdvScene>();
  for (const char* words : {"リトライ", "リトライ", "もどる"}) {
    WaitForError();
    Answer(words);
    visit.Wait(.5);
  }
  visit.WaitForScene("MenuTopScene");
  EXPECT_EQ(info.Type, AdvInfo::ScenarioType::None) << "it would be reported as read";

  visit.Post("demo/fail", {{"path", actor}});  // no more
  reader.Open("Hero_702_1");
  // The scene is left first, so that AdvScene starts anew and has to open the script with the
  // other key.
  AppSceneManager::ChangeScene<MenuTopScene>();
  visit.WaitForScene("MenuTopScene");
  Config::Set("script_key", "0000000000000000");
  AppSceneManager::ChangeScene<AdvScene>();
  WaitForError();
  Answer("タイトルへ");
  visit.WaitForScene("TitleScene");
}

TEST_F(Scenario, AStoryWhoseVoicesCannotBeHadCanBeReadInSilence) {
  BadLine::WithholdBundle(visit, "sound/vo_adv_702.acb");
  AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.ScenariFileName = "Hero_702_1";
  info.BackScene = "MenuTopScene";
  AppSceneManager::ChangeScene<AdvScene>();
  // The bundle stays withheld, so trying again fails once more, and only then is reading without
  // voices chosen.
  for (const char* words : {"リトライ", "このまま読む"}) {
    WaitForError();
    Answer(words);
    visit.Wait(.5);
  }
  visit.WaitForScene("AdvScene");
  reader.ReadToEnd();
}

TEST_F(Scenario, TheVolumeWindowMovesTheScenariosVolumesOnly) {
  reader.OpenText("【】\n一\n\n");
  Find<AdvRootPanel>()->m_menu = true;
  visit.Wait(.1);
  // Set on the slider itself, without a drag. Volume and label have to follow, while the music
  // keeps its 0.50.
  visit.See("SliderSE")->Get<Slider>()->value = .25f;
  visit.Wait(.1);
  EXPECT_EQ(*Common::Global::m_SEVolume, .25f);
  EXPECT_EQ(visit.Text("SEVol"), "0.25");
  EXPECT_EQ(visit.Text("BGMVol"), "0.50");
}

// A panel on the bare stage, as one that talks over other screens is.
class Guide : public AdvPanelBase {
 public:
  FIELDS()
  using AdvPanelBase::ClearCast;

  void Start(const std::string& script) {
    tutorialMode = true;
    m_scenario = script;
    Initialize();
  }

  bool OtherCommand(bool isLoop, const ScenarioCommand& cmd) override {
    // The end of a script is only counted. Handing isLoop back unchanged leaves the panel's
    // reading as it is.
    if (cmd.m_commond == COMMAND::TUTORIAL_NEXT_SCENARIO) ++ends;
    return isLoop;
  }

  void AdvButtonListener(const std::string& btnName) override { pressed = btnName; }

  // Does nothing, so that the panel outlives its first script and can play the second.
  void DeleteObj() override {}

  int ends = 0;
  std::string pressed;
};
REGISTER(Guide, AdvPanelBase)

TEST_F(Scenario, APanelWithoutMenuPlaysScriptAfterScriptWhileTheGameStandsStill) {
  const int errors = Log::ErrorCount();
  Ref<Guide> guide = Copy(Templates::Read(R"(<object><Rect/><Canvas order="15"/><CanvasScaler/>
    <use template="Adv/Stage" name="Panel"><Guide style="stage"/><object name="Relay"><AdvButtonListener/></object></use>
  </object>)",
                                          "Cover"))
                         ->GetBelow<Guide>();
  Clock::scale = 0;
  for (int round = 1; round <= 2; ++round) {
    // Takes the first round's actors away: there must be two on the floor in each round, not four
    // in the second.
    guide->ClearCast();
    guide->Start("MiniADV_01_05");
    visit.WaitFor("the guide", {anyone, [&] { return visit.Sees("Adv_Chara103") && guide->IsAnalys(); }});
    EXPECT_EQ(guide->Child("Floor/Actors")->ChildCount(), 2);
    // Fifty taps with .2 s after each end the loop after ten seconds even if the script never
    // does.
    for (int taps = 0; taps < 50 && guide->ends < round; ++taps) {
      guide->MessageSkip();
      visit.Wait(.2);
    }
    EXPECT_EQ(guide->ends, round);
  }
  guide->Get<AdvEngine::AdvButtonListener>("Relay")->OnClick();
  EXPECT_EQ(guide->pressed, "Relay");
  EXPECT_EQ(Scenes::Active(), "MyRoomScene");
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST(Help, ShowsOnceAndEndsOnItsLastPage) {
  Visit visit;
  using Type = MiniTutorial::MiniTutorialType;
  int closed = 0;
  Prefs().Remove("MiniTutorialMission");
  EXPECT_TRUE(MiniTutorial::OpenOnce("Mission", Type::Mission, {anyone, [&] { ++closed; }}));
  visit.Wait(1);
  // In units of a screen 1280 wide: 100 are about 8 % of it and too few to turn the page, 200 are
  // about 16 % and enough. This help has two pages, so one turn leads to its last.
  const auto swipeLeft = [&](float units) {
    visit.Drag({.6f, .5f}, {.6f - units / 1280, .5f});
    visit.Wait(.5);
  };
  swipeLeft(100);
  EXPECT_FALSE(visit.Sees("HelpCloseBtn") || visit.Sees("PrevPageBtn"));
  swipeLeft(200);
  EXPECT_FALSE(visit.Sees("NextPageBtn"));
  visit.Tap("HelpCloseBtn");
  visit.Wait(1);
  EXPECT_EQ(closed, 1);
  EXPECT_FALSE(MiniTutorial::OpenOnce("Mission", Type::Mission));

  const int errors = Log::ErrorCount();
  for (Type type : AllOf<Type>()) {
    if (type == Type::None) continue;
    PopUpManager::OpenPopUp<MiniTutorial>(PopUpManager::PopUpType::MiniTutorial)->Initialize(type);
    visit.Wait(1);
    for (Ref<Object> page : visit.See("MiniTutorial(Clone)/View/Content")->Children())
      EXPECT_TRUE(page->Active() && page->Get<Image>()->picture) << page->name;
    visit.Back();
    visit.Wait(1);
    EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  }
  EXPECT_EQ(Log::ErrorCount(), errors);
}
}  // namespace
