// Cards and lists of cards. The roads stand in hero_road_rules.cpp.
#include "cards/card_data_manager.h"

#include <algorithm>

#include "app/team_info.h"
#include "cards/card_status.h"
#include "net/api_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"

namespace {
// A bit of CardFilter, and the number that it has in master data.
struct FilterBit {
  CardFilter bit;
  int id;
};

constexpr FilterBit kTeamBits[] = {{CardFilter::TEAM_PELMORA, 2},  {CardFilter::TEAM_ZOR, 3},
                                   {CardFilter::TEAM_VIZADOZU, 4}, {CardFilter::TEAM_QUENVAR, 5},
                                   {CardFilter::TEAM_DOLVINE, 6},  {CardFilter::TEAM_MARROWIN, 7},
                                   {CardFilter::TEAM_DISTRESS, 8}};
constexpr FilterBit kElementBits[] = {{CardFilter::PROPERTY_NORMAL, 1},
                                      {CardFilter::PROPERTY_EXCITE, 2},
                                      {CardFilter::PROPERTY_WONDER, 3},
                                      {CardFilter::PROPERTY_HAPPY, 4}};

template <std::size_t N>
CardFilter BitOf(const FilterBit (&table)[N], int id, CardFilter otherwise) {
  const auto found = std::ranges::find(table, id, &FilterBit::id);
  return found == std::end(table) ? otherwise : found->bit;
}

bool Passes(const DB::Card& card, CardFilter filter) {
  const int team = TeamInfo::GetTeamId(TeamInfo::GetTeamTypeOfHero(card.unit_id));
  return (int(filter) & int(BitOf(kTeamBits, team, CardFilter::NONE))) != 0 &&
         (int(filter) & int(BitOf(kElementBits, card.elem, CardFilter::NONE))) != 0;
}

// What a list is sorted by before it comes to the ids.
float SortValue(const DB::UserCard& own, const DB::Card& card, CardCondition condition) {
  switch (condition) {
    case CardCondition::POWER: return UserCardUtility::GetPower(&own);
    case CardCondition::HP: return float(UserCardUtility::GetHP(&own, &card));
    case CardCondition::ATK: return UserCardUtility::GetAtk(&own, &card);
    case CardCondition::DEF: return UserCardUtility::GetDefense(&own, &card);
    case CardCondition::RARE: return float(card.rarity);
    case CardCondition::ID: break;
  }
  return 0;
}
}  // namespace

// ---- rows -----------------------------------------------------------------------------------------------------------
DB::Card* CardDataManager::GetCard(std::int64_t card) const { return TableManager<DB::Card>::Get(card); }

DB::UserCard* CardDataManager::GetUserCard(std::int64_t userCard) const {
  return TableManager<DB::UserCard>::Get(userCard);
}

DB::Card* CardDataManager::GetCardByUserCardID(std::int64_t userCard) const {
  const DB::UserCard* own = GetUserCard(userCard);
  return own ? GetCard(own->card_id) : nullptr;
}

DB::CardEvolution* CardDataManager::GetEvolutionData(std::int64_t card) {
  if (evolutionTable_.Changed()) {
    evolutionByCard_.clear();
    for (auto& row : TableManager<DB::CardEvolution>::GetData()) evolutionByCard_.emplace(row.card_id, &row);
  }
  const auto found = evolutionByCard_.find(card);
  return found == evolutionByCard_.end() ? nullptr : found->second;
}

DB::UserCard* CardDataManager::GetUserCardByCardID(std::int64_t card) {
  const bool otherPlayer = ownAccount_.Changed();
  if (ownTable_.Changed() || otherPlayer) {
    ownByCard_.clear();
    const std::int64_t me = APIManager::UserId();  // friends' cards stand in the same table
    for (auto& own : TableManager<DB::UserCard>::GetData())
      if (own.user_id == me) ownByCard_.emplace(own.card_id, &own);
  }
  const auto found = ownByCard_.find(card);
  return found == ownByCard_.end() ? nullptr : found->second;
}

const std::vector<DB::UserHeroRoad*>& CardDataManager::GetUserHeroRoads(std::int64_t userCard) {
  if (roadTable_.Changed()) {
    roadsByUserCard_.clear();
    for (auto& road : TableManager<DB::UserHeroRoad>::GetData()) roadsByUserCard_[road.user_card_id].push_back(&road);
  }
  return roadsByUserCard_[userCard];
}

std::int64_t CardDataManager::GetHeroID(std::int64_t userCard) const {
  const DB::Card* card = GetCardByUserCardID(userCard);
  return card ? card->unit_id : 0;
}

bool CardDataManager::ContainCards(const std::vector<std::int64_t>& cards) const {
  return std::ranges::all_of(cards, [this](std::int64_t card) { return GetCard(card) != nullptr; });
}

int CardDataManager::GetTrustValue(std::int64_t hero) const {
  const std::int64_t me = APIManager::UserId();
  int trust = 0;
  for (auto& own : TableManager<DB::UserCard>::GetData()) {
    const DB::Card* card = own.user_id == me ? GetCard(own.card_id) : nullptr;
    if (card && card->unit_id == hero) trust += own.trust;
  }
  return trust;
}

// ---- lists ----------------------------------------------------------------------------------------------------------
std::vector<std::int64_t> CardDataManager::GetUserCardList(CardCondition condition, CardFilter filter,
                                                           CardSortingOrder order) const {
  const std::int64_t me = APIManager::UserId();
  std::vector<std::pair<float, std::int64_t>> ranked;
  for (auto& own : TableManager<DB::UserCard>::GetData()) {
    const DB::Card* card = own.user_id == me ? GetCard(own.card_id) : nullptr;
    if (card && Passes(*card, filter)) ranked.emplace_back(SortValue(own, *card, condition), own.id);
  }
  if (condition >= CardCondition::POWER && condition <= CardCondition::RARE) {
    std::ranges::sort(ranked);
    if (order == CardSortingOrder::DESCEND) std::ranges::reverse(ranked);
  }
  std::vector<std::int64_t> ids;
  for (const auto& [value, id] : ranked) ids.push_back(id);
  return ids;
}

CardFilter CardDataManager::cardTeamIDToCardFilter(int team) { return BitOf(kTeamBits, team, CardFilter::NONE); }

CardFilter CardDataManager::cardPropertIDToCardFilter(int element) {
  return BitOf(kElementBits, element, CardFilter::PROPERTY_EXCITE);
}

int CardDataManager::cardFilterIDToRealID(CardFilter filter) {
  for (const FilterBit& team : kTeamBits)
    if (team.bit == filter) return team.id;
  for (const FilterBit& element : kElementBits)
    if (element.bit == filter) return element.id;
  return 0;
}

// ---- listeners ------------------------------------------------------------------------------------------------------
void CardDataManager::RegisterCardCallback(Listener listener) { cardCallback.Add(listener); }

void CardDataManager::UnRegisterCardCallack(Listener listener) { cardCallback.Remove(listener); }

void CardDataManager::SendCardCallback(std::int64_t userCard, CardOperation operation) {
  cardCallback(userCard, operation);
}
