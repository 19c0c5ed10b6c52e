#pragma once
#include "app/engine.h"

// = DB::Quest::type.
ENUM(StageType, NONE, HERO_SHOW, SORTIE, EVENT_SHOW, EVENT_BOSS)

// A stage is a show, a fight against a boss, or of a kind that this client does not know.
constexpr bool IsShow(StageType type) { return type == StageType::HERO_SHOW || type == StageType::EVENT_SHOW; }

// The boss turns up for a while, at a level of its own.
constexpr bool IsBossFight(StageType type) { return type == StageType::SORTIE || type == StageType::EVENT_BOSS; }

constexpr bool IsOfEvent(StageType type) { return type == StageType::EVENT_SHOW || type == StageType::EVENT_BOSS; }

// Battles, ranking being counted, results.
ENUM(EventBattleFlow, OPENING = 1, SUMMARY, RESULT_DECLARE, EVENT_DATE_STATUS_INVALID)

// = DB::Quest::difficulty. An event's boss above Hard is its special boss.
namespace QuestDifficulty {
inline constexpr int Easy = 1, Normal = 2, Hard = 3, Expert = 4;
}
