#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>
#include "net/records/replies.h"

// What the player had before a skip, and what the server says it has brought: the result counts up from here.
struct SkipOutcome {
  std::int64_t questID = 0, eventID = 0;
  int deckIndex = 0;  // from 0
  int oriUserExp = 0, oriBp = 0, oriMaxBp = 0;
  std::int64_t oriKiseki = 0;
  std::vector<std::int64_t> sortieIDList;            // DB::UserRaid
  std::map<std::int64_t, int> oriUnitTrstValueDict;  // hero → trust, for those of the deck who had some
  std::map<std::int64_t, int> oriExp, oriTrust;      // of the deck's cards: DB::UserCard
  API::BattleSkipResponse reply;
};
