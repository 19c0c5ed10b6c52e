#pragma once
// What event battles share with ordinary shows.
#include "server/call.h"

namespace demo {
struct OpenBattle { Table::Row quest; std::int64_t deck; std::string prizes; bool continued; };
OpenBattle openBattle(Call& c);                              // refuses when none is running
void closeBattle(Call& c);
void needOpen(Call& c, const Table::Row& quest);             // refuses a show that the player may not enter
void win(Call& c, const Table::Row& quest, std::int64_t deckNo, const std::string& prizes, const Json* reported, bool continued);
void grow(Call& c, const std::vector<std::int64_t>& cards, std::int64_t userExp, std::int64_t exp, std::int64_t trust);   // within the cards' limits
void raid(Call& c, std::int64_t questId, std::int64_t seconds);              // a boss appears, unless it is there already
void skip(Call& c);
Json readChallenge(Call& c);                                 // {"usc":1,"ussf":0,"ndf":1}: what only the client has seen
}  // namespace demo
