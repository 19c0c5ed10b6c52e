// Decks as they are read from the data store, and their special attacks.
#include "battle/sim/special_attack_data_manager.h"
#include "cards/card_world.h"
#include "decks/deck_edit_manager.h"

#include <fmt/format.h>

namespace {
using Slots = std::array<std::int64_t, 5>;
using enum DeckEditManager::DeckEditOperation;

class Decks : public CardWorld {
 protected:
  // The deck is number 1 on the server and index 0 in the manager. Row ids are the same on every
  // call, so a new call overwrites the deck before it. An attack of 0 means that none is stored.
  static void StoreDeck(const Slots& cards, int attack = 0) {
    std::string slots;
    for (int slot = 1; const std::int64_t card : cards) {
      slots += fmt::format(R"({}{{"id":{},"user_id":7,"no":1,"slot":{},"user_card_id":{}}})", slot > 1 ? "," : "", slot,
                           slot, card);
      ++slot;
    }
    Store(fmt::format(
        R"({{"user_deck":[{{"id":1,"user_id":7,"no":1,"name":"A","super_skill_id":{}}}],"user_deck_detail":[{}]}})",
        attack, slots));
  }

  static DeckEditManager& Manager() { return DeckEditManager::instance(); }
};

TEST_F(Decks, SlotsGetTheirCardsAndCostumes) {
  StoreDeck({2, 3, 0, 999, 1});
  const DeckData& deck = Manager().GetDeckData(0);
  // The player has no user card 999, so its slot is read as empty.
  EXPECT_EQ(deck.CardIDList, (Slots{2, 3, 0, 0, 1}));
  // Card 2 gets the suit of its hero. Card 3 has a suit too, but with a dress of type 1, and ends
  // with the same costume as card 1, whose hero has none.
  EXPECT_EQ(deck.ClothIDList, (Slots{2022001, 2011001, 0, 2011001, 2011001}));
  // No attack was stored, so the default one is set, although the deck has gaps.
  EXPECT_EQ(deck.SpecialAttackID, 5001u);
  // Trust is summed over the player's cards of a hero, in the deck or not: 150 from card 1 and 5
  // from card 7.
  EXPECT_EQ(deck.GetUnitTrustValue(), (std::map<std::int64_t, int>{{201, 155}}));
  EXPECT_EQ(Manager().GetDeckData(5).DeckName, "デッキ6");

  // The stored rows belong to player 7, so the same index is now an empty deck.
  LogInAs("8");
  EXPECT_EQ(Manager().GetDeckData(0).CardCount(), 0);
}

TEST_F(Decks, ALegalDeckHasACardAndNoHeroTwice) {
  EXPECT_FALSE(DeckData::IsLegal({1, 7}, true));
  EXPECT_FALSE(DeckData::IsLegal({999}, true));
  // With false the numbers are card ids, with true they are ids of the player's own cards.
  EXPECT_TRUE(DeckData::IsLegal({1001, 1002}, false));
  DeckData deck;
  EXPECT_EQ(Manager().GetRandomHeroIDIndex(deck), -1);
  deck.CardIDList[3] = 2;
  // Slot 3 is the one filled slot. Repeated draws make it unlikely that a choice among empty slots
  // goes unnoticed.
  for (int i = 0; i < 20; ++i) EXPECT_EQ(Manager().GetRandomHeroIDIndex(deck), 3);
}

TEST_F(Decks, AChangeOfCardsSettlesTheSpecialAttack) {
  constexpr auto kLost = CAHGEN_SPECIAL_ATTACK_BECAUSE_CHANGE_CARD;
  using News = std::vector<DeckEditManager::DeckEditOperation>;

  // Attack 12 needs heroes 201 and 202. Card 7 is 201 again, so it stays; card 5 is not, so the
  // default 5001 takes over. A gap leaves 0. When the deck is full again it gets 5001, not the
  // earlier 12, and nothing is reported as lost.
  const struct {
    Slots cards;
    std::uint32_t attack;
    News news;
  } steps[] = {{{7, 2, 3, 4, 6}, 12, {DECK_CHANGED}},
               {{5, 2, 3, 4, 6}, 5001, {DECK_CHANGED, SET_DECK_SPECIAL_ATTACK, kLost}},
               {{5, 2, 0, 4, 6}, 0, {DECK_CHANGED, SET_DECK_SPECIAL_ATTACK, kLost}},
               {{5, 2, 1, 4, 6}, 5001, {DECK_CHANGED, SET_DECK_SPECIAL_ATTACK}}};

  StoreDeck({1, 2, 3, 4, 5}, 12);
  DeckData& deck = Manager().GetDeckData(0);
  News news;
  Manager().RegisterDeckEditCallback({anyone, [&](auto operation, DeckData&) { news.push_back(operation); }});
  for (const auto& step : steps) {
    // The rows are replaced first, as a reply would do it, and then the manager is told to take
    // them over.
    StoreDeck(step.cards);
    Manager().changeDeckSuccefull(deck);
    EXPECT_EQ(deck.SpecialAttackID, step.attack);
    EXPECT_EQ(std::exchange(news, {}), step.news);
  }
}

TEST_F(Decks, ASpecialAttackNeedsItsHeroesOrEnoughOfItsCards) {
  SpecialAttackDataManager& attacks = SpecialAttackDataManager::instance();
  const auto usable = [&](Slots cards, int attack) {
    DeckData deck;
    deck.CardIDList = cards;
    return attacks.CanUseThisSpecialAttack(deck, attack);
  };
  // Attack 13 asks for two cards that carry it. Cards 3 and 4 do; with 6 in place of 4 one is
  // left.
  EXPECT_TRUE(usable({1, 2, 3, 4, 5}, 13));
  EXPECT_FALSE(usable({1, 2, 3, 6, 5}, 13));
  EXPECT_FALSE(usable({1, 2, 3, 4, 0}, 5001));
  // Attack 99 has no row yet, so the default name stands in. Once the row is stored below, its own
  // name must appear.
  EXPECT_EQ(attacks.GetSpecialAttackData(99).Name, "ヒーローラッシュ");

  const auto tutorialAttack = Manager().GetTutorialDeckData().SpecialAttackID;
  EXPECT_EQ(attacks.GetSpecialAttackData(tutorialAttack).HeroList.size(), 5u);
  Store(R"({"super_skill":[{"id":99,"name":"New"}]})");
  EXPECT_EQ(attacks.GetSpecialAttackData(99).Name, "New");
}

TEST_F(Decks, TheGaugeOutlastsTheProgram) {
  SpecialAttackDataManager::instance().SetSpecialAttackValue(150);
  SpecialAttackDataManager::instance().Save();
  Loop::Reset();
  // After the reset the manager is made anew and has to read what was saved: 150 comes back as
  // 100, the top of the gauge.
  EXPECT_EQ(SpecialAttackDataManager::instance().SpecialAttackValue(), 100);
}
}  // namespace
