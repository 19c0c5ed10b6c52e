// How hard the demo world is: decks of several strengths fight its quests.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/const.h"
#include "battle/sim/battle_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_type.h"
#include "cards/card_status.h"
#include "engine/core/log_watch.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/table_manager.h"
#include "tools/battle_visit.h"
#include "tools/visit.h"

namespace {
using Quest = DB::Model::Quest;
using std::to_string;

constexpr std::int64_t kBattleEvent = 3001;
constexpr double kLongestBattle = 2400;  // seconds; the time limits do not count skills

using Heroes = std::array<int, 5>;

constexpr Heroes kFirstTeam{201, 202, 203, 204, 205};

// Five cards, all alike.
struct Deck {
  int rarity;
  int level;
  bool wholeRoad = false;
  Heroes heroes = kFirstTeam;
};

constexpr Deck kStarting{1, 1}, kFirstWeeks{3, 55};

constexpr int kLastSortie = 99;  // the highest level at which one turns up

// The power that a sortie recommends at that level.
int PowerAt(int level, const Quest& sortie) {
  return sortie.status_min_rate + (sortie.status_max_rate - sortie.status_min_rate) * (level - 1) / (kLastSortie - 1);
}

// The level at which a sortie recommends that power; 0 for none.
int LevelWorth(const Quest& sortie, int power) {
  if (StageType(sortie.type) != StageType::SORTIE || power < sortie.status_min_rate || power > sortie.status_max_rate)
    return 0;
  return 1 + (power - sortie.status_min_rate) * (kLastSortie - 1) / (sortie.status_max_rate - sortie.status_min_rate);
}

// A player with that deck.
class Challenger {
 public:
  explicit Challenger(const Deck& deck) {
    std::string copies;
    for (const int hero : deck.heroes) {
      cards_.push_back(100'000'001 + deck.rarity * 10'000'000 + hero * 1000);
      for (int copy = 0; copy < 5; ++copy) Receive(Kind::CARD, cards_.back(), 1);
      copies += (copies.empty() ? "" : ",") + to_string(Own(cards_.back()).id);
    }
    Train(deck.level);
    while (deck.wholeRoad && roads_ < cards_.size()) OpenRoad(cards_[roads_++]);
    visit_.Ask("deck/update_card", {{"no", "1"}, {"user_card_id_csv", copies}});
    if (deck.heroes == kFirstTeam) visit_.Ask("deck/update_super_skill", {{"no", "1"}, {"super_skill_id", "1"}});
    BattleVisit::Start(visit_, 119001);  // the server names the deck's links
    links_ = *BattleManager::linkBonus;
  }

  ~Challenger() { EXPECT_EQ(Log::ErrorCount(), errorsBefore_); }

  // Prints how it went. A sortie or boss is fought as it first turns up, or at that level.
  bool Wins(std::int64_t id, int level = 0) {
    const Quest& quest = *TableManager<Quest>::Get(id);
    if (IsBossFight(StageType(quest.type))) visit_.Ask("debug/raid", {{"quest_id", to_string(id)}});
    if (level > 0) StageDataManager::instance().GetRaid(id)->level = level;
    *BattleManager::linkBonus = links_;
    BattleVisit::Enter(visit_, id, IsOfEvent(StageType(quest.type)) ? kBattleEvent : 0);
    const bool won = BattleVisit::FightToEnd(visit_, kLongestBattle);
    const BattleManager& battle = *BattleManager::instance();
    fmt::print("{} power {:5} of {:5}: {} in wave {} after {:3.0f} of {:.0f} s, {} heroes stand\n", id, Power(),
               level > 0 ? PowerAt(level, quest) : quest.GetStatusRate(), won ? "won " : "lost",
               battle.CurrentWaveIndex + 1, battle.BattleElapsedTime, battle.BattleLimitTime(),
               battle.WaveBattle->HeroAliveNum);
    return won;
  }

  int Power() const {
    float power = 0;
    for (const std::int64_t card : cards_) power += UserCardUtility::GetPower(&Own(card));
    return int(power);
  }

  // Level by level, then road by road, until the deck has that power or is fully grown.
  void GrowTo(int power) {
    if (Power() >= power) return;
    AppSceneManager::ChangeScene("MenuTopScene");  // the end of a battle has requests of its own
    visit_.WaitForScene("MenuTopScene");
    const int lastLevel = CardUtility::GetCardMaxLevel(cards_.front());
    while (Power() < power && level_ < lastLevel) Train(level_ + 1);
    while (Power() < power && roads_ < cards_.size()) OpenRoad(cards_[roads_++]);
  }

 private:
  using Kind = Utility::Const::ItemType;

  static const DB::UserCard& Own(std::int64_t card) {
    return *OwnRow<DB::UserCard>([card](auto& row) { return row.card_id == card; });
  }

  void Receive(Kind kind, std::int64_t id, int amount) {
    visit_.Ask("debug/recieve", {{"type", to_string(int(kind))}, {"id", to_string(id)}, {"amount", to_string(amount)}});
  }

  // All five to that level.
  void Train(int level) {
    level_ = level;
    for (const std::int64_t card : cards_) {
      const int missing = level > 1 ? CardStatus::GetNowExp(level - 1) - Own(card).exp : 0;
      if (missing < 1) continue;
      Receive(Kind::KISEKI, 0, missing);
      visit_.Ask("card/add_exp", {{"card_id", to_string(card)}, {"kiseki", to_string(missing)}});
    }
  }

  void OpenRoad(std::int64_t card) {
    for (const auto& square : TableManager<DB::Model::HeroRoad>::GetData())
      if (square.card_id == card)
        visit_.Ask("hero_road/open",
                   {{"user_card_id", to_string(Own(card).id)}, {"hero_road_id", to_string(square.id)}, {"type", "1"}});
  }

  int errorsBefore_ = Log::ErrorCount();
  Visit visit_{Begin::Rich};
  std::string links_;
  std::vector<std::int64_t> cards_;  // as the master data knows them
  int level_ = 1;
  std::size_t roads_ = 0;  // so many cards have all squares open
};
}  // namespace

TEST(Difficulty, TheStartingDeckWinsEasyShowsAndNoHarderOne) {
  Challenger player(kStarting);
  EXPECT_TRUE(player.Wins(126001));
  EXPECT_TRUE(player.Wins(118001));
  EXPECT_FALSE(player.Wins(121002));
}

TEST(Difficulty, WeeksOfGrowthWinHardShowsAndNotTheLastOne) {
  Challenger player(kFirstWeeks);
  EXPECT_TRUE(player.Wins(123003));
  EXPECT_FALSE(player.Wins(118004));
}

TEST(Difficulty, ACardOfAHigherRarityIsTheStrongerOneFromTheStart) {
  Visit visit;
  std::map<int, std::pair<float, float>> powers;  // by rarity, the least and the greatest
  for (const DB::Card& card : TableManager<DB::Card>::GetData()) {
    if (card.type != 1) continue;  // a hero's
    DB::UserCard drawn;
    drawn.card_id = card.id;
    const float power = UserCardUtility::GetPower(&drawn);
    auto& [least, greatest] = powers.try_emplace(card.rarity, power, power).first->second;
    least = std::min(least, power);
    greatest = std::max(greatest, power);
  }
  ASSERT_EQ(powers.size(), 4u);
  for (int rarity = 1; rarity < 4; ++rarity) EXPECT_LT(powers[rarity].second, powers[rarity + 1].first) << rarity;
}

TEST(Difficulty, ASortieComesBackAtTheLevelThatItsVictoriesHaveEarned) {
  Visit visit;
  const auto summon = [&visit] {
    visit.Ask("debug/raid", {{"quest_id", "222001"}});
    return OwnRows<DB::UserRaid>().back()->level;
  };
  EXPECT_EQ(summon(), 1);
  visit.Ask("battle/start", {{"quest_id", "222001"}, {"no", "1"}});
  visit.Ask("battle/result", {{"challenge", "{}"}});
  visit.PassTime(3 * 3600);
  EXPECT_EQ(summon(), 2);
}

// Each deck fights the quests that its power is near. Takes minutes: run it with --gtest_also_run_disabled_tests after
// a change of the world's numbers, and with GTEST_TOTAL_SHARDS on several cores.
class EveryQuest : public testing::TestWithParam<Deck> {};

TEST_P(EveryQuest, DISABLED_IsWonWithTheRecommendedPowerAndNotWithHalfOfIt) {
  Challenger player(GetParam());
  for (const Quest* quest : TableManager<Quest>::GetList()) {
    if (const int level = LevelWorth(*quest, player.Power()); level > 0) {
      EXPECT_TRUE(player.Wins(quest->id, level)) << quest->id << " at level " << level;
      continue;
    }
    const float share = float(player.Power()) / float(quest->GetStatusRate());
    if (share < .45f || share > 1.4f) continue;
    const bool won = player.Wins(quest->id);
    EXPECT_TRUE(won ? share > .6f : share < 1) << quest->id;
  }
}

INSTANTIATE_TEST_SUITE_P(Difficulty, EveryQuest,
                         testing::Values(Deck{1, 1}, Deck{1, 8}, Deck{1, 15}, Deck{1, 25}, Deck{2, 20}, Deck{2, 30},
                                         Deck{2, 45}, Deck{3, 40}, Deck{3, 55}, Deck{3, 75}, Deck{4, 55}, Deck{4, 70},
                                         Deck{4, 85}, Deck{4, 105}, Deck{4, 120}, Deck{4, 120, true}),
                         [](const auto& deck) {
                           return fmt::format("Rarity{}Level{}{}", deck.param.rarity, deck.param.level,
                                              deck.param.wholeRoad ? "Road" : "");
                         });

// A battle of the later weeks; a sortie at one of its levels.
struct LateBattle {
  std::int64_t quest;
  int level;
  int power;  // as recommended
};

// The shows and bosses from HARD on, and the sorties at several levels, the easiest first.
std::vector<LateBattle> LateBattles() {
  std::vector<LateBattle> battles;
  for (const Quest* quest : TableManager<Quest>::GetList())
    if (StageType(quest->type) == StageType::SORTIE)
      for (const int level : {20, 50, 75}) battles.push_back({quest->id, level, PowerAt(level, *quest)});
    else if (quest->difficulty >= QuestDifficulty::Hard && !quest->IsEventSpecialBoss())
      battles.push_back({quest->id, 0, quest->GetStatusRate()});
  std::ranges::sort(battles, {}, &LateBattle::power);
  return battles;
}

// Ordinary decks, without a team's links and special attack. They grow from battle to battle, as far as they can.
class MixedDeck : public testing::TestWithParam<Deck> {};

TEST_P(MixedDeck, DISABLED_WinsLateBattlesWithTheRecommendedPower) {
  Challenger player(GetParam());
  for (const auto& [quest, level, power] : LateBattles()) {
    player.GrowTo(power);
    if (player.Power() < power) break;
    EXPECT_TRUE(player.Wins(quest, level)) << quest << " at level " << level;
  }
}

INSTANTIATE_TEST_SUITE_P(Difficulty, MixedDeck,
                         testing::Values(Deck{.rarity = 4, .level = 1, .heroes = {201, 303, 402, 601, 702}},
                                         Deck{.rarity = 4, .level = 1, .heroes = {204, 301, 404, 502, 803}},
                                         Deck{.rarity = 4, .level = 1, .heroes = {203, 401, 503, 603, 801}},
                                         Deck{.rarity = 3, .level = 1, .heroes = {202, 302, 403, 501, 701}},
                                         Deck{.rarity = 3, .level = 1, .heroes = {205, 304, 401, 602, 806}}));
