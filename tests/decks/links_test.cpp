// The catalogue of links and the bits of the card filter, without a server.
#include "../cards/card_world.h"
#include "cards/sort/user_card_sort_and_filter.h"
#include "decks/deck_data.h"
#include "decks/link_data_manager.h"

namespace {
// Each test starts from these rows. Links 1 and 2 share effect 1, while link 3 points to effect 9,
// which is not stored here. Unit 201 also names link 77, for which there is no row.
class Links : public CardWorld {
 protected:
  Links() {
    Store(R"({
      "link_bonus_effect": [{"id":1,"effect_type":2,"value":10}],
      "link_bonus": [{"id":1,"link_bonus_effect_id":1,"target_count":1}, {"id":2,"link_bonus_effect_id":1,"target_count":2},
                     {"id":3,"link_bonus_effect_id":9}],
      "unit": [{"id":201,"link_id":"[1,3,77]"}, {"id":202,"link_id":"[1]"}],
      "card": [{"id":1003,"link_id":"[2]"}, {"id":1004,"link_id":"[2]"}, {"id":1005,"link_id":"[2]"}]})");
  }

  static LinkDataManager& All() { return LinkDataManager::instance(); }
};
}  // namespace

TEST_F(Links, HeroesMustAllBeThereAndOfCardsEnough) {
  struct Case {
    std::array<std::int64_t, 5> cards;
    bool own;
    int link;
    bool holds;
  };

  // The empty slot 0 between 7 and 2 must not spoil link 1. Link 2 has a target_count of 2: the
  // pair 3 and 5 reaches it, the pair 3 and 1 does not. With own false the ids are those of the
  // card table, where 1003 and 1004 both list link 2.
  for (const Case& one : {Case{{1, 3}, true, 1, false},
                          {{7, 0, 2}, true, 1, true},
                          {{3, 1}, true, 2, false},
                          {{3, 5}, true, 2, true},
                          {{1003, 1004}, false, 2, true},
                          {{1}, true, 3, false}}) {
    DeckData deck("", 0, one.own);
    deck.CardIDList = one.cards;
    EXPECT_EQ(All().CanUseLinkData(deck, one.link), one.holds) << one.link << " " << one.cards[0];
  }
}

TEST_F(Links, TheServersTextNamesKnownOnesInItsOrder) {
  std::vector<std::int64_t> ids;
  // Of "2,x1,3,1,,2" the unreadable x1, the empty entry and link 3, whose effect is absent, drop
  // out. The second 2 stays, so the result is 2, 1, 2.
  for (const LinkDataInst* link : All().GetLinkDataList("2,x1,3,1,,2")) ids.push_back(link->LinkData.LinkID);
  EXPECT_EQ(ids, (std::vector<std::int64_t>{2, 1, 2}));
  EXPECT_TRUE(All().GetLinkDataList("").empty());
}

TEST_F(Links, NewMasterDataAndAnotherPlayerAreFollowedAndWhatWasSavedStaysRead) {
  const LinkDataInst* before = All().GetLinkData(1);
  All().Read(1);
  All().SaveLinkBonusData();
  // Effect 9 arrives, so link 3 can now be found. The player's row counts 3 as read and also names
  // 55, which has no link and must do no harm.
  Store(
      R"({"link_bonus_effect":[{"id":9,"effect_type":3}], "user_link_bonus":[{"id":1,"user_id":7,"link_id_csv":"3,55"}]})");
  EXPECT_EQ(All().GetLinkData(3)->LinkData.LinkDescription, "メンバーのDEFがアップ");
  // Link 1 is read because it was saved before the new data came, link 3 because the row of player
  // 7 lists it. Link 2 has neither.
  EXPECT_TRUE(All().GetLinkData(1)->IsRead);
  EXPECT_FALSE(All().GetLinkData(2)->IsRead);
  EXPECT_TRUE(All().GetLinkData(3)->IsRead);
  EXPECT_EQ(before->LinkData.LinkBonusValue, 10);  // a battle may still hold it
  // The row belongs to player 7, so player 8 must not inherit its mark.
  LogInAs("8");
  EXPECT_FALSE(All().GetLinkData(3)->IsRead);
}

TEST(CardFilterBits, EveryHeroBelongsToTheTeamThatListsIt) {
  using Sorter = UserCardSortAndFilter;
  // Heroes and teams are numbers of bits: hero 17 is 1 << 17 and must lead to team 1 << 10. The
  // members found through the hero and through the team must be the same set, and the hero must be
  // in it.
  for (const auto& [hero, team] :
       {std::pair{17, 10}, {21, 10}, {22, 11}, {29, 12}, {30, 13}, {35, 14}, {37, 15}, {45, 16}}) {
    const Sorter::Mask bit = 1ull << hero;
    EXPECT_EQ(Sorter::GetTeamFlagByMember(bit), 1ull << team) << hero;
    EXPECT_EQ(Sorter::GetAllMemberFlagByMember(bit), Sorter::GetAllMemberFlagByTeam(1ull << team)) << hero;
    EXPECT_NE(Sorter::GetAllMemberFlagByMember(bit) & bit, 0u) << hero;
  }
}
