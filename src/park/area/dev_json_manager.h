#pragma once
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
};
}  // namespace Common
