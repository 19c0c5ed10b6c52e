#include "ui/resources_ui_sprite_utility.h"

#include <fmt/format.h>
#include <algorithm>

#include "net/records/cards.h"

namespace ResourcesUiSpriteUtility {
namespace {
Shared<Picture> Icon(const std::string& name) { return Picture::Find("icons/" + name); }

Shared<Picture> EventArea(const std::string& name) { return Picture::Find("EventArea/Sprites/" + name); }
}  // namespace

Shared<Picture> LoadAttrIconSprite(int element, std::string_view size) {
  return Icon(fmt::format("elem{}{}", element, size == "S" ? "_s" : size == "L" ? "_l" : ""));
}

Shared<Picture> LoadAttrIconSpriteS(int element) { return LoadAttrIconSprite(element, "S"); }

Shared<Picture> LoadAttrIconSpriteL(int element) { return LoadAttrIconSprite(element, "L"); }

Shared<Picture> LoadRowIconSprite(int convoy) {
  return Icon(convoy == 2 ? "row_middle" : convoy == 3 ? "row_back" : "row_front");
}

Shared<Picture> LoadCardTeamIconSprite(int team) { return Icon(fmt::format("team{}_card", team)); }

Shared<Picture> LoadTeamIconSprite(int team) { return Icon(fmt::format("team{}", team)); }

Shared<Picture> LoadShineIconSprite(int team) { return Icon(fmt::format("team{}_shine", team)); }

Shared<Picture> LoadLineIconSprite(int team) { return Icon(fmt::format("team{}_mark", team)); }

Shared<Picture> LoadCardFrameSprite(int element) { return Picture::Find(fmt::format("cards/frame_m{}", element)); }

Shared<Picture> LoadCardFrameSpriteSizeS(int rarity) { return Picture::Find(fmt::format("cards/frame_s{}", rarity)); }

Shared<Picture> LoadRarityIconSpriteM(const DB::Card& card) { return LoadRarityIconSprite(card, "M"); }

Shared<Picture> LoadRarityIconSpriteL(const DB::Card& card) { return LoadRarityIconSprite(card, "L"); }

Shared<Picture> LoadCardBgSprite(int rarity, int element, std::string_view size) {
  if (rarity > 2) return {};
  return Picture::Find(fmt::format("card_bg/rarity{}_elem{}{}", rarity, element, size == "S" ? "_s" : ""));
}

Shared<Picture> LoadEvolutionIcon(int rarity) { return Icon(fmt::format("bloom{}", rarity)); }

Shared<Picture> LoadEventAreaChargePopupBase(int attraction) {
  return EventArea(
      fmt::format("EventAreaPopup_PopupCanvas_Popup_ChargeResult_AttractionName_Attraction{}_Base", attraction + 1));
}

Shared<Picture> LoadEventAreaLevListPopupBase(int attraction) {
  return EventArea(fmt::format("Cmn_Slc_EventAreaNameBase{:02}", attraction + 1));
}
}  // namespace ResourcesUiSpriteUtility

namespace UiColorUtility {
namespace {
Colour Of(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255}; }
}  // namespace

Colour GetTeamTextOutlineColor(int team) {
  static const Colour TEAM_TEXT_OUTLINE_COLORS[] = {Of(251, 50, 149), Of(42, 75, 135),  Of(81, 202, 239),
                                                    Of(244, 127, 40), Of(24, 210, 120), Of(157, 81, 160),
                                                    Of(133, 76, 201)};
  return team >= 2 && team <= 8 ? TEAM_TEXT_OUTLINE_COLORS[team - 2] : Of(74, 42, 90);
}

Colour GetEventAreaAttractionLineColor(int attraction) {
  static const Colour colours[] = {Of(255, 222, 0), Of(252, 151, 161), Of(77, 204, 238)};
  return colours[std::clamp(attraction, 0, 2)];
}

Colour GetEventAreaAttractionNameColor(int attraction) {
  static const Colour colours[] = {Of(106, 57, 6), Of(125, 0, 34), Of(42, 75, 146)};
  return colours[std::clamp(attraction, 0, 2)];
}

std::string GetEventAreaAttractionNameColorCode(int attraction) {
  static constexpr const char* codes[] = {"#ff9e06", "#ff727d", "#40c6fe"};
  return codes[std::clamp(attraction, 0, 2)];
}
}  // namespace UiColorUtility
