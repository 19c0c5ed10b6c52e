#pragma once
#include "app/engine.h"
#include "net/records/names.h"

ENUM(ChallengeType, NONE, ALL_ALIVE, TEAM, UNIT, SPECIAL_ATTACK, SKILL, NOT_CONTINUEOUS, TEAM_PROPERTY, STRENGTH_UP,
     STRENGTH_DOWN)

// An extra goal of a quest, such as winning without a continue.
struct ChallengeData {
  FIELDS(ChallengeId, Type, Param1, Param2, isClear)
  std::int64_t ChallengeId = 0;  // DB::QuestChallenge
  ChallengeType Type = ChallengeType::NONE;
  std::uint32_t Param1 = 0;     // a hero, team, element, count or power, by Type
  std::uint32_t Param2 = 0;     // TEAM: how many heroes
  std::optional<bool> isClear;  // in an earlier battle; only a restored battle says so

  // Reads the row's trigger text. One that cannot be read is logged and leaves the type NONE.
  void Parse(const DB::QuestChallenge& row);
};
