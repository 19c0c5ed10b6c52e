#pragma once
#include "app/engine.h"

// How the screens of an area write and picture things.
namespace AreaLook {
inline constexpr const char* kShort = "#fa2539";            // what falls short
inline constexpr const char* kNotReached = "#ff4e00";       // the bonus of a later level
inline constexpr const char* ITEM_BONUS_COLOR = "#ff59b1";  // an amount that a campaign has raised

std::string Coloured(std::string_view colour, std::string_view text);

// "Lv.3".
std::string Level(int level);

// Paths of downloaded pictures. index: 0 the first stall of an area, 1 the second.
std::string MainAttractionPicture(const std::string& imagePath);
std::string TimeAttractionPicture(int index, const std::string& imagePath);

// The picture of an attraction whose own one cannot be had: it stands under its cover.
inline constexpr const char* CoveredAttraction = "stage/covered";

// Loads a guest's figure; one that cannot be had gives way to a silhouette.
void LoadGuest(const std::string& spineId, Ref<Object> parent, Callback<void(Ref<Object>)> arrived);

// Puts a guest's figure in place of whoever stands there.
void ShowGuest(Ref<Object> place, const std::string& spineId, const char* motion);
}  // namespace AreaLook

// Dresses the picture or text beside it for the team whose area is shown, so that one layout serves all six.
class TeamLook : public Component {
 public:
  MEMBER_ENUM(Part, Fill, Outline, Emblem)
  FIELDS(part)
  Part part = Part::Fill;

 protected:
  void OnEnable() override;
};
