// What opens a stage, what a quest is made of, and how a battle's drops and challenges are counted.
#include <fmt/format.h>
#include <gtest/gtest.h>
#include "app/task_manager.h"
#include "app/time_info.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "support/folder_test.h"

using Verdict = StageDataManager::StageOpenCondition;

// Tests run as user 3 at a pinned server time, so raid rows can be dated relative to it. The
// helpers put rows into the tables first and the tests then question the managers, so a row has to
// be stored before the question that depends on it.
class StageRules : public FolderTest {
 protected:
  StageRules() {
    Prefs().Set("user_id", "3");
    TimeInfo::SetServerTime(1600000000);
  }

  // Rows of a table, as a reply brings them.
  static void Has(const char* table, const std::vector<std::string>& rows) {
    // The doubled braces print as single ones, so the text is one object with the table's name as
    // its key. The merge is a coroutine and is stepped here with no time passing until it ends, so
    // the rows are in place when this returns and the clock has not been moved on by it.
    auto merge =
        TaskManager::StartCoroutine(DBManager::SetList(fmt::format("{{\"{}\":{}}}", table, Json::Write(rows)), false));
    while (merge.Running()) Loop::Step(0);
  }

  // The group is the id divided by ten, so quests 11 to 14 fall together in group 1. Further
  // columns come in through the last argument, which has to begin with a comma because it is
  // pasted straight behind the difficulty.
  static void HasQuest(int id, StageType type, int difficulty, const char* more = "") {
    Has("quest", {fmt::format(R"({{"id":{},"type":{},"group_id":{},"difficulty":{}{}}})", id, int(type), id / 10,
                              difficulty, more)});
  }

  // Negative hours give a raid that is already over. The row's id is built from quest and user, so
  // a second call for quest 21 and user 3 writes row 213 again with a new closing time instead of
  // adding another raid.
  static void HasRaid(const char* table, int quest, int hoursLeft, int level = 1, int user = 3) {
    const DateTime end = TimeInfo::NowData() + TimeSpan::OfSeconds(hoursLeft * 3600.0);
    Has(table, {fmt::format(R"({{"id":{},"user_id":{},"quest_id":{},"status":1,"level":{},"closed_at":"{}"}})",
                            quest * 10 + user, user, quest, level, end.Print())});
  }

  // The quest's id doubles as the row's id, so a later call for the same quest rewrites its count.
  static void Cleared(int quest, int times = 1) {
    Has("user_quest", {fmt::format(R"({{"id":{0},"user_id":3,"quest_id":{0},"clear_count":{1}}})", quest, times)});
  }

  static StageDataManager& Stages() { return StageDataManager::instance(); }

  // Dereferences without a check, so the quest must have been stored before.
  static const DB::Model::Quest& Quest(int id) { return *Stages().GetQuest(id); }
};

TEST_F(StageRules, AShowOpensWhenAllEasierOnesAreClearedAndTheParkIsGoodEnough) {
  for (int difficulty : {1, 2, 3}) HasQuest(10 + difficulty, StageType::HERO_SHOW, difficulty);
  HasQuest(14, StageType::HERO_SHOW, 4, R"(,"park_rank":9)");
  EXPECT_EQ(Stages().IsOpen(Quest(11)), Verdict::SUCCESSFUL);
  // A row with a count of zero is not a clear, so the next show stays shut until the count is 1.
  Cleared(11, 0);
  EXPECT_EQ(Stages().IsOpen(Quest(12)), Verdict::NOT_OPEN_ERROR);
  Cleared(11);
  EXPECT_EQ(Stages().IsOpen(Quest(12)), Verdict::SUCCESSFUL);
  // With only 11 cleared, 12 and 13 are both in the way and the harder of them, 3, is reported.
  // Clearing 13 first leaves 2, and 0 means that no easier show is missing.
  EXPECT_EQ(Stages().GetStageOpenResult(Quest(14)).Difficulty, 3);
  Cleared(13);
  EXPECT_EQ(Stages().GetStageOpenResult(Quest(14)).Difficulty, 2);
  Cleared(12);
  EXPECT_EQ(Stages().GetStageOpenResult(Quest(14)).Difficulty, 0);
  // The easier shows are done by now, so the park rank alone keeps this one shut.
  EXPECT_EQ(Stages().GetStageOpenResult(Quest(14)).ParkRank, 9);
  EXPECT_EQ(Stages().IsOpen(Quest(14)), Verdict::NOT_OPEN_ERROR);
}

TEST_F(StageRules, ASortieNeedsItsRaidTimeAndBattlePoints) {
  HasQuest(21, StageType::SORTIE, 2);
  EXPECT_EQ(Stages().CanPlay(Quest(21), 0, true), Verdict::NOT_OPEN_ERROR);
  // A raid that ended an hour ago gives another verdict than having no raid, and its time left is
  // zero, not negative.
  HasRaid("user_raid", 21, -1);
  EXPECT_EQ(Stages().CanPlay(Quest(21), 0, true), Verdict::TIME_LIMIT_ERROR);
  EXPECT_EQ(Stages().GetLeftTime(Quest(21)), TimeSpan{});
  EXPECT_FALSE(Stages().ContainSortieData(StageType::SORTIE));
  HasRaid("user_raid", 21, 2);
  EXPECT_NEAR(Stages().GetLeftTime(Quest(21)).TotalSeconds(), 7200, 1);
  // A cost equal to the points in hand can still be paid, and one more cannot. Taking the cost
  // from GetBp keeps the test independent of how many points there are. The last argument of
  // CanPlay decides whether the points are looked at.
  Stages().QuestCost = Stages().GetBp();
  EXPECT_EQ(Stages().CanPlay(Quest(21), 0, true), Verdict::SUCCESSFUL);
  ++Stages().QuestCost;
  EXPECT_EQ(Stages().CanPlay(Quest(21), 0, true), Verdict::BP_ERROR);
  EXPECT_EQ(Stages().CanPlay(Quest(21), 0, false), Verdict::SUCCESSFUL);
}

TEST_F(StageRules, AnEventsBossesNeedPointsAnItemOrTheirOwnAppearance) {
  for (int difficulty : {1, 2, 3, 4}) HasQuest(40 + difficulty, StageType::EVENT_BOSS, difficulty);
  Has("event_battle",
      {R"({"id":1,"event_id":7,"quest_id":41,"open_need_point":50})", R"({"id":2,"event_id":7,"quest_id":42})"});
  // IsOpen succeeds although the row asks for 50 points; the figure is handed on in the result.
  // Quest 42 names no points, so it wants an item until a raid of its own exists.
  EXPECT_EQ(Stages().IsOpen(Quest(41), 7), Verdict::SUCCESSFUL);
  EXPECT_EQ(Stages().GetStageOpenResult(Quest(41), 7).EventPoint, 50);
  EXPECT_EQ(Stages().IsOpen(Quest(42), 7), Verdict::CONSUME_ITEM_ERROR);
  HasRaid("user_raid", 42, 1);
  EXPECT_TRUE(Stages().GetStageOpenResult(Quest(42), 7).IsOpen());

  // The event does not list this one.
  EXPECT_EQ(Stages().IsOpen(Quest(43), 7), Verdict::NOT_OPEN_ERROR);
  EXPECT_FALSE(Stages().GetStageOpenResult(Quest(43), 7).IsOpen());

  // This raid belongs to user 4, so for user 3 the boss has still not appeared. The next row is
  // user 3's own but has run out, which changes the verdict. The hardest boss is looked up in
  // user_special_raid, not in user_raid.
  HasRaid("user_special_raid", 44, 1, 1, 4);
  EXPECT_EQ(Stages().IsOpen(Quest(44), 7), Verdict::BOSS_NO_APPEAR_ERROR);
  HasRaid("user_special_raid", 44, -1);
  EXPECT_EQ(Stages().IsOpen(Quest(44), 7), Verdict::TIME_LIMIT_ERROR);
  EXPECT_EQ(Stages().GetDifficultyText(Quest(44)), "Special");
}

TEST_F(StageRules, CardsGiveAnEventsBonusByLimitBreaksAndByHero) {
  Has("card", {R"({"id":1,"unit_id":201,"rarity":3})", R"({"id":2,"unit_id":201,"rarity":1})"});
  Has("user_card", {R"({"id":1,"user_id":3,"card_id":1,"over_limit_count":1})", R"({"id":2,"user_id":3,"card_id":2})",
                    R"({"id":3,"user_id":4,"card_id":1})"});
  Has("event_special_effect", {R"({"id":1,"event_id":7,"it_type":1,"special_effect_id":1})",
                               R"({"id":2,"event_id":7,"it_type":2,"rarity_range":2,"special_effect_id":201})"});
  // Being a raw string, this keeps its backslashes, so the value is read with escaped quotes in
  // it. The other effect holds a plain list.
  TableManager<DB::EventSpecialEffect>::Get(1)->special_effect_value = R"({\"0\":20, \"1\":25})";
  TableManager<DB::EventSpecialEffect>::Get(2)->special_effect_value = "[10]";
  // Own card 1 has one limit break, which picks 25 under the key 1, and unit 201 brings 10, once,
  // although two own cards show it: 35. User 4's copy of card 1 would have brought another 20.
  EXPECT_EQ(Stages().GetEventSpecialEffect(7), 35);
  EXPECT_EQ(Stages().GetEventSpecialEffect(8), 0);
}

// The number is expected behind a colon and a space. Without the space the reading starts one
// character late, so 12 becomes 2. An unknown key, a value that is no number or a text without
// braces leaves the type at NONE.
TEST_F(StageRules, TriggerTextsAreReadByPosition) {
  const struct {
    const char* text;
    ChallengeType type;
    unsigned first, second;
  } cases[] = {
      {R"({"usc": 12})", ChallengeType::SKILL, 12, 0},
      {R"({"usc":12})", ChallengeType::SKILL, 2, 0},
      {R"({"uti": 5, "n": 3})", ChallengeType::TEAM, 5, 3},
      {R"({"ncf": 1})", ChallengeType::NOT_CONTINUEOUS, 0, 0},
      {R"({"tplt": 900 })", ChallengeType::STRENGTH_DOWN, 900, 0},
      {R"({"uui": x})", ChallengeType::NONE, 0, 0},
      {R"("uui")", ChallengeType::NONE, 0, 0},
      {R"({"new": 1})", ChallengeType::NONE, 0, 0},
  };

  for (const auto& c : cases) {
    DB::QuestChallenge row;
    row.trigger_value = c.text;
    ChallengeData data;
    data.Parse(row);
    EXPECT_EQ(std::tie(data.Type, data.Param1, data.Param2), std::tie(c.type, c.first, c.second)) << c.text;
  }
}

TEST_F(StageRules, ASortieIsBuiltAtTheLevelOfItsRaidAndAShowAtThatOfItsRows) {
  HasQuest(11, StageType::HERO_SHOW, 1);
  HasQuest(21, StageType::SORTIE, 1);
  Has("card", {R"({"id":5,"type":6,"e_type":"[1,1,1]","max_level":300,"HP":100,"max_HP":9000})"});
  Has("quest_wave",
      {R"({"id":1,"quest_id":11,"no":2,"bg_id":8})", R"({"id":2,"quest_id":11,"no":1})", R"({"id":3,"quest_id":21})"});
  // Enemy 6 has no card row, so quest 11 counts one unit, and its first wave in the list is the
  // one whose enemy 5 stands at level 4.
  Has("quest_wave_enemy", {R"({"id":1,"wave_id":1,"enemy_id":5,"level":4})", R"({"id":2,"wave_id":2,"enemy_id":6})",
                           R"({"id":3,"wave_id":3,"enemy_id":5,"level":1,"type":2})"});
  auto& quests = QuestDataManager::instance();
  // Asks for the quest anew and returns a copy of the unit, so the same call can answer
  // differently once a raid is stored.
  const auto first = [&](int quest) { return quests.GetQuestData(quest)->QuestInfo.WaveList[0].BattleUnitDataList[0]; };
  EXPECT_EQ(quests.GetQuestData(11)->GetBattleUnitNum(), 1);
  EXPECT_EQ(first(11).Level, 4);
  EXPECT_EQ(first(21).HP, 100);
  EXPECT_TRUE(first(21).IsBoss);
  // The raid's level 256 takes the place of the row's level 1, and HP climbs from 100 towards the
  // 9000 of level 300.
  HasRaid("user_raid", 21, 1, 256);
  EXPECT_EQ(first(21).Level, 256);
  EXPECT_GT(first(21).HP, 5000);
  EXPECT_EQ(quests.GetQuestData(99), nullptr);
}

TEST_F(StageRules, TheTutorialsBattlesComeAndGoWithoutMasterRows) {
  HasQuest(11, StageType::HERO_SHOW, 1);
  auto& quests = QuestDataManager::instance();
  quests.IsTutorial = true;
  quests.AddTempQuest();
  quests.CreateTutorialCardData();
  const auto& waves = quests.GetQuestData(QuestDataManager::SORTIE_TUTORIAL_QUEST_ID)->QuestInfo.WaveList;
  ASSERT_EQ(waves.size(), 2u);
  EXPECT_TRUE(waves[1].BattleUnitDataList[2].IsBoss);
  EXPECT_EQ(TableManager<DB::Card>::Get(610010)->name, "小影獣 改");
  // Building the quests again must not pile up wave rows, so three are expected afterwards.
  quests.CreateQuestData();
  EXPECT_EQ(TableManager<DB::QuestWave>::GetData().size(), 3);

  // Removal takes the tutorial's quest away but must leave quest 11, which came from a stored row.
  quests.RemoveTempQuest();
  quests.IsTutorial = false;
  EXPECT_EQ(Stages().GetQuest(QuestDataManager::TUTORIAL_QUEST_ID), nullptr);
  EXPECT_NE(quests.GetQuestData(11), nullptr);
}

TEST_F(StageRules, CurrencyDropsAddUpAndOtherDropsAreBoxes) {
  DropItemManager drops;
  for (const BattleUnitData::ItemInfo& item :
       {BattleUnitData::ItemInfo{0, 5, 2, 1}, {9, 7, 2, 1}, {4201, 3, 3, 1}, {4202, 1, 3, 2}, {4201, 1, 3, 5}})
    drops.AddItem({}, item);
  // Type 2 is summed whatever the item id: 5 and 7 make 12. Type 3 is kept by id, so 4201 has 3
  // and 1, and two ids are listed.
  EXPECT_EQ(drops.GetOwnedItemNum(2, 0), 12);
  EXPECT_EQ(drops.GetOwnedItemNum(3, 4201), 4);
  EXPECT_EQ(drops.GetOwnedItemNum(3).size(), 2u);
  // Boxes are counted by drop, not by amount: three drops of type 3 give three boxes, though the
  // first holds three items.
  const auto [gold, silver, copper] = drops.GetItemNum();
  EXPECT_EQ(std::tuple(gold, silver, copper), std::tuple(1, 1, 1));
}

TEST_F(StageRules, ChallengesJudgeThePartyAndReportWhatOnlyTheClientSaw) {
  ChallengeSystem challenges;
  challenges.SetChallengeData(0, 1, ChallengeType::SKILL, 2, 0, {});
  challenges.SetChallengeData(1, 2, ChallengeType::TEAM_PROPERTY, 3, 0, true);
  challenges.SetChallengeData(2, 3, ChallengeType::NOT_CONTINUEOUS, 0, 0, false);
  challenges.OnUseSkill();
  EXPECT_FALSE(challenges.IsChallengeClear(0));
  challenges.OnUseSkill();
  challenges.OnUseContinuous();
  // The second skill reached the wanted count of 2, so usc is 1. The comparison includes tabs and
  // line breaks.
  EXPECT_EQ(challenges.GetChallengeInfo(), "{\n\t\"usc\":1,\n\t\"ussf\":0,\n\t\"ndf\":0\n}");
  EXPECT_FALSE(challenges.IsChallengeClear(2));
  EXPECT_FALSE(challenges.CheckChallengeAllClear());

  BattleUnitData wonder;
  wonder.Property = 3;
  const BattleUnitData other;
  // The party is judged when it is passed in, and one unit with another property is enough to fail
  // it.
  EXPECT_TRUE(challenges.IsChallengeClear(1, {{&wonder, &wonder}}));
  EXPECT_FALSE(challenges.IsChallengeClear(1, {{&wonder, &other}}));
  EXPECT_EQ(challenges.GetChallengeString(1), "ワンダーだけのチームでクリア");
  // Nothing was set at index 3, and the answer is an empty text.
  EXPECT_EQ(challenges.GetChallengeString(3), "");
}
