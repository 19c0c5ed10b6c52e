#pragma once
#include "app/scene_info_manager.h"
#include "app/team_info.h"

// Which area CommonAreaScene shows.
struct CommonAreaInfo : ResettableScriptableObject {
  FIELDS(AreaID, TeamID)
  std::int32_t AreaID = 201;  // the caller's own number; the scene finds the area by its team
  TeamType TeamID = TeamType::PELMORA;

  // No area and no team.
  void Init();

  void SetArea(int area, TeamType);
};
