#pragma once
#include "app/engine.h"

// = DB::Quest::type.
ENUM(StageType, NONE, HERO_SHOW, SORTIE, EVENT_SHOW, EVENT_BOSS)

// A boss that turns up for a while, at a level of its own.
constexpr bool IsRaid(StageType type) { return type == StageType::SORTIE || type == StageType::EVENT_BOSS; }

// Battles, ranking being counted, results.
ENUM(EventBattleFlow, OPENING = 1, SUMMARY, RESULT_DECLARE, EVENT_DATE_STATUS_INVALID)

// = DB::Quest::difficulty. An event's boss above Hard is its special boss.
namespace QuestDifficulty {
inline constexpr int Easy = 1, Normal = 2, Hard = 3, Expert = 4;
}
