// The fighters of a battle as records: heroes from a deck, enemies with their drops.
#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "app/const.h"
#include "battle/sim/start/battle_setup.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "decks/deck_data.h"
#include "decks/hero_cloth_data_manager.h"
#include "net/models.h"
#include "net/own_rows.h"

namespace BattleSetup {
namespace {
constexpr std::uint32_t fallbackHeroes[] = {205, 201, 203, 204, 202};
constexpr float kisekiSpread = .1f;  // of one enemy's share

// userCard null: the bare card at level 1. roads null: all that the player has opened.
BattleUnitData HeroOf(const DB::Card& card, const DB::UserCard* userCard, const UserCardUtility::Roads* roads) {
  BattleUnitData hero;
  hero.HeroID = std::uint32_t(card.unit_id);
  hero.CardID = std::uint32_t(card.id);
  hero.Property = std::uint8_t(card.elem);
  hero.SkillID = std::uint32_t(card.skill_id);
  if (userCard) {
    hero.UserCardID = userCard->id;
    hero.Level = UserCardUtility::GetUserCardLevel(userCard);
    hero.HP = UserCardUtility::GetHP(userCard, &card, roads);
    hero.Attack = UserCardUtility::GetAtk(userCard, &card, roads);
    hero.Defense = UserCardUtility::GetDefense(userCard, &card, roads);
  } else {
    hero.Level = 1;
    hero.HP = UserCardUtility::GetHP(&card, hero.Level);
    hero.Attack = UserCardUtility::GetAtk(&card, hero.Level);
    hero.Defense = UserCardUtility::GetDefense(&card, hero.Level);
  }
  return hero;
}

BattleUnitData::ItemInfo DropOf(const DB::QuestPrize& prize, int amount) {
  return {std::uint32_t(prize.prize_id), amount, prize.type, std::uint8_t(prize.rank)};
}

// Each gets about an equal share, and the last one what is left.
void ShareAmongAll(QuestData& quest, const DB::QuestPrize& prize) {
  int enemiesLeft = quest.GetBattleUnitNum();
  const int share = prize.num / enemiesLeft;
  const float spread = float(share) * kisekiSpread;
  int left = prize.num;
  for (WaveData& wave : quest.QuestInfo.WaveList) {
    for (BattleUnitData& enemy : wave.BattleUnitDataList) {
      const bool isLast = --enemiesLeft == 0;
      const int amount = isLast ? left : std::min(left, share + int(std::ceil(Random::Float(-spread, spread))));
      if (amount <= 0) continue;
      enemy.DropItemInfo.push_back(DropOf(prize, amount));
      left -= amount;
    }
  }
}

void GiveToOne(QuestData& quest, const DB::QuestPrize& prize) {
  std::vector<WaveData*> waves;
  for (WaveData& wave : quest.QuestInfo.WaveList)
    if (!wave.BattleUnitDataList.empty()) waves.push_back(&wave);
  auto& enemies = waves[std::size_t(Random::Int(0, int(waves.size())))]->BattleUnitDataList;
  enemies[std::size_t(Random::Int(0, int(enemies.size())))].DropItemInfo.push_back(DropOf(prize, prize.num));
}
}  // namespace

std::vector<BattleUnitData> createHeroBattleUnitData(const DeckData& deck) {
  if (!deck.IsLegal()) return createHeroBattleUnitData();

  CardDataManager& cards = CardDataManager::instance();
  std::vector<BattleUnitData> heroes;
  for (std::size_t slot = 0; slot < deck.CardIDList.size(); ++slot) {
    const std::int64_t id = deck.CardIDList[slot];
    const DB::UserCard* userCard = deck.IsUserCardID && id != 0 ? cards.GetUserCard(id) : nullptr;
    if (deck.IsUserCardID && !userCard) continue;
    const DB::Card* card = cards.GetCard(userCard ? userCard->card_id : id);
    if (!card) continue;

    BattleUnitData hero = HeroOf(*card, userCard, nullptr);
    hero.ClothID = deck.ClothIDList[slot];
    hero.AGL = float(card->AGL) * .01f;
    hero.CriticalHit = float(card->CRI) * .01f;
    hero.Convoy = std::uint8_t(CardUtility::GetConvoy(card));
    hero.BattleOrder = CardUtility::GetBattleOrder(card);
    heroes.push_back(hero);
  }
  return heroes;
}

std::vector<BattleUnitData> createHeroBattleUnitData() {
  CardDataManager& cards = CardDataManager::instance();
  const UserCardUtility::Roads noRoads;
  std::vector<BattleUnitData> heroes;
  for (std::uint32_t heroID : fallbackHeroes) {
    const auto* userCard = OwnRow<DB::UserCard>([&](auto& row) { return cards.GetHeroID(row.id) == heroID; });
    if (!userCard) userCard = OwnRow<DB::UserCard>([](auto&) { return true; });
    const DB::Card* card = userCard ? cards.GetCard(userCard->card_id) : nullptr;
    const DB::Unit* unit = TableManager<DB::Unit>::Get(heroID);
    if (!card || !unit) continue;

    BattleUnitData hero = HeroOf(*card, userCard, &noRoads);
    hero.HeroID = heroID;
    hero.ClothID = HeroClothDataManager::instance().GetClothIDByHeroID(heroID);
    hero.Convoy = std::uint8_t(unit->line_id);
    hero.BattleOrder = unit->battle_order;
    heroes.push_back(hero);
  }
  return heroes;
}

std::vector<BattleUnitData> GetWaveEnemyList(const std::vector<WaveData>& waves) {
  std::vector<BattleUnitData> enemies;
  for (const WaveData& wave : waves)
    enemies.insert(enemies.end(), wave.BattleUnitDataList.begin(), wave.BattleUnitDataList.end());
  return enemies;
}

void SpreadDrops(QuestData& quest, const std::string& prizeCsv) {
  if (quest.GetBattleUnitNum() == 0) return;
  for (std::int64_t id : NumbersIn(prizeCsv)) {
    const DB::QuestPrize* prize = TableManager<DB::QuestPrize>::Get(id);
    if (!prize)
      Log::Error(fmt::format("Quest {} has drawn the unknown prize {}", quest.QuestID, id));
    else if (Utility::Const::ItemType(prize->type) == Utility::Const::ItemType::KISEKI)
      ShareAmongAll(quest, *prize);
    else
      GiveToOne(quest, *prize);
  }
}

BattleUnitPathType PathTypeOf(const BattleUnitData& unit, bool heroOrEnemy) {
  if (heroOrEnemy) return BattleUnitPathType::HERO;
  return unit.IsBossUnit ? BattleUnitPathType::BOSS : BattleUnitPathType::ENEMY;
}

EffectManager::EffectFolderType EffectFolderOf(const BattleUnitData& unit, bool heroOrEnemy) {
  using Folder = EffectManager::EffectFolderType;
  if (heroOrEnemy) return Folder::UNIT;
  return unit.IsBossUnit ? Folder::BOSS : Folder::ENEMY;
}

std::string EnemyNameOf(const BattleUnitData& enemy) { return fmt::format("{:03}", enemy.HeroID); }
}  // namespace BattleSetup
