#include "decks/hero_cloth_data_manager.h"

#include "net/api_manager.h"
#include "net/models.h"
#include "net/table_manager.h"

namespace {
constexpr std::int64_t kFallbackCostume = 2011001;
}

DB::Dress* HeroClothDataManager::GetClothData(std::int64_t costume) { return TableManager<DB::Dress>::Get(costume); }

std::int64_t HeroClothDataManager::GetClothIDByHeroID(std::int64_t hero, const DB::Model::UnitInfo* info) {
  if (!info) info = TableManager<DB::Model::UnitInfo>::Get(hero);
  const DB::Dress* suit = info ? TableManager<DB::Dress>::Get(info->suit_id) : nullptr;
  const bool fits = suit && suit->hero_id == hero && ClothType(suit->type) == ClothType::BATTLE;
  return fits ? suit->id : kFallbackCostume;
}

std::vector<DB::UserDress*> HeroClothDataManager::GetUserClothDataList(std::int64_t hero, ClothType type) {
  const std::int64_t me = APIManager::UserId();
  std::vector<DB::UserDress*> owned;
  for (auto& own : TableManager<DB::UserDress>::GetData()) {
    const DB::Dress* dress = own.user_id == me ? GetClothData(own.dress_id) : nullptr;
    if (dress && dress->hero_id == hero && (type == ClothType::ALL || ClothType(dress->type) == type))
      owned.push_back(&own);
  }
  return owned;
}
