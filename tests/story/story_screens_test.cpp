/*
 * Walks the story screens as a player would, tapping objects by name, and judges the outcome by
 * labels, open popups, the active scene and the diamond total. A test enters through the plain
 * scene or through an event, and has to wait for StoryScene before its first tap. The story
 * screens and AdvScene share one AdvInfo: tests read it to see what a tap started, and write to it
 * to imitate a return or a banner.
 */
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "app/time_info.h"
#include "events/event_utility.h"
#include "net/item_manager.h"
#include "net/table_manager.h"
#include "story/lists/hero_select.h"
#include "story/lists/team_select.h"
#include "story/old/story_controller.h"
#include "story/old/story_manager.h"
#include "story/popups/use_memory_pass.h"
#include "story/story_popups.h"
#include "story/story_scene.h"
#include "tools/event_area_visit.h"
#include "ui/pop_up_manager.h"

namespace {
class StoryScreens : public testing::Test {
 protected:
  // The width has to stay 1280, because Swipe divides by it.
  StoryScreens() { Screen::Open({1280, 720}, true); }

  static AdvInfo& HandOver() { return SceneInfoManager::GetSceneInfo<AdvInfo>(); }

  static int Diamonds() { return Utility::ItemManager::GetDaiamondNums().total(); }

  void Arrive() {
    visit.WaitForScene("StoryScene");
    visit.Wait(1);
  }

  void Enter() {
    AppSceneManager::ChangeScene("StoryScene");
    Arrive();
  }

  // The pause after each tap lets a name in the list stand for something the tap before it opened.
  // Taps that change the scene mostly go straight to visit.Tap, with a wait for the scene after
  // them.
  void Tap(std::initializer_list<const char*> names) {
    for (const char* name : names) {
      visit.Tap(name);
      visit.Wait(.8);
    }
  }

  void Back() {
    visit.Back();
    visit.Wait(.8);
  }

  // Plays the first episode of the list, and comes back. Returns what the scenario was started with.
  AdvInfo Read() {
    Tap({"EpisodeRow(Clone)"});
    visit.Tap("VoiceOffBtn");
    visit.WaitForScene("AdvScene");
    // A copy, because HandOver() gives a reference and the story scene may write to the same
    // object after the change. Going to BackScene then stands for the end of the scenario without
    // playing it.
    const AdvInfo started = HandOver();
    AppSceneManager::ChangeScene(started.BackScene);
    Arrive();
    return started;
  }

  std::string FirstEpisode() { return visit.Text("EpisodeRow(Clone)/Slide/Title"); }

  // By so many units to the right.
  void Swipe(float units) {
    // Drag takes fractions of the screen: -280 units go from .55 to .33125. More than 576 to the
    // right would end beyond the edge.
    visit.Drag({.55f, .5f}, {.55f + units / 1280, .5f});
    visit.Wait(.6);
  }

  Visit visit{Begin::Advanced};
};
}  // namespace

TEST_F(StoryScreens, AMainEpisodePaysOnceAndLeadsBackToItsList) {
  Enter();
  const int before = Diamonds();
  Tap({"NextBtn", "ChapterCard(Clone)", "Team0(Clone)"});
  const AdvInfo started = Read();
  // Part 2, chapter 0, episode 1: the notice test below spells out the same numbers for this
  // episode's title.
  EXPECT_EQ(started.ScenariFileName, "Main_2_0_1");
  EXPECT_FALSE(started.VoiceFlg);
  EXPECT_EQ(visit.Text("Detail/Present"), "ダイヤ×10");

  Back();  // closes the popup, not the list below it
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_EQ(FirstEpisode(), "火曜日の新人");
  // The second reading opens no popup and adds nothing, so the total stays at one reward of 10.
  Read();
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_EQ(Diamonds(), before + 10);

  Back();
  Back();
  // Still the part that NextBtn led to at the start, not the first one.
  EXPECT_EQ(visit.Text("Part/Num"), "2");
  EXPECT_TRUE(visit.Sees("ReturnBtn") && !visit.Sees("NextBtn") && visit.Sees("SideMenu"));
}

TEST_F(StoryScreens, ThePagesOfChaptersGoRoundAndAShortSwipeTurnsNone) {
  Enter();
  Tap({"ChapterCard(Clone)"});
  // This is the short swipe. Had it turned a page, the next one would merely have undone it;
  // instead that one goes back from the first card and round to chapter 3.
  Swipe(-280);
  Swipe(400);
  Tap({"Team0(Clone)"});
  EXPECT_EQ(*TeamSelect::selectChapter, 3);
  EXPECT_EQ(FirstEpisode(), "毎日が月曜日");
}

TEST_F(StoryScreens, HeroesStayOnTheirPagesAndAreFoundAgainAfterReading) {
  Enter();
  Tap({"HeroBtn"});
  Swipe(500);
  Swipe(-120);
  EXPECT_EQ(*HeroSelect::teamCount, 2);
  Tap({"Hero202"});
  EXPECT_EQ(Read().StoryID, 20201);
  Tap({"CloseBtn"});
  EXPECT_EQ(FirstEpisode(), "迷子のノヴァのお知らせ");
  Back();

  // Pages turn by swipe and by arrow alike. The episode of Hero402 is still locked, so its row
  // shows a condition where Hero202's started a scenario.
  Swipe(-200);
  Tap({"Heroes/Group/Right", "Hero402", "EpisodeRow(Clone)"});
  EXPECT_TRUE(visit.Text("Condition01(Clone)").starts_with("・綿貫 花音の信頼度RANKを"));
  Tap({"CloseBtn", "Group/Home"});
  visit.WaitForScene("MyRoomScene");

  // As if that episode had been played.
  *HeroSelect::readFlg = true;
  // Nothing here names the hero: the choice of Hero402 has to outlast the stay in MyRoomScene.
  HandOver().Type = AdvInfo::ScenarioType::Hero;
  Enter();
  EXPECT_EQ(FirstEpisode(), "観覧車まで、まっすぐ");
  Back();
  EXPECT_TRUE(visit.CanTap("Hero402") && visit.Sees("TeamName/Team4"));
}

TEST_F(StoryScreens, APassOpensAnEpisodeOfAPastEventWhoseListLeadsBackToTheEvent) {
  // Changes the loaded row in place, so the event counts as over from this moment.
  TableManager<DB::Event>::Get(3001)->open_end_date = TimeInfo::NowData();
  const int passes = UseMemoryPass::Held();
  EventUtility::ChangeEventStoryScene(3001);
  Arrive();
  EXPECT_FALSE(visit.Sees("SideMenu"));
  Tap({"List/View"});
  Ref<UseMemoryPass> popup = Find<UseMemoryPass>();
  // Two presses with no frame between them must cost one pass, which is why the handler is called
  // directly and not tapped.
  popup->OnOkBtn();
  popup->OnOkBtn();
  visit.Wait(2);
  EXPECT_EQ(visit.Text("Passes/Num"), std::to_string(passes - 1));

  // The pass has opened the episode, so the same tap now leads to the voice choice and no longer
  // to the popup.
  Tap({"List/View"});
  visit.Tap("VoiceOnBtn");
  EXPECT_EQ(HandOver().EventID, 3001);
  visit.WaitForScene("AdvScene");
  Enter();
  EXPECT_EQ(visit.Text("Detail/Present"), "ダイヤ×20");
  Tap({"CloseBtn"});
  EXPECT_EQ(FirstEpisode(), "招待状は四時半");

  Tap({"Group/Home"});
  visit.WaitForScene("MyRoomScene");
  EventUtility::ChangeEventStoryScene(3001);
  Arrive();
  // No pause as in Back(), since this leaves the scene: an event that opened the list gets the
  // player back on its own screen.
  visit.Back();
  visit.WaitFor("the event", {anyone, [] { return Scenes::Active() == "PrepareBattleScene"; }});
}

TEST_F(StoryScreens, OnlyTheEventThatOpenedTheListIsReturnedTo) {
  EventAreaVisit::EnterTop(visit);
  EventUtility::ChangeEventStoryScene(EventAreaVisit::kEvent);
  Arrive();
  visit.Back();
  visit.WaitForScene("EventAreaTopScene");

  // The same kind of list, now reached through the tab. The return to the event area must not be
  // left over from the first half.
  Enter();
  Tap({"EventBtn", "EventCard(Clone)"});
  Back();
  EXPECT_TRUE(visit.CanTap("EventCard(Clone)"));
}

TEST_F(StoryScreens, AnEventWithoutAScreenLeadsBackToTheEvents) {
  // With this kind there is no event screen to return to, so Back has to fall back to the tab with
  // the event cards.
  TableManager<DB::Event>::Get(3001)->kind = int(EventKind::Mission);
  EventUtility::ChangeEventStoryScene(3001);
  Arrive();
  Back();
  EXPECT_TRUE(visit.CanTap("EventCard(Clone)") && visit.CanTap("MainBtn"));
}

TEST_F(StoryScreens, AnEpisodeReadToItsEndComesBackWithItsReward) {
  Enter();
  Tap({"ChapterCard(Clone)", "Team0(Clone)"});
  const std::string episode = FirstEpisode();
  Tap({"EpisodeRow(Clone)", "VoiceOffBtn"});
  visit.WaitForScene("AdvScene");
  // The limit ends the loop after 400 seconds of pauses if the scenario never finishes.
  for (int taps = 0; taps < 2000 && Scenes::Active() == "AdvScene"; ++taps) {
    visit.Tap(Vec2{.5f, .5f});
    visit.Wait(.2);
  }
  Arrive();
  EXPECT_EQ(visit.Text("Detail/Present"), "ダイヤ×10");
  Tap({"CloseBtn"});
  EXPECT_EQ(FirstEpisode(), episode);
}

TEST_F(StoryScreens, AnEpisodeThatEndedAtTheTitleIsNotReportedRead) {
  Enter();
  const int before = Diamonds();
  Tap({"ChapterCard(Clone)", "Team0(Clone)", "EpisodeRow(Clone)", "VoiceOffBtn"});
  visit.WaitForScene("AdvScene");
  // Leaves AdvScene for somewhere other than its BackScene, so the episode must not count as read
  // when the story scene opens later.
  AppSceneManager::ChangeScene("TitleScene");
  visit.WaitForScene("TitleScene");
  visit.EnterRoom();
  Enter();
  EXPECT_EQ(Diamonds(), before);
  EXPECT_TRUE(visit.CanTap("ChapterCard(Clone)"));
}

TEST_F(StoryScreens, TheNoticeLeadsToItsEpisodeWithoutReportingItRead) {
  const int before = Diamonds();
  PopUpManager::OpenPopUp<StoryOpen>(PopUpManager::PopUpType::StoryOpen)->Initialize({"9", "200001"});
  visit.Wait(1);
  EXPECT_EQ(visit.Text("StoryOpen(Clone)/Story"), "第2部 0章 1話\n「火曜日の新人」\n他、1話開放");
  visit.Tap("ReadBtn");
  Arrive();
  EXPECT_EQ(FirstEpisode(), "火曜日の新人");
  // The list opened at an episode as it does after reading, but no scenario was played, so no
  // reward may come.
  EXPECT_EQ(Diamonds(), before);
}

TEST_F(StoryScreens, ABannersTabCanBeLeftAndAnUnknownKindIsAPlainStart) {
  HandOver().Type = AdvInfo::ScenarioType::Hero;
  // With this flag the type Hero opens the choice of heroes, not the episodes of one hero as in
  // the test above.
  HandOver().ShowTopFlag = true;
  HandOver().part = 9;
  Enter();
  EXPECT_TRUE(visit.CanTap("Hero201"));
  Tap({"MainBtn"});
  EXPECT_EQ(visit.Text("Part/Num"), "2");

  Back();
  visit.WaitForScene("MyRoomScene");
  // Not a kind the story scene returns to, so it must start with the chapters.
  HandOver().Type = AdvInfo::ScenarioType::Episode;
  Enter();
  EXPECT_TRUE(visit.CanTap("ChapterCard(Clone)"));
}

TEST_F(StoryScreens, ThePanelsWalkTheBuiltInStories) {
  Enter();
  Ref<Object> book = visit.See("Book");
  // Hides the usual screen, so that the old panels put in its place get the taps.
  book->SetActive(false);
  Copy(Templates::Get("Story/Old/Tabs"), book->Parent());
  visit.Wait(1);

  Tap({"Parts/Strip/View"});  // the second chapter
  EXPECT_TRUE(visit.Text("Condition/List").starts_with("2章は、1章のいずれかのチーム"));
  Tap({"Condition/CloseBtn", "ChapterBtn(Clone)", "Six", "Row(Clone)", "Play/CancelBtn"});
  EXPECT_FALSE(visit.Sees("Tabs(Clone)/Popup"));
  Tap({"PanelBackBtn", "PanelBackBtn", "HeroTab", "Slot1", "Row(Clone)"});
  EXPECT_TRUE(StoryManager::instance().GetHeroStoryInst(202)->IsAllReand(false));
  Tap({"PanelBackBtn", "MainTab"});

  // Marks the section read behind the panels' back. They have to notice it themselves, then show
  // the reward, the newly opened chapter and its opening scenario, in that order.
  StoryManager::instance().GetTeamChapter(0, 0, TeamType::ZOR)->GetSection(0)->SetIsRead(true);
  visit.Wait(1);
  EXPECT_EQ(visit.Text("Fin/Message"), "ダイヤX10");
  Tap({"Fin/CloseBtn"});
  EXPECT_EQ(visit.Text("Open/Message"), "第1章\n三人のためのショー");
  visit.Tap("Open/CloseBtn");
  visit.WaitForScene("AdvScene");
  EXPECT_EQ(HandOver().ScenariFileName, "Opening_02");
}
