// The pages of a battle event, against the local server.
#include <gtest/gtest.h>
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "engine/core/log_watch.h"
#include "events/battle/event_info.h"
#include "events/battle/event_ranking_list_ui.h"
#include "events/battle/event_ranking_ui.h"
#include "events/battle/event_reward_lists.h"
#include "net/api_manager.h"
#include "net/local_rows.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "tools/event_battle_visit.h"
#include "tools/reader.h"
#include "tools/visit.h"
#include "ui/recycle_grid_layout_group.h"

namespace {
using namespace EventBattleVisit;

class EventBattle : public testing::Test {
 protected:
  // The wait lets the page settle before the test looks at it or taps again.
  void Do(const std::string& button) {
    player.Tap(button);
    player.Wait(.8);
  }

  // The top, for a player whose standing the server tells like this.
  void EnterAs(int rank, int state = 1) {
    // The reply is replaced while the rewards page is open, so the faked standing is what the top
    // shows after Back.
    Enter(player);
    Do("RewardsBtn");
    FakeReply(player, "event_battle/get",
              R"({"event_user_rank":{"s":5,"r":)" + std::to_string(rank) + R"(},"event_state":)" +
                  std::to_string(state) + "}");
    player.Back();
    WaitForTop(player);
  }

  Ref<ScrollView> RankingList() { return player.See("Ranking/List")->Get<ScrollView>(); }

  // This counts the rows of the list and not the objects that show them, since cells are used
  // again while scrolling.
  int RowsOfPage() { return RankingList()->content->Get<RecycleGridLayoutGroup>()->listItemCount(); }

  Visit player;
};

TEST(EventBattlePoints, ABossPaysTheAnnouncedBonusAndAShowBringsTicketsAlone) {
  constexpr int Boss = 441001, ItsPoints = 200, Show = 331001, ItsHero = 401;
  Visit player(Begin::Advanced);
  auto& stages = StageDataManager::instance();
  // The hero is found in the middle of card_id: 130401002 / 1000 is 130401, and % 1000 leaves 401.
  // The card has to be in the deck before the battles start.
  const auto* card = OwnRow<DB::UserCard>([](auto& own) { return own.card_id / 1000 % 1000 == ItsHero; });
  player.Ask("deck/update_card", {{"no", "1"}, {"user_card_id_csv", std::to_string(card->id) + ",0,0,0,0"}});
  const std::string event = std::to_string(TeaParty);
  player.Ask("event_battle/encount_raid", {{"event_id", event}, {"quest_id", std::to_string(Boss)}});
  for (const int quest : {Show, Boss}) {
    player.Ask("battle/start", {{"quest_id", std::to_string(quest)}, {"no", "1"}});
    player.Ask("event_battle/result", {{"event_id", event}, {"challenge", R"({"usc":1,"ndf":1})"}});
  }
  Enter(player);
  const int bonus = int(stages.GetEventSpecialEffect(TeaParty));
  // The bonus is in per cent, and the + 99 rounds it up: 120 gives (24000 + 99) / 100 = 240, so
  // 440 points are paid. The show was played as well, yet it adds nothing to the sum.
  const int paid = ItsPoints + (ItsPoints * bonus + 99) / 100;
  EXPECT_GT(bonus, 100);  // more than the one card of the deck brings
  EXPECT_EQ(stages.GetEventPoint(TeaParty), paid);

  // Skipping the show is another way to its rewards, and it must leave the points where they were
  // too.
  Find<PrepareBattleScene>()->OnToSelectDeckBtnClicked(Show, TeaParty);
  player.Wait(1.2);
  Find<StageSelectPopupPanel>(WithHidden)->OpenSkipConfirmationPopup(*stages.GetQuest(Show), TeaParty, 0);
  player.Wait(.5);
  player.Tap("Skip/OkBtn");
  player.WaitToSee("Frm");
  EXPECT_EQ(stages.GetEventPoint(TeaParty), paid);
}

TEST_F(EventBattle, TheTopTellsTheStandingAndTheNextReward) {
  Enter(player);
  EXPECT_EQ(player.Text("Standing/Rank/Num"), "-");
  EXPECT_EQ(player.Text("Next/Num"), "60");
  EXPECT_EQ(player.Text("StoryBtn/Badge/TwoDigitsText"), "1");

  // The points arrive while the top is open; going to the rewards and back makes it show the new
  // standing.
  Earn(player, 60);
  Do("RewardsBtn");
  player.Back();
  WaitForTop(player);
  EXPECT_EQ(player.Text("Standing/Rank/Num"), "17");
  EXPECT_EQ(player.Text("Next/Num"), "120");
  EXPECT_EQ(player.Text("Next/Name"), "ひとくち分のなぞ");

  Do("RewardsBtn");  // exactly its points reach a step
  EXPECT_TRUE(player.Sees("0/GetFrm/Cmn_GetStamp01"));
  EXPECT_FALSE(player.Sees("1/GetFrm/Cmn_GetStamp01"));

  // A next reward of type 100 must make its line disappear. The hundred rows from 9000 to 9099
  // alone take the unread stories to three digits, which needs the wider badge.
  TableManager<DB::EventBattlePointReward>::Get(300102)->reward_type = 100;
  for (int id = 9000; id < 9100; ++id) {
    DB::UserStoryEvent unread;
    unread.id = id;
    unread.user_id = APIManager::UserId();
    unread.event_id = TeaParty;
    unread.status = 1;
    LocalRows::Add(unread);
  }
  player.Back();
  WaitForTop(player);
  EXPECT_FALSE(player.Sees("Standing/Next"));
  EXPECT_TRUE(player.Sees("StoryBtn/Badge/ThreeDigitsText"));
}

TEST_F(EventBattle, ItsOpeningIsNoLongerCountedOnceItWasRead) {
  Prefs().Remove("MiniTutorialBattleEventScene");  // the help comes first, and then the report
  player.Tap("Group/Battle");
  player.WaitForScene("PrepareBattleScene");
  player.Tap("Event/Btn");
  player.WaitForScene("AdvScene");
  Reader(player).ReadToEnd("PrepareBattleScene");
  player.Wait(2);
  player.Back();
  WaitForTop(player);
  EXPECT_FALSE(player.Sees("StoryBtn/Badge"));
}

TEST_F(EventBattle, ItsButtonsWorkAgainAfterEachPopup) {
  Enter(player);
  for (const char* button : {"Room/MissionBtn", "Room/HelpBtn"}) {
    Do(button);
    EXPECT_EQ(Scenes::Active(), "PrepareBattleScene");  // beginner's missions come first
    // The page under an open popup must take no taps. The last tap of the test shows that closing
    // both has given the buttons back.
    EXPECT_FALSE(player.CanTap("Shows/Btn"));
    player.Back();
    player.Wait(1);
  }
  Do("Shows/Btn");
  EXPECT_EQ(Find<PrepareBattleScene>()->status, PrepareBattleScene::Status::STAGE_SELECT);
}

TEST_F(EventBattle, ItLeadsToItsMissionsAndStories) {
  Enter(player);
  Do("RewardsBtn");
  TableManager<DB::UserMission>::Clear();  // no beginner's mission is open any more
  player.Back();
  WaitForTop(player);
  player.Tap("Room/MissionBtn");
  player.WaitForScene("MissionScene");
  Enter(player);
  player.Tap("Room/StoryBtn");
  player.WaitForScene("StoryScene");
}

TEST_F(EventBattle, BeforeItBeginsItsDoorIsShut) {
  ComeBackAt(player, TableManager<DB::Event>::Get(TeaParty)->open_start_date - TimeSpan::OfSeconds(3600));
  player.Tap("Group/Battle");
  player.WaitForScene("PrepareBattleScene");
  EXPECT_TRUE(player.Sees("Event/Btn/Stage/Closed"));
}

TEST_F(EventBattle, ItGoesThroughItsPhasesAndPlaysItsEpilogueOnce) {
  // A copy keeps the dates usable even if coming back replaces the rows of the table.
  const DB::Event event = *TableManager<DB::Event>::Get(TeaParty);
  const TimeSpan hour = TimeSpan::OfSeconds(3600);
  Earn(player, 2000);
  ComeBackAt(player, event.aggregate_start_date + hour);
  Enter(player);
  EXPECT_TRUE(player.Sees("Standing/Rank/Counting"));
  EXPECT_FALSE(player.Sees("Room/Shows"));
  // While the points are being counted the ranking stays shut: RankingBtn and RankingTab must do
  // nothing, and the taps after them must still work.
  Do("RankingBtn");
  Do("RewardsBtn");  // the dead button has locked nothing
  Do("RankingTab");
  EXPECT_TRUE(player.Sees("PointRewards"));
  Do("BracketTab");
  EXPECT_TRUE(player.Sees("Label/AggregatingText"));
  EXPECT_FALSE(player.Sees("Label/BorderText"));

  // The four stories before the epilogue are marked as read, so that entering leads to 300105.
  for (const char* story : {"300101", "300102", "300103", "300104"})
    player.Ask("story/read_story", {{"type", "3"}, {"story_id", story}});
  ComeBackAt(player, event.confirm_start_date + hour);
  player.Tap("Group/Battle");
  player.Tap("Event/Btn");
  player.WaitForScene("AdvScene");
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<AdvInfo>().StoryID, 300105);
  Reader(player).ReadToEnd("PrepareBattleScene");
  // The wait leaves time for the report, and for the epilogue to start again if the report had not
  // counted.
  player.Wait(3);
  EXPECT_EQ(Scenes::Active(), "PrepareBattleScene");
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<AdvInfo>().StoryID, 0);  // reported as read
  EXPECT_EQ(player.Text("Standing/Rank/Num"), "15");
  EXPECT_TRUE(player.Sees("Room/Ended"));
}

TEST_F(EventBattle, WithoutAPhaseOrAStoryItShowsItsClosedView) {
  // Errors are counted before entering, so whatever the missing phase and stories might log on the
  // way in shows up at the end.
  const auto errors = Log::ErrorCount();
  TableManager<DB::StoryEventTop>::Clear();
  EnterAs(3, int(EventBattleFlow::EVENT_DATE_STATUS_INVALID));
  EXPECT_TRUE(player.Sees("Room/Ended"));
  EXPECT_FALSE(player.Sees("Tickets/Icon"));
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(EventBattle, TheRankingTurnsItsPagesAndCentresThePlayer) {
  EnterAs(75);
  // Rows are counted from 0, so row 2 holds rank 3 and row 3 rank 4.
  FakeRanking(player, 1, 30, 80);
  Do("RankingBtn");
  EXPECT_FALSE(player.Sees("BeforeBtn/On"));
  EXPECT_TRUE(player.Sees("2/Rank3"));
  EXPECT_EQ(player.Text("3/RankOther/RankText"), "4");
  EXPECT_EQ(player.Text("Content/0/Name"), "プロフィール無し");

  // Pages hold 30 ranks, so rank 75 lies on the page that begins at (75 - 1) / 30 * 30 + 1 = 61.
  // Of it 20 rows exist, 61 to 80, and no page follows. The player's row is 75 - 61 = 14, which
  // must stand in the middle of the view.
  FakeRanking(player, 61, 80, 80);
  Do("SelfTab");
  EXPECT_EQ(player.Text("Page/Text"), "61位～");
  EXPECT_EQ(RowsOfPage(), 20);
  EXPECT_FALSE(player.Sees("AfterBtn/On"));
  const auto middle = [](Ref<Object> o) {
    return (o->Get<Rect>()->Corners()[0].y + o->Get<Rect>()->Corners()[1].y) / 2;
  };
  EXPECT_NEAR(middle(player.See("Content/14")), middle(player.See("Ranking/List/View")), .02);

  FakeRanking(player, 31, 60, 80);
  Do("BeforeBtn");
  Do("AfterBtn");  // from the cache: the real server knows nobody there
  EXPECT_EQ(player.Text("0/RankOther/RankText"), "61");
}

TEST_F(EventBattle, TiedPlayersKeepTheirRowsAndAPlayerWithoutRankGetsTheFirstPage) {
  Enter(player);
  // Two players share rank 1 and the next has rank 3. A row must follow its place in the list;
  // placed by rank, the two would fall on one row.
  FakeReply(player, "event_battle/get_ranking",
            R"({"list":[{"u":"7","r":1,"s":9},{"u":"8","r":1,"s":9},{"u":"9","r":3,"s":4}],"max":3})");
  Do("RankingBtn");
  Do("SelfTab");
  EXPECT_EQ(RowsOfPage(), 3);
  EXPECT_TRUE(player.Sees("0/Rank1"));
  EXPECT_TRUE(player.Sees("1/Rank1"));
  EXPECT_TRUE(player.Sees("2/Rank3"));
}

TEST_F(EventBattle, AnEmptyPageLeadsBackToTheLastOneWithPlayers) {
  EnterAs(75);
  FakeRanking(player, 1, 30, 80);
  Do("RankingBtn");
  // These are 10 players on a page with room for 30. SelfTab then wants rank 75, on the page from
  // 61, which is empty, so the list has to fall back to the rows from 31 and close the way
  // forward.
  FakeRanking(player, 31, 40, 80);
  Do("AfterBtn");
  Do("SelfTab");  // the real server has nobody from 41 on
  player.Wait(1);
  EXPECT_EQ(player.Text("Page/Text"), "31位～");
  EXPECT_EQ(RowsOfPage(), 10);
  EXPECT_FALSE(player.Sees("AfterBtn/On"));
}

TEST_F(EventBattle, AThousandRowsScrollWithoutANewCell) {
  Enter(player);
  // The limit must be raised before the list opens, so that the thousand rows arrive as one page.
  Find<EventRankingListUI>(WithHidden)->MAX_NUM_PER_PAGE = 1000;
  FakeRanking(player, 1, 1000, 1000);
  Do("RankingBtn");
  const auto cells = FindAll<EventRankingUI>(WithHidden);
  // 1 is the top of the list and 0 its end, so 77 small steps run through nearly the whole of it.
  // A cell found afterwards must be among those from before, or scrolling has made a new one.
  for (float at = 1; at > 0; at -= .013f) {
    RankingList()->SetPosition({0, at});
    player.Wait(.04);
  }
  EXPECT_TRUE(player.Sees("Content/985"));
  for (auto cell : FindAll<EventRankingUI>(WithHidden)) EXPECT_EQ(std::ranges::count(cells, cell), 1);
}

TEST_F(EventBattle, FollowingSomebodyOfTheRankingClosesTheProfile) {
  Enter(player);
  Do("RankingBtn");
  // With markup off, a tag in a player's name is shown as typed.
  EXPECT_FALSE(player.See("Content/0/Name")->Get<Text>()->markup);
  Do("0/DetailBtn");
  Do("Follow/On");
  player.Wait(1);
  EXPECT_TRUE(player.CanTap("SelfTab"));
}

TEST_F(EventBattle, ABracketShowsItsOwnBorderOrTheLastOne) {
  TableManager<DB::EventRankingReward>::Get(2)->reward_type = 5;
  TableManager<DB::EventRankingReward>::Get(2)->reward_id = 130402002;
  Enter(player);
  Do("RewardsBtn");
  // A border is matched to the last place of a bracket: 10:500 goes to places 4 to 10. No bracket
  // ends on 50, and those without a border of their own take the last one, 70. The empty entry is
  // passed over.
  FakeReply(player, "event_battle/get_border", R"({"border_list":"1:900,,10:500,50:70"})");
  Do("BracketTab");
  std::vector<std::string> shown;
  for (auto bracket : FindAll<EventRankingRewardUI>())
    shown.push_back(bracket->Get<Text>("Label/RankText")->text + " " + bracket->Get<Text>("Label/BorderText")->text);
  EXPECT_EQ(shown, (std::vector<std::string>{"1位 900pt", "2位 ～ 3位 70pt", "4位 ～ 10位 500pt", "11位 ～ 100位 70pt",
                                             "101位 ～ 9999位 70pt"}));
  EXPECT_TRUE(player.Text("Name/Card/HeroNameText").ends_with("×5"));

  // Leaving the tab and returning must not add a second set of rewards to the first.
  Do("PointTab");
  Do("BracketTab");
  EXPECT_EQ(FindAll<EventRankingRewardItemUI>().size(), 13u);
}

TEST(EventBanner, OnlyABannersPlainNameGoesIntoItsPath) {
  DB::Event event;
  // BnrM3001 goes into the path with _03.png behind it. Other falls back to BnrM2001, and so does
  // ../BnrM1, which would otherwise lead out of the banner folder.
  for (auto [image, file] : {std::pair{"BnrM3001", "BnrM3001_03.png"},
                             {"", "BnrM2001_03.png"},
                             {"Other", "BnrM2001_03.png"},
                             {"../BnrM1", "BnrM2001_03.png"}}) {
    event.image_id = image;
    EXPECT_EQ(EventInfo::BannerPath(event, true), std::string("Assets/AssetBundle/Images/Banner/M/") + file);
  }
}
}  // namespace
