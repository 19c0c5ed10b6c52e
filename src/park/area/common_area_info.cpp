#include "park/area/common_area_info.h"

REGISTER(CommonAreaInfo, ResettableScriptableObject)

void CommonAreaInfo::Init() { SetArea(0, TeamType::NONE); }

void CommonAreaInfo::SetArea(int area, TeamType team) {
  AreaID = area;
  TeamID = team;
}
