#pragma once
#include <map>
#include "net/records/replies.h"

// The rows of a ranking that have been fetched, by their place in the list, from 1. A place is the row's rank, except
// where players are tied: those share a rank and follow each other.
using EventRankingCache = std::map<std::int64_t, API::EventBattleRanking>;
