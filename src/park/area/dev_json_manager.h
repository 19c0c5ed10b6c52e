#pragma once
#include "park/area/attractions/attraction_info.h"
#include "park/area/common_area_unit_info.h"

namespace Common {
// Reads the JSON files that ship in resources/Json/.
class Dev_JsonManager : public Component {
 public:
  FIELDS()

  // The heroes of an area, 201 to 801; none when it has no list.
  static std::optional<CommonAreaUnitList> LoadCommonAreaUnitList(int area);

  // The list that belongs to no area.
  static std::optional<CommonAreaUnitList> LoadCommonAreaUnitList();

  // Development files: each is copied to the device at its first use, and from then on the copy counts.
  static std::optional<TimeAttractionInfo> LoadTimeAttraction();
  static std::optional<AttractionInfo> LoadAttraction();
  static std::optional<TimeAttractionItemList> LoadTimeAttractionItemList();
  static std::optional<UserData> LoadUserData();
  static std::optional<RequestData> LoadRequestInfo(int unitId);
  static std::optional<NeedLevelUpTable> LoadNeedLevelUpTable();
  static void SaveJson(const TimeAttractionInfo&);
  static void SaveJson(const AttractionInfo&);
  static void SaveJson(const UserData&);

  // Both attractions of the device go back to level 1.
  static void InitJson();
};
}  // namespace Common

namespace CommonAreaUtility {
// All teams share one scene.
inline std::string GetTeamSceneName(TeamType) { return "PelmoraAreaScene"; }
}  // namespace CommonAreaUtility
