#include "events/area/charge/event_area_deck_data.h"

#include "cards/card_data_manager.h"
#include "decks/hero_cloth_data_manager.h"
#include "events/area/event_area_rules.h"
#include "net/records/cards.h"
#include "net/records/player.h"

namespace EventArea {
namespace {
constexpr std::int64_t kFirstHero = 201;  // lends its costume to a card that has gone

std::int64_t CostumeOf(const DB::UserEventAttractionDeckDetail& row, const DB::UserCard* own) {
  if (row.user_card_id == 0) return 0;
  if (own && row.user_dress_id != 0) return row.user_dress_id;
  const DB::Card* card = own ? CardDataManager::instance().GetCard(own->card_id) : nullptr;
  return HeroClothDataManager::instance().GetClothIDByHeroID(card ? card->unit_id : kFirstHero);
}
}  // namespace

EventAreaDeckData::EventAreaDeckData(int deckNo) : deckData("チャージデッキ", deckNo - 1, true), deckNo(deckNo) {
  UpdateDeckData(kAllSlots);
}

void EventAreaDeckData::UpdateDeckData(int slotIndex) {
  for (const auto* row : DeckRows(deckNo)) {
    if (slotIndex != kAllSlots && row->slot != slotIndex + 1) continue;
    const DB::UserCard* own = CardDataManager::instance().GetUserCard(row->user_card_id);
    const auto slot = std::size_t(row->slot - 1);
    deckData.CardIDList[slot] = own ? own->id : 0;
    deckData.ClothIDList[slot] = CostumeOf(*row, own);
  }
  deckData.SpecialAttackID = 0;
}
}  // namespace EventArea
