#include "cards/card_data_manager.h"

#include "app/task_manager.h"
#include "net/api_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"

static Lasting<bool> allHeroRoadUpdated;

Task CardDataManager::GetUserCardData() {
  if (!*allHeroRoadUpdated)
    co_await TaskManager::StartCoroutine(
        APIManager::Get("hero_road/get_all", {anyone, [] { *allHeroRoadUpdated = true; }}));
  co_await NextFrame();
}

DB::Card* CardDataManager::GetCard(std::int64_t card) const { return TableManager<DB::Card>::Get(card); }

DB::UserCard* CardDataManager::GetUserCard(std::int64_t userCard) const {
  return TableManager<DB::UserCard>::Get(userCard);
}

DB::UserCard* CardDataManager::GetUserCardByCardID(std::int64_t card) const {
  const std::int64_t me = APIManager::UserId();  // friends' cards stand in the same table
  for (auto& own : TableManager<DB::UserCard>::GetData())
    if (own.card_id == card && own.user_id == me) return &own;
  return nullptr;
}

DB::Card* CardDataManager::GetCardByUserCardID(std::int64_t userCard) const {
  const DB::UserCard* own = GetUserCard(userCard);
  return own ? GetCard(own->card_id) : nullptr;
}

std::int64_t CardDataManager::GetHeroID(std::int64_t userCard) const {
  const DB::Card* card = GetCardByUserCardID(userCard);
  return card ? card->unit_id : 0;
}

DB::CardEvolution* CardDataManager::GetEvolutionData(std::int64_t card) const {
  for (auto& evolution : TableManager<DB::CardEvolution>::GetData())
    if (evolution.card_id == card) return &evolution;
  return nullptr;
}
