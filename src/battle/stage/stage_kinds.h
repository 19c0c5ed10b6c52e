#pragma once
#include "battle/stage/stage_type.h"

// A stage is a show, a fight against a boss, or of a kind that this client does not know.
constexpr bool IsShow(StageType type) { return type == StageType::HERO_SHOW || type == StageType::EVENT_SHOW; }

constexpr bool IsBossFight(StageType type) { return type == StageType::SORTIE || type == StageType::EVENT_BOSS; }

constexpr bool IsOfEvent(StageType type) { return type == StageType::EVENT_SHOW || type == StageType::EVENT_BOSS; }
