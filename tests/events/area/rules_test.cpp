// The sums and lists of the event area, on rows made by hand.
#include "events/area/event_area_rules.h"
#include "events/area/reward_item_info.h"
#include "events/event_special_effect_entity.h"
#include "net/records/events.h"
#include "support/rows.h"

namespace {
using namespace EventArea;
using Effect = EventSpecialEffectEntity::EffectType;
using EventAreaRules = RowsTest;

// Values are percentages, so 15 becomes .15. The Weak kind takes a whole number, and 1.5 counts as
// nothing. The Normal kind picks its entry by limit breaks: 1 finds 25, while 3 has no entry and
// gives 0 instead of the nearest one. Escaped quotes are read as well.
TEST_F(EventAreaRules, FavourIsReadInPerCent) {
  const struct {
    Effect kind;
    const char* text;
    int limitBreaks;
    float fraction;
  } cases[] = {
      {Effect::Weak, "[15]", 0, .15f},
      {Effect::Weak, "[1.5]", 0, 0},
      {Effect::Normal, R"({"0":20,"1":25})", 1, .25f},
      {Effect::Normal, R"({\"0\":\"20\"})", 0, .2f},
      {Effect::Normal, R"({"0":20})", 3, 0},
      {Effect::None, "[15]", 0, 0},
  };

  for (const auto& c : cases)
    EXPECT_FLOAT_EQ(EventSpecialEffectEntity::ParseEffectValue(c.kind, c.text, c.limitBreaks), c.fraction) << c.text;
}

TEST_F(EventAreaRules, FavourHoldsEverywhereOrAtItsOwnAttraction) {
  auto row = [](int hero, int event, int attraction) {
    return fmt::format(R"({{"id":{0},"event_id":{1},"event_attraction_id":{2},"special_effect_type":2,)"
                       R"("special_effect_id":{0},"special_effect_value":"[10]"}})",
                       hero, event, attraction);
  };
  // Attraction 0 makes a row hold for the whole event, so hero 201 counts at 701 beside hero 202,
  // whose row names it. An entity built without an attraction also takes the row of 702.
  Has("event_special_effect", row(201, 7, 0), row(202, 7, 701), row(203, 7, 702), row(204, 8, 0));
  const EventSpecialEffectEntity first(7, 701);
  for (const int hero : {201, 202}) EXPECT_FLOAT_EQ(first.GetSpecialEffectValue(Effect::Weak, hero, 0), .1f);
  for (const int hero : {203, 204}) EXPECT_EQ(first.GetSpecialEffectValue(Effect::Weak, hero, 0), 0);
  EXPECT_EQ(first.GetSpecialEffectValue(Effect::Normal, 201, 0), 0);
  EXPECT_FLOAT_EQ(EventSpecialEffectEntity(7).GetSpecialEffectValue(Effect::Weak, 203, 0), .1f);
}

TEST_F(EventAreaRules, ALevelListsEachThingOnceWithItsRange) {
  int id = 0;
  auto row = [&id](int item, int rate, int amount) {
    return fmt::format(
        R"({{"id":{},"event_attraction_level_id":70101,"reward_type":3,"reward_id":{},"rate":{},"reward_amount":{}}})",
        ++id, item, rate, amount);
  };
  for (const auto& text : {row(5, 10000, 4), row(6, 500, 3), row(5, 10000, 2), row(5, 100, 1), row(6, 10000, 1)})
    Has("event_attraction_level_reward_item", text);
  // The upper end adds up the rows of a thing, 4 + 2 + 1 = 7 and 3 + 1 = 4. The lower end is not a
  // sum.
  const auto rewards = RewardItemInfo::Group(RewardsOfLevel(701, 1));
  ASSERT_EQ(rewards.size(), 2u);
  EXPECT_EQ(std::pair(rewards[0].amountMin, rewards[0].amountMax), std::pair(2, 7));
  EXPECT_EQ(std::pair(rewards[1].amountMin, rewards[1].amountMax), std::pair(0, 4));
}

TEST_F(EventAreaRules, AReplyAddsUpWhatItNamesTwice) {
  // Fields are type, id, amount and fever amount. Thing 5 comes twice and gives 2 + 5 = 7 and 4 +
  // 9 = 13; a missing id or fever amount counts as 0.
  const auto rewards = RewardItemInfo::Parse("3,5,2,4|2,,100|3,5,5,9");
  ASSERT_EQ(rewards.size(), 2u);
  EXPECT_EQ(std::pair(rewards[0].amountMax, rewards[0].feverAmount), std::pair(7, 13));
  EXPECT_EQ(std::tuple(rewards[1].id, rewards[1].amountMax, rewards[1].feverAmount), std::tuple(0, 100, 0));
  EXPECT_TRUE(RewardItemInfo::Parse("").empty());
}

TEST_F(EventAreaRules, TheStoriesOfAReplyAreAnnouncedLast) {
  Has("event_attraction_item_reward", R"({"id":11,"reward_type":10})", R"({"id":12,"reward_type":10})",
      R"({"id":15,"reward_type":3})");
  std::vector<std::int64_t> order;
  // Empty entries and 99, which has no row, are passed over. Type 10 marks the stories: 11 and 12
  // move behind 15 but keep their own order.
  for (const auto* reward : RewardsIn("11,12,,15,99,")) order.push_back(reward->id);
  EXPECT_EQ(order, (std::vector<std::int64_t>{15, 11, 12}));
}

TEST_F(EventAreaRules, AFeverShowsNoHoursAndNeverLessThanNothing) {
  // One hour, 5 minutes and 3.5 seconds show as 05:03. The half second covers the time that passes
  // until FeverTimeLeft reads the clock.
  EXPECT_EQ(FeverTimeLeft(TimeInfo::NowData() + TimeSpan::OfSeconds(kHour + 303.5)), "05:03");
  EXPECT_EQ(FeverTimeLeft(TimeInfo::NowData() + TimeSpan::OfSeconds(-3)), "00:00");
}
}  // namespace
