/*
 * Checks four sets of rules by plain calls, with no editor scene open: how key frames merge by
 * time, which key type stands for a whole frame, how the texts of a scout key are split, and which
 * line and background a unit gets.
 */
#include "tools/editors/timeline/key_frames.h"

#include <gtest/gtest.h>

#include "tools/editors/effects/effect_editor_ui.h"
#include "tools/editors/scout/scout_effect_data.h"

using TimelineUtility::KeyData;

TEST(KeyFrames, AFrameThatIsMovedOrCopiedOntoAnotherJoinsIt) {
  std::vector<TimelineUtility::TimelineKeyFrameData> frames{{2, {{0, "a", ""}}}, {1, {{1, "b", ""}, {2, "c", ""}}}};
  // The new time is one float step from the old one. The frame must not be taken for another one
  // to join, so two frames remain.
  KeyFrames::MoveFrame(frames, 1, 1.0000001f);
  ASSERT_EQ(frames.size(), 2u);
  // Times are compared with a tolerance: 2.000001 counts as 2, and b and c go behind the a already
  // there.
  KeyFrames::MoveFrame(frames, 1, 2.000001f);
  ASSERT_EQ(frames.size(), 1u);
  KeyFrames::CopyFrame(frames, 2, 2);
  std::string values;
  for (const KeyData& key : frames[0].KeyList) values += key.Value1;
  EXPECT_EQ(values, "abcabc");
  // The frame made here at 0 is met again by the second call, hence the same answer.
  EXPECT_EQ(KeyFrames::AddKey(frames, 0, KeyData()), 1);
  EXPECT_EQ(KeyFrames::AddKey(frames, 0, KeyData()), 1);
}

TEST(KeyFrames, TheCommonestTypeGivesTheColourAndTheLowestWinsATie) {
  // In {3, 2} each type occurs once, so the lower 2 wins; in {0, 4, 4} the count outweighs the
  // lower number.
  const std::pair<std::vector<int>, int> cases[] = {{{}, 0}, {{1, 0}, 0}, {{3, 2}, 2}, {{0, 4, 4}, 4}};
  for (const auto& [types, expected] : cases) {
    TimelineUtility::TimelineKeyFrameData frame;
    for (int type : types) frame.KeyList.push_back({type, "", ""});
    EXPECT_EQ(KeyFrames::MainType(frame), expected);
  }
}

TEST(ScoutEffectKeys, OnlyASemicolonPartsThePathFromItsOrder) {
  EXPECT_EQ(ScoutEffectKeyData::GetPrefabInfo({0, "a:5", ""})->prefabName, "a:5");
  const auto full = ScoutEffectKeyData::GetPrefabInfo({0, "a;-5", "1.5;win"});
  EXPECT_EQ(std::tuple(full->prefabName, full->sortingOrder, full->destoryTime, full->animName),
            std::tuple("a", -5, 1.5f, "win"));
  // An order that is no number voids the whole key, not just the order.
  EXPECT_FALSE(ScoutEffectKeyData::GetPrefabInfo({0, "a;high", ""}));
}

TEST(EffectEditorTables, LinesAndBackgroundsFollowTheUnit) {
  using enum BattleUnitPathType;
  const std::tuple<BattleUnitPathType, const char*, int, const char*> cases[] = {
      {HERO, "202", 3, "Pelmora"}, {HERO, "205_2", 1, "DarkHero"}, {HERO, "350", 1, "ZOR"},
      {HERO, "804", 3, "Marowin"}, {ENEMY, "007", 2, "Boss"},      {BOSS, "504", 3, "Boss"}};
  for (const auto& [type, unit, line, background] : cases) {
    EXPECT_EQ((EffectEditorEffectGo{{}, unit, type}.Convoy()), line) << unit;
    EXPECT_EQ(EffectEditorUI::DefaultSkillBg(type, unit), background) << unit;
  }
}
