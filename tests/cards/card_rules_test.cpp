// Levels, values, roads, and the order of lists.
#include "cards/card_status.h"
#include "cards/card_world.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "cards/sort/user_card_sort_and_filter.h"

namespace {
using Ids = std::vector<std::int64_t>;
using Result = HeroRoadOpenResult;

// Gives the ids in the order in which the filter currently holds its rows, so SetData has to run
// after a change of key or filter.
Ids Listed() {
  Ids ids;
  for (const HeroCardData& row : HeroCardSortFilterData::HeroCardDataFilter()) ids.push_back(row.userCard->id);
  return ids;
}

TEST_F(CardWorld, ALevelEndsExactlyAtItsExperience) {
  // Level 2 begins at exactly 30, so 29 still belongs to level 1. Far too much experience stops at
  // level 4.
  for (const auto& [exp, level] : {std::pair{0, 1}, {29, 1}, {30, 2}, {119, 3}, {9999, 4}})
    EXPECT_EQ(CardStatus::GetNowLv(exp), level) << exp;
  EXPECT_EQ(CardStatus::GetNextExp(2), 40);
  EXPECT_EQ(CardStatus::GetNextExp(3), 1);
}

TEST_F(CardWorld, EveryCurveRunsFromTheFirstValueToTheLast) {
  for (int curve = 1; curve <= 5; ++curve) {
    SCOPED_TRACE(curve);
    EXPECT_EQ(CardStatus::GetUpStatus(100, 900, 1, 60, curve), 100);
    EXPECT_EQ(CardStatus::GetUpStatus(100, 900, 60, 60, curve), 900);
    EXPECT_EQ(UserCardUtility::GetStatusValue(curve, 60, 60, 100, 900), 900);
    // Here the first level is also the last, so the span between them is zero, and the first value
    // has to come out without a division by it.
    EXPECT_EQ(CardStatus::GetUpStatus(100, 900, 1, 1, curve), 100) << "a card with one level";
    EXPECT_GE(UserCardUtility::GetStatusValue(curve, 61, 60, 100, 900), 900) << "beyond its last level";
  }
}

TEST_F(CardWorld, TheRoadAndTheBloomAddToACard) {
  EXPECT_EQ(UserCardUtility::GetPower(&Star()), 1720);
  // The id 555 stands where 100101 is needed, so the card gains HP but keeps its rarity. With
  // 100101 in the list it becomes SSR+.
  OpenSquares("100102,100103,555");
  EXPECT_EQ(UserCardUtility::GetHP(&Star()), 1050);
  EXPECT_EQ(CardUtility::GetRareString(1001), "SSR");
  OpenSquares("100102,100103,100101");
  EXPECT_EQ(CardStatus::GetStatus(Cards().GetCard(1001), 3).hp, 2350);
  EXPECT_EQ(CardUtility::GetRareString(1001), "SSR+");
}

TEST_F(CardWorld, ListsAndTrustKnowNothingOfAFriendsCards) {
  using enum CardSortingOrder;
  EXPECT_EQ(Cards().GetUserCardList(CardCondition::HP, CardFilter::ALL, DESCEND), (Ids{1, 3, 2, 4, 5, 6, 7}));
  // The flags are joined in one number but read as groups: a card has to match a team and also an
  // element, so a team by itself finds nothing.
  const auto zorExcite = CardFilter(int(CardFilter::TEAM_ZOR) | int(CardFilter::PROPERTY_EXCITE));
  EXPECT_EQ(Cards().GetUserCardList(CardCondition::RARE, zorExcite, ASCEND), (Ids{4, 5}));
  EXPECT_EQ(Cards().GetUserCardList(CardCondition::ID, CardFilter::TEAM_ZOR, ASCEND), Ids{}) << "no element";
  EXPECT_EQ(Cards().GetTrustValue(201), 155);
  for (const DB::UserCard* own : SortUtility::GetUserCardList(HeroCardSortType::LV, TableDataSortingOrder::ASCEND, -1))
    EXPECT_EQ(own->user_id, 7);
}

TEST_F(CardWorld, AStorySquareNamesItsEpisode) {
  Store(R"({"card":[{"id":2001}], "story_episode":[{"id":2011,"title":"The last lap"}],
            "hero_road":[{"id":200101,"card_id":2001,"square_type":6,"reward_value":"{\"story\":2011}"}]})");
  EXPECT_EQ(Cards().GetHeroRoadData(2001)->GridList.front().GridValue.Title, "The last lap");
}

TEST_F(CardWorld, ACostTextEndsWhereItIsDamaged) {
  // Pairs that are complete before the damage are kept, so the cut text still yields 5 and 2. A
  // single pair without the outer brackets yields none.
  for (const auto& [text, pairs] : {std::pair{"[[5,2],[7,1]]", 2u}, {"[5,2]", 0u}, {"[[5,2],[7,1", 1u}, {"", 0u}})
    EXPECT_EQ(HeroRoadData::ParseItemCosts(text).size(), pairs) << text;
}

TEST_F(CardWorld, OpeningASquareCostsAllClosedOnesUpToIt) {
  const auto cost = Cards().GetTotalCost(Star(), 3);
  ASSERT_EQ(cost.itemCostList.size(), 2u);
  EXPECT_EQ(cost.itemCostList[0].ItemID, 10u);
  EXPECT_EQ(cost.itemCostList[0].Num, 5);
  EXPECT_EQ(cost.diamondCost, 7);
  EXPECT_EQ(Cards().GetNeddItemNum(Star(), 3).diamondCost, 3);
  EXPECT_EQ(Cards().CanOpen(Star(), 1, true), Result::FAILURE_DIAMOND);
  EXPECT_EQ(Cards().CanOpen(Star(), 1, false), Result::FAILURE_ITEM);

  // Opening up to index 1 is why square 1 reports itself as opened below. The squares behind it
  // then fail or pass by their own conditions, and the counter in the loop keeps them in step with
  // the list of gates.
  Cards().SetHeroRoadOpenIndex(1, 1);
  EXPECT_EQ(Cards().GetTotalItemNum(Star(), 2).ItemCostList[1].Num, 3);
  const Result gates[] = {Result::SUCCESS,
                          Result::FAILURE_OPENED,
                          Result::SUCCESS,
                          Result::FAILURE_CARD_LEVEL,
                          Result::FAILURE_CARD_ADVANCE_LEVEL,
                          Result::FAILURE};
  for (int square = 0; const Result gate : gates) EXPECT_EQ(Cards().GetStatusLimit(Star(), square++), gate) << square;
}

TEST_F(CardWorld, WhatIsKeptFollowsNewMasterDataAndAnotherAccount) {
  OpenSquares("100101,100102");
  EXPECT_EQ(Cards().GetHeroRoadIndex(1), 1) << "the start does not count";
  // Asked before the card exists, so that a remembered empty answer would show up if new master
  // data did not clear it.
  EXPECT_EQ(Cards().GetHeroRoadData(2001), nullptr);
  Store(R"({"card":[{"id":2001}], "hero_road":[{"id":200101,"card_id":2001,"square_type":4}]})");
  EXPECT_EQ(Cards().GetHeroRoadID(2001, 0), 200101);

  EXPECT_EQ(Cards().GetUserCardByCardID(1001)->id, 1);
  // The same card now leads to the other account's row 80, and the first account's open squares no
  // longer count.
  LogInAs("8");
  EXPECT_EQ(Cards().GetUserCardByCardID(1001)->id, 80);
  EXPECT_EQ(Cards().GetHeroRoadIndex(1), 0);
}

TEST_F(CardWorld, GrowthListsSortWithTheirTieBreaks) {
  // By HP the two directions mirror each other. By rarity only the groups change places: 4 stays
  // before 5, and 7, 2, 3 keep their order. By exp both directions list the same.
  const struct {
    const char* key;
    Ids down, up;
  } cases[] = {{"exp", {1, 7, 2, 3, 4, 5}, {1, 7, 2, 3, 4, 5}},
               {"HP", {1, 3, 2, 4, 5, 7}, {7, 5, 4, 2, 3, 1}},
               {"rarity", {1, 4, 5, 7, 2, 3}, {7, 2, 3, 4, 5, 1}},
               {"yomi_l", {5, 3, 1, 7, 4, 2}, {2, 1, 7, 4, 3, 5}}};

  for (const auto& one : cases) {
    HeroCardSortFilterData::sortKey() = one.key;
    HeroCardSortFilterData::SetData();
    EXPECT_EQ(Listed(), one.down) << one.key;
    HeroCardSortFilterData::SortChangeButton();
    EXPECT_EQ(Listed(), one.up) << one.key;
    // Switches the direction back, so that the next key starts downwards again.
    HeroCardSortFilterData::SortChangeButton();
  }
}

TEST_F(CardWorld, AFilterNarrowsByEveryGroupAndReturnsToAllWhenEmptied) {
  using namespace HeroCardSortFilterData;
  constexpr int kZor = 2, kVizadozu = 3, kNone = 8;
  int teams = Filter()[TEAM_GROUP];
  // The result of one tap is the start of the next. 254 has bits 1 to 7 set; tapping 2 leaves only
  // bit 2, which is 4, and tapping it again empties the group, which returns to 254. Button 8 adds
  // bit 0 to a chosen team, making 5, but changes nothing at 254. Choosing 3 drops that bit again:
  // 4 and 8 make 12.
  for (const auto& [button, after] :
       {std::pair{kZor, 4}, {kZor, 254}, {kNone, 254}, {kZor, 4}, {kNone, 5}, {kNone, 5}, {kVizadozu, 12}, {0, 254}})
    EXPECT_EQ(teams = AfterTap(teams, cardFilterList()[TEAM_GROUP], button), after);

  // Flags within a group widen the choice and the groups narrow each other: N or R, and front
  // line, and the named hero.
  Filter()[0] = int(RarityFilterType::N) | int(RarityFilterType::R);
  Filter()[2] = int(LineFilterType::FRONT);
  NameFilter()[1] = int(ZorFilterType::HERO_302);
  SetData();
  EXPECT_EQ(Listed(), (Ids{7, 5}));
}
}  // namespace
