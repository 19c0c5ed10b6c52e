#pragma once
// What event battles share with ordinary shows.
#include "server/call.h"

namespace demo {
struct OpenBattle {
  Table::Row quest;
  std::int64_t deck;
  std::string prizes;
  bool continued;
};

// Refuses when none is running.
OpenBattle openBattle(Call& c);

void closeBattle(Call& c);

// Refuses a show that the player may not enter.
void needOpen(Call& c, const Table::Row& quest);

// Takes the cost and gives what the quest brings. reported: what only the client has seen; null for a show that was
// skipped, which meets no challenges.
void win(Call& c, const Table::Row& quest, std::int64_t deckNo, const std::string& prizes, const Json* reported,
         bool continued);

// Experience for the player, and for these cards within their limits.
void grow(Call& c, const std::vector<std::int64_t>& cards, std::int64_t userExp, std::int64_t exp, std::int64_t trust);

// That boss has appeared, and its time is not up.
bool raidWaits(Call& c, std::int64_t questId);

// A boss appears, unless it is there already.
void raid(Call& c, std::int64_t questId, std::int64_t seconds);

// Wins a show without playing it.
void skip(Call& c);

// {"usc":1,"ussf":0,"ndf":1}: what only the client has seen.
Json readChallenge(Call& c);
}  // namespace demo
