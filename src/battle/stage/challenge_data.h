#pragma once
#include "app/engine.h"

ENUM(ChallengeType, NONE, ALL_ALIVE, TEAM, UNIT, SPECIAL_ATTACK, SKILL, NOT_CONTINUEOUS, TEAM_PROPERTY, STRENGTH_UP,
     STRENGTH_DOWN)

// isClear none: open.
struct ChallengeData {
  FIELDS(ChallengeId, Type, Param1, Param2, isClear)
  std::int64_t ChallengeId = 0;
  ChallengeType Type = ChallengeType::NONE;
  std::uint32_t Param1 = 0, Param2 = 0;
  std::optional<bool> isClear;
};
