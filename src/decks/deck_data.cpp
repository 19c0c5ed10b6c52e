#include "decks/deck_data.h"

#include <algorithm>

#include "battle/sim/quest/quest_data_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/records/cards.h"

namespace {
constexpr float kTutorialStrength = 283;

// In the order of the slots; empty slots and unknown cards are left out.
std::vector<std::int64_t> HeroesOf(const std::array<std::int64_t, 5>& ids, bool userCards) {
  const CardDataManager& cards = CardDataManager::instance();
  std::vector<std::int64_t> heroes;
  for (std::int64_t id : ids) {
    if (id == 0) continue;
    if (const DB::Card* card = userCards ? cards.GetCardByUserCardID(id) : cards.GetCard(id))
      heroes.push_back(card->unit_id);
  }
  return heroes;
}
}  // namespace

float DeckData::GetTotalStrength() const {
  if (QuestDataManager::instance().IsTutorial) return kTutorialStrength;
  float strength = 0;
  for (std::int64_t id : CardIDList) strength += UserCardUtility::GetPower(CardDataManager::instance().GetUserCard(id));
  return strength;
}

bool DeckData::IsLegal(const std::array<std::int64_t, 5>& cards, bool userCards) {
  std::vector<std::int64_t> heroes = HeroesOf(cards, userCards);
  std::ranges::sort(heroes);
  return !heroes.empty() && std::ranges::adjacent_find(heroes) == heroes.end();
}

std::vector<std::int64_t> DeckData::GetHeroID() const { return HeroesOf(CardIDList, IsUserCardID); }

int DeckData::CardCount() const { return MAX_CARD_NUM - int(std::ranges::count(CardIDList, 0)); }

std::map<std::int64_t, int> DeckData::GetUnitTrustValue() const {
  std::map<std::int64_t, int> trustOfHero;
  for (std::int64_t hero : HeroesOf(CardIDList, true))
    if (const int trust = CardDataManager::instance().GetTrustValue(hero); trust > 0) trustOfHero[hero] = trust;
  return trustOfHero;
}

void DeckData::ResetDeck() {
  CardIDList.fill(0);
  ClothIDList.fill(0);
}
