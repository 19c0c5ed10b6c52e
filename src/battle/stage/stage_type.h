#pragma once
#include "app/engine.h"

// = DB::Quest::type.
ENUM(StageType, NONE, HERO_SHOW, SORTIE, EVENT_SHOW, EVENT_BOSS)

// Battles, ranking being counted, results.
ENUM(EventBattleFlow, OPENING = 1, SUMMARY, RESULT_DECLARE, EVENT_DATE_STATUS_INVALID)

// = DB::Quest::difficulty. An event's boss above Hard is its special boss.
namespace QuestDifficulty {
inline constexpr int Easy = 1, Normal = 2, Hard = 3, Expert = 4;
}
