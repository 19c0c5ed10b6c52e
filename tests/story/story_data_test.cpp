/*
 * Checks how rows of the story tables become parts, chapters, team storylines and event stories,
 * with their locks, badges and order, and what lists and popups show of them. Most tests write
 * their rows first and then let a StoryScene build its data, because the result is taken from the
 * tables at that call. Popups and lists are copied from templates and filled directly, without
 * visiting a scene. The built-in storylines at the end come from the shared StoryManager instead,
 * so sections marked as read there change state outside the fixture.
 */
#include <gtest/gtest.h>

#include "story/lists/list_parts.h"
#include "story/lists/main_episode_select.h"
#include "story/old/story_manager.h"
#include "story/story_popups.h"
#include "story/story_scene.h"
#include "support/rows.h"

namespace {
class StoryRules : public RowsTest {
 protected:
  // Status 0: the player has no row for it.
  static void Episode(int id, int part, int chapter, const char* teams, int status, double opensIn = -kDay) {
    // The time is an offset in seconds from now; by default the episode opened a day ago.
    Has("story_main", fmt::format(R"({{"id":{},"part":{},"chapter":{},"team_id_csv":"{}","open_at":"{}"}})", id, part,
                                  chapter, teams, In(opensIn)));
    // The team doubles as the id of its row, so it has to be a single number here; a list such as
    // 2,3 would not be valid JSON.
    Has("story_main_team", fmt::format(R"({{"id":{0},"team_id_csv":"{0}"}})", teams));
    if (status)
      Has("user_story_main", fmt::format(R"({{"id":{0},"user_id":3,"story_main_id":{0},"status":{1}}})", id, status));
  }

  static Ref<Object> Popup(const std::string& name) { return Copy(Templates::Get("Prefabs/Popup/" + name)); }

  StoryScene scene;
};
}  // namespace

TEST_F(StoryRules, AChapterIsLockedByALockedEpisodeOfTheOneBeforeAlsoAcrossParts) {
  Episode(1, 1, 0, "2", 0);
  Episode(2, 1, 1, "3", 1);
  Episode(3, 1, 1, "2", 1);
  Episode(4, 1, 1, "3", 1);
  Episode(5, 1, 2, "2", 0);
  Episode(6, 2, 2, "2", 2);
  // Opens tomorrow, so part 3 must not appear although the player has a row for it.
  Episode(7, 3, 0, "2", 1, kDay);
  Has("user_story_main", R"({"id":99,"user_id":4,"story_main_id":5,"status":1})");  // a friend's
  // There is no part 7, so the scene has to fall back to the last one that is open, part 2.
  // maxPartNo counts from 0 and is therefore 1.
  scene.currentPartNo = 7;

  EXPECT_EQ(scene.CreateMasterMainStoryData().partID, 2);
  EXPECT_EQ(scene.maxPartNo, 1);
  const auto& chapters = scene.storyList.at(0).chapterList;
  EXPECT_FALSE(chapters.at(1).isLock);
  EXPECT_FALSE(chapters.at(2).isLock);
  EXPECT_FALSE(scene.storyList.at(0).isLock);
  // Episode 5 in the last chapter of part 1 has no row of this player, and that locks part 2.
  // Counting the friend's row would open it.
  EXPECT_TRUE(scene.storyList.at(1).isLock);
  // Status 1 counts as new: episodes 2, 3 and 4 make three for the chapter, and 2 and 4 make two
  // for team 3.
  EXPECT_EQ(chapters[1].badgeNum, 3);
  EXPECT_EQ(chapters[1].teamList.at(0).teamID, "3");
  EXPECT_EQ(chapters[1].teamList.at(0).badgeNum, 2);
  EXPECT_TRUE(scene.mainNewIconFlg);
}

TEST_F(StoryRules, AnEventHeldAgainHasOneStoryAndTheLatestComesFirst) {
  scene.CreateMasterEventStoryData();
  EXPECT_TRUE(scene.noEventFlg);

  Has("event", R"({"id":10,"kind":1})", R"({"id":20,"kind":2})");
  // Events 10 and 11 share the origin 10 and become one story under the later id. Origin 30 has no
  // episodes and is left out.
  Has("story_event_top", R"({"id":1,"event_id":10,"origin_id":10})", R"({"id":2,"event_id":11,"origin_id":10})",
      R"({"id":3,"event_id":30,"origin_id":30})", R"({"id":4,"event_id":20,"origin_id":20})");
  Has("story_event", R"({"id":101,"event_id":10})", R"({"id":201,"event_id":20})");
  Has("event_battle_point_reward", R"({"id":1,"event_id":10,"reward_id":101,"total_point":500})",
      R"({"id":2,"event_id":20,"reward_id":201,"total_point":9})");

  const auto events = scene.CreateMasterEventStoryData().EventDataList;
  EXPECT_FALSE(scene.noEventFlg);
  ASSERT_EQ(events.size(), 2u);
  // Event 20 is of kind 2, so its 9 in the table of battle points is not used.
  EXPECT_EQ(events[0].SectionList.at(0).openPoint, 0);
  EXPECT_EQ(events[1].EventID, 11);
  // The points were entered for event 10 and still apply when the story is shown as event 11.
  EXPECT_EQ(events[1].SectionList.at(0).openPoint, 500);
}

TEST_F(StoryRules, AnEventEpisodeTellsWhatOpensIt) {
  // Type 3 is the epilogue: for kind 9 the origin 9008 adds a date until the event has ended,
  // while another origin asks for a mission. Type 1 names points or items by the kind, and a kind
  // without wording gets a general notice.
  const struct {
    int episodeType, kind;
    std::uint32_t origin;
    bool ended;
    const char* text;
  } cases[] = {
      {3, 9, 9008, false, "・Tのエピローグを除く全てのストーリーを開放\n・2020年04月02日に開放"},
      {3, 9, 9008, true, "・Tのエピローグを除く\n全てのストーリーを読む"},
      {3, 9, 1, false, "・Tの該当ミッションをクリア"},
      {3, 1, 1, false, "・Tのエピローグを除く\n全てのストーリーを読む"},
      {2, 1, 1, false, "・Tのイベントに参加"},
      {1, 1, 1, false, "・Tのイベントptを\n70以上獲得することで開放"},
      {1, 2, 1, false, "・Tのイベント専用アイテムを\n70以上獲得することで開放"},
      {1, 5, 1, false, "・条件は後日お知らせします"},
  };

  // One popup serves all cases, so the count of two children also proves that rows do not pile up
  // from call to call.
  Ref<Object> popup = Popup("StoryConditions");
  for (const auto& each : cases) {
    EventStorySectionData section;
    section.episode_type = each.episodeType;
    section.openPoint = 70;
    EventStory story;
    story.eventTitle = "T";
    story.eventType = each.kind;
    story.OriginID = each.origin;
    popup->Get<ConditionPopupUI>()->StoryShow(section, story, each.ended);
    ASSERT_EQ(popup->Child("ConditionList")->ChildCount(), 2);
    EXPECT_EQ(popup->Child("ConditionList")->Child(1)->Get<Text>()->text, each.text);
  }
}

TEST_F(StoryRules, ConditionsKeepTheirRowsAndShowOneTitle) {
  Ref<Object> popup = Popup("Conditions");
  Ref<ConditionPopupUI> conditions = popup->Add<ConditionPopupUI>();
  conditions->Initialize({"a", "b", "c"}, ConditionPopupUI::TitleType::VOICE);
  // Fewer texts than before: the third row is switched off and kept, which is why three children
  // remain.
  conditions->Initialize({"x", "y"}, ConditionPopupUI::TitleType::BATTLE_SKIP);

  Ref<Object> rows = popup->Child("ConditionList");
  ASSERT_EQ(rows->ChildCount(), 3);
  EXPECT_EQ(rows->Child(1)->Get<Text>()->text, "・y");
  EXPECT_FALSE(rows->Child(2)->Active());
  EXPECT_TRUE(popup->Child("Title/BattleSkip")->ActiveInTree());
  EXPECT_FALSE(popup->Child("Title/Voice")->Active());
}

TEST_F(StoryRules, ABadgeCountsUpTo99) {
  Ref<Object> badge = Copy(Templates::Get("Story/Badge"));
  // At 0 neither the number nor the sign for many shows, 99 is the last count written out, and 100
  // switches to the sign.
  for (int count : {0, 99, 100}) {
    StoryList::ShowBadge(badge, count);
    EXPECT_EQ(badge->Child("Num")->ActiveInTree(), count == 99) << count;
    EXPECT_EQ(badge->Child("Many")->ActiveInTree(), count == 100) << count;
  }
}

TEST_F(StoryRules, ThePlainListMakesAllRowsAtOnce) {
  Episode(1, 1, 0, "2", 1);
  Episode(2, 1, 0, "2", 0);
  const auto episodes = scene.CreateMasterMainStoryData().chapterList.at(0).teamList.at(0).episodeList;
  // The component finds its row and its container by the names in its attributes. The row stands
  // in the list as an inactive model, outside Rows, so it is not counted below.
  const char* markup = R"(
    <object name="List"><Rect/><MainEpisodeSelect episodeNode="EpisodeRow" content="Rows"/>
      <use template="Story/EpisodeRow" active="false"/>
      <object name="Rows"><Rect/></object>
    </object>)";
  Ref<Object> list = Copy(Templates::Read(markup, "List"));
  list->Get<MainEpisodeSelect>()->Initialize(episodes);

  Ref<Object> rows = list->Child("Rows");
  // Checked without letting a frame pass, so the rows must exist as soon as Initialize returns.
  ASSERT_EQ(rows->ChildCount(), 2);
  EXPECT_TRUE(rows->Child(0)->Child("Slide/New")->ActiveInTree());
  EXPECT_FALSE(rows->Child(0)->Child("Slide/Lock")->Active());
  EXPECT_TRUE(rows->Child(1)->Child("Slide/Lock")->ActiveInTree());
}

TEST_F(StoryRules, OnlyHeroesWithStoriesHaveAnAssetName) {
  // The hundreds choose the hero and the last two digits the story: 203 is story 03 of hero 2.
  // Numbers outside a hero's stories, and heroes without any, give an empty name.
  EXPECT_EQ(MainEpisodeSelect::GetAssetName(203), "StoryHeroPelmora03");
  EXPECT_EQ(MainEpisodeSelect::GetAssetName(702), "StoryHeroMarrowin02");
  for (int none : {200, 206, 801}) EXPECT_EQ(MainEpisodeSelect::GetAssetName(none), "");
}

TEST_F(StoryRules, ABuiltInStorylineWaitsForTheLastOneOfEachOfItsTeams) {
  auto& stories = StoryManager::instance();
  StoryTeamChapterInst* prologue = stories.GetTeamChapter(0, 0, TeamType::ZOR);
  StoryTeamChapterInst* garden = &stories.GetChapter(0, 2)->TeamChapterList.at(1);  // its team has none in chapter 1
  StoryTeamChapterInst* everybody = stories.GetTeamChapter(0, 2, TeamType::PELMORA);
  // With no storyline in chapter 1, the search goes on back to the prologue in chapter 0.
  EXPECT_EQ(garden->GetPreviousTeamChapter(), prologue);

  std::vector<TeamConditionInfo> unread;
  EXPECT_FALSE(garden->IsOpen(&unread));
  // Each entry names a team and the chapter that is still to be read.
  EXPECT_EQ(unread, (std::vector<TeamConditionInfo>{{prologue->ChapterData.TeamType, 0}}));

  for (StorySectionInst& section : prologue->SectionList) section.SetIsRead(true);
  EXPECT_TRUE(garden->IsOpen());
  EXPECT_FALSE(everybody->IsOpen(&unread));
  // The vector still held the entry from the first call, so IsOpen has to replace its contents and
  // not append. This storyline waits for two teams, each with its chapter 1.
  EXPECT_EQ(unread, (std::vector<TeamConditionInfo>{{TeamType::PELMORA, 1}, {TeamType::ZOR, 1}}));
  // Finishing the prologue leads to the first section of the next chapter.
  EXPECT_EQ(prologue->SectionList.back().GetNewOpenSection(),
            stories.GetTeamChapter(0, 1, TeamType::PELMORA)->GetSection(0));
  EXPECT_FALSE(stories.GetStoryPart(1)->IsOpen());
  EXPECT_EQ(stories.GetChapter(5, 0), nullptr);
}
