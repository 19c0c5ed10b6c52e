#include "scout/scout_data.h"

#include <algorithm>

#include "app/time_info.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "scout/scout_manager.h"

using Utility::Const::ItemType;
using Utility::ItemManager::GetNum;

bool GachaInfo::CanGacha() const {
  if (LimitType != UseLimitType::NONE && IsUsedUp()) return false;
  if (ConsumeType == ScoutData::ConsumeType::DIAMOND || ConsumeType == ScoutData::ConsumeType::DIAMOND_FREE)
    return Held() >= ItemNum;
  return std::ranges::any_of(ItemID, [this](std::uint32_t id) { return GetNum(ItemType::ITEM, id) >= ItemNum; });
}

int GachaInfo::Held() const {
  if (ConsumeType == ScoutData::ConsumeType::DIAMOND) return GetNum(ItemType::PAID_DIA);
  if (ConsumeType == ScoutData::ConsumeType::DIAMOND_FREE) return GetNum(ItemType::DIA);
  int held = 0;
  for (std::uint32_t id : ItemID) held += GetNum(ItemType::ITEM, id);
  return held;
}

bool GachaInfo::IsPromotedNow() const {
  const DateTime now = TimeInfo::NowData();
  return PromotionType != 0 && PromotionOpenAt <= now && now < PromotionCloseAt;
}

void GachaInfo::OnScout(Choice choice) {
  ++UsedValue;
  ScoutManager::instance().SendScoutCallback(ScoutManager::ScoutOperation::SCOUT, this, choice);
}

int ScoutData::GetPickUpHeroTeamType() const {
  const DB::GachaTable* prize = HeroID.empty() ? nullptr : TableManager<DB::GachaTable>::Get(HeroID.front());
  const DB::Card* card = prize ? TableManager<DB::Card>::Get(prize->prize_id) : nullptr;
  const DB::Unit* hero = card ? TableManager<DB::Unit>::Get(card->unit_id) : nullptr;
  return hero ? hero->team_id : 0;
}
