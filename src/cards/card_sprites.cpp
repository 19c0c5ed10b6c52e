// The small pictures and colours that depend on a card.
#include <fmt/format.h>

#include "cards/card_status.h"
#include "net/records/cards.h"
#include "ui/resources_ui_sprite_utility.h"

namespace ResourcesUiSpriteUtility {
Shared<Picture> LoadCardTeamIconSpriteByCardId(std::int64_t card) {
  return LoadCardTeamIconSprite(CardUtility::GetTeamID(card));
}

Shared<Picture> LoadRarityIconSprite(const DB::Card& card, std::string_view size) {
  const bool bloomed = CardUtility::GetRareString(&card).ends_with("+");
  return Picture::Find(
      fmt::format("icons/rarity{}{}{}", card.rarity, bloomed ? "_bloom" : "", size == "M" ? "_m" : ""));
}
}  // namespace ResourcesUiSpriteUtility

Colour UiColorUtility::GetTeamTextOutlineColorByCardId(std::int64_t card) {
  return GetTeamTextOutlineColor(CardUtility::GetTeamID(card));
}
